/*
 * Tests type, count and total size in that order, and returns the translated message of the first
 * rule that is broken.
 */
import { k, t } from '@/i18n';

const ACCEPTED_TYPES = ['image/png', 'image/jpeg'];
const MAX_FILES = 4;
export const MAX_MEGABYTES = 20;

/** Says why the new files can't join the chosen ones, or nothing. */
export function checkAttachments(chosen: File[], added: File[]): string | undefined {
  const all = [...chosen, ...added];
  // Only the new files are tested for their type, while count and size cover both lists.
  if (added.some(({ type }) => !ACCEPTED_TYPES.includes(type)))
    return t(k.feedbackDialog_fileInput_typeError);
  if (all.length > MAX_FILES) return t(k.feedback_notification_pleaseChooseAtMostXFiles, MAX_FILES);
  // Decimal megabytes of all files together: 20,000,000 bytes still pass, one byte more doesn't.
  const megabytes = all.reduce((sum, { size }) => sum + size, 0) / 1_000_000;
  return megabytes > MAX_MEGABYTES ? t(k.feedbackDialog_fileInput_maxSizeError, MAX_MEGABYTES) : undefined;
}
