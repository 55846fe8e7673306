import type { InboxEvent, TranscriptItem } from '@/renderer/data';
import { isPartProcessing } from '@/renderer/store';

export type SpeakerTime = { speaker: string; time: number; timePercentage: number };

/** Each speaker's share of the talking, the remote party before the user. Empty when nobody spoke for any time. */
function calculateSpeakerTimes(items: readonly TranscriptItem[]): SpeakerTime[] {
  const times = new Map<string, number>();
  let total = 0;
  for (const { speaker, startTime, endTime } of items) {
    const length = Math.max(0, endTime - startTime);
    times.set(String(speaker), (times.get(String(speaker)) ?? 0) + length);
    total += length;
  }
  if (total === 0) return [];
  return [...times]
    .map(([speaker, time]) => ({ speaker, time, timePercentage: (time / total) * 100 }))
    .sort((a, b) => (a.speaker < b.speaker ? 1 : -1));
}

/** Empty until transcript and summary are done. */
export function getTalkRatio({ documentation }: Pick<InboxEvent, 'documentation'>): SpeakerTime[] {
  const { transcription, summary } = documentation ?? {};
  if (transcription?.status !== 'success' || isPartProcessing(summary)) return [];
  return calculateSpeakerTimes(transcription.items ?? []);
}
