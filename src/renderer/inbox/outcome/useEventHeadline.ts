import { formatTimeOfDay, getInboxEventDuration } from '@/renderer/core/formats';
import type { InboxEventDocument } from '@/renderer/data';
import { useAppSelector } from '@/renderer/store';
import { getInboxEventLabel } from './callOutcome';

/** The two lines that name a call. Where AI has given it a subject, its plain label moves to the second. */
export function useEventHeadline(event: InboxEventDocument | null | undefined, locale: string) {
  const hasCallHeadline = useAppSelector((state) => state.featureFlags.hasCallHeadline);
  if (!event) return { headline: '', subHeadline: '' };
  const subject = hasCallHeadline && event.documentation?.callHeadline?.headline;
  const label = getInboxEventLabel(event);
  const facts = [
    subject && label,
    formatTimeOfDay(locale, event.call.startedAt.toMillis()),
    getInboxEventDuration(event, locale),
  ];
  // A narrow line breaks between the facts, never inside one.
  const unbroken = facts.flatMap((fact) => (fact ? fact.replaceAll(' ', '\u00a0') : []));
  return { headline: subject || label, subHeadline: unbroken.join(' • ') };
}
