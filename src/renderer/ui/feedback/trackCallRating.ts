/*
 * Reports a submitted call rating as a single analytics event, which joins the user's answer with
 * the call's data from the query.
 */
import { amplitudeTrack } from '@/renderer/core/analytics';

export const CallRatingReason = {
  NO_REASON: 'no_reason',
  BAD_QUALITY: 'bad_quality',
  DROPOUT: 'dropout',
  VOLUME: 'volume',
  DELAY: 'delay',
  NO_AUDIO: 'no_audio',
  ONLY_OUTGOING: 'only_outgoing',
  ONLY_INCOMING: 'only_incoming',
  OTHER: 'other',
} as const;
/**
 * The union of the values, such as 'no_audio', not of the keys, so a reason added above belongs to
 * it at once.
 */
export type CallRatingReason = (typeof CallRatingReason)[keyof typeof CallRatingReason];

export interface CallRating {
  value: 'good' | 'bad';
  reason: CallRatingReason;
  note?: string;
}

/**
 * A missing or unlisted direction is sent as undefined.
 */
const DIRECTIONS: Record<string, string> = { INCOMING: 'incoming', OUTGOING: 'outgoing' };

/** `call` is the query that the rating dialog was opened with. */
export function trackCallRating(call: URLSearchParams, { value, reason, note }: CallRating) {
  // The duration is divided by 1000 and rounded down, so 61999 becomes 61, and a missing one
  // becomes 0. An empty note adds no property.
  amplitudeTrack({
    name: 'Call Rating Submitted',
    properties: {
      call_rating_value: value,
      call_rating_reason: reason,
      ...(note && { call_rating_reason_text: note }),
      call_id: call.get('callId'),
      call_duration: Math.floor(Number(call.get('callDuration')) / 1000),
      call_engine: call.get('callEngine'),
      call_direction: DIRECTIONS[call.get('callDirection') ?? ''],
    },
  });
}
