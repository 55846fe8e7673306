/*
 * Sends a problem report in steps: the screenshots are uploaded first, then the logs if wanted,
 * and the payload with the resulting URLs goes out last. A failed screenshot upload rejects before
 * anything is sent, whereas a failed log upload is only logged.
 */
import { feedbackApi, uploadProfilePicture, uploadUserLogFile } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import type { CurrentUser } from '@/renderer/store';
import { buildFeedbackPayload } from './buildFeedbackPayload';

const SUBJECT_LENGTH = 20;

interface FeedbackInput {
  text: string;
  screenshots: File[];
  attachLogs: boolean;
}

export async function sendFeedbackReport(input: FeedbackInput, user: CurrentUser, isZelPBX: boolean) {
  const { text, screenshots, attachLogs } = input;
  // A text of 20 characters stays whole; one of 21 becomes its first 20 and three dots.
  const subject = text.length > SUBJECT_LENGTH ? `${text.slice(0, SUBJECT_LENGTH)}...` : text;
  const imageUrls = await uploadScreenshots(screenshots);
  const logfileUrl = attachLogs ? await uploadLogs(user.id) : undefined;
  await feedbackApi.sendFeedback(
    buildFeedbackPayload({ text, subject, imageUrls, logfileUrl }, user, isZelPBX),
  );
}

async function uploadScreenshots(files: File[]) {
  // The uploads run side by side, and the URLs keep the order of the files. Without files the list
  // is empty and passes the check below.
  const urls = await Promise.all(files.map((file) => uploadProfilePicture({ file }, 'user-assets')));
  if (!urls.every((url) => typeof url === 'string' && url !== '')) {
    throw new Error('Could not upload files to storage');
  }
  return urls as string[];
}

/** A report without its logs is still worth sending. */
async function uploadLogs(userId: string) {
  try {
    const files = await PlatformBridge.getLogFiles();
    // One failed upload rejects the whole batch, so the URLs of the other log files are dropped
    // with it.
    return (await Promise.all(files.map((file) => uploadUserLogFile(file, userId)))).join('\n');
  } catch (error) {
    appLogger.error('Could not upload logs', error);
    return undefined;
  }
}
