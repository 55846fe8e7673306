/*
 * Works out a contact center's figures for today from its stored calls and pushes them to the
 * channel's listeners. The pusher measures anew each time it is called and remembers the last text
 * sent for each channel and event, so figures that stay the same aren't sent twice. Whoever calls
 * `measureToday` directly gets null for a figure without data, where the pushed event has 0.
 */
import { PusherEvent } from '@/renderer/data';
import type { Documents, Push } from '../backEnd';

type QueueCall = {
  direction: string;
  startedAt: Date;
  establishedAt?: Date | null;
  terminatedAt?: Date | null;
};

/** A call counts as answered in good time within this. */
export const THRESHOLD_SECONDS = 20;

/**
 * The length is checked first because `reduce` without a start value throws on an empty list.
 */
const average = (values: number[]) =>
  values.length > 0 ? Math.round(values.reduce((sum, value) => sum + value) / values.length) : null;

/** A contact center's figures, from today's incoming calls in its inbox. Null where no call has told yet. */
export function measureToday(documents: Documents, channelPath: string) {
  // Days are compared in the service's local time, so the figures start afresh at local midnight.
  const today = new Date().toDateString();
  const calls = documents
    .list(`${channelPath}/inbox-events`)
    .flatMap(({ data }) => (data.call as QueueCall | undefined) ?? [])
    .filter((call) => call.direction === 'INCOMING' && new Date(call.startedAt).toDateString() === today);

  // For a call that nobody took, the wait lasts until it ended: begun at 10:00:00 and given up at
  // 10:00:15, it counts 15000 ms.
  const waitOf = (call: QueueCall) =>
    Number(call.establishedAt ?? call.terminatedAt) - Number(call.startedAt);
  // A call is decided once it was taken or has ended; the others still wait. Of 4 calls with 2
  // taken, 1 given up and 1 waiting, 3 are decided, so the availability rate is 2 / 3 or about
  // 66.7 percent.
  const decided = calls.filter((call) => call.establishedAt ?? call.terminatedAt);
  const accepted = calls.filter((call) => call.establishedAt);
  const handled = accepted.filter((call) => call.terminatedAt);
  const inTime = accepted.filter((call) => waitOf(call) <= THRESHOLD_SECONDS * 1000);
  const shareOf = (part: QueueCall[]) => (decided.length > 0 ? (part.length / decided.length) * 100 : null);
  return {
    waitingCalls: calls.length - decided.length,
    values: {
      avgWaitingTimeOfAllCallsMs: average(decided.map(waitOf)),
      avgWaitingTimeOfAcceptedCallsMs: average(accepted.map(waitOf)),
      avgHandlingTimeMs: average(
        handled.map((call) => Number(call.terminatedAt) - Number(call.establishedAt)),
      ),
      waitTimeMaxMs: decided.length > 0 ? Math.max(...decided.map(waitOf)) : null,
      availabilityRatePercent: shareOf(accepted),
      belowThresholdRatePercent: shareOf(inTime),
    },
  };
}

/** Returns what sends a channel's figures to its listeners, as far as they have changed. */
export function createFigurePusher(documents: Documents, push: Push) {
  const lastSent = new Map<string, string>();

  return (accountId: string, channelId: string) => {
    const channelPath = `Accounts/${accountId}/channels/${channelId}`;
    if (documents.get(channelPath)?.channelType !== 'contact_center') return;
    const send = (event: string, figures: object) => {
      // The text is made without `updatedAt`, which would make the same figures look new each
      // time.
      const [key, text] = [`${channelPath} ${event}`, JSON.stringify(figures)];
      if (lastSent.get(key) === text) return;
      lastSent.set(key, text);
      push.trigger(`private-${channelId}`, event, {
        accountId,
        channelId,
        updatedAt: Date.now(),
        ...figures,
      });
    };
    const { waitingCalls, values } = measureToday(documents, channelPath);
    send(PusherEvent.WAITING_CALLS, { waitingCalls });
    // Without a decided call there is nothing to tell beyond the number of those waiting.
    if (values.waitTimeMaxMs === null) return;
    // This event knows no null.
    const numbers = Object.entries(values).map(([name, value]) => [name, value ?? 0]);
    send(PusherEvent.CALL_EVENTS_ANALYTICS_TODAY, Object.fromEntries(numbers));
  };
}
