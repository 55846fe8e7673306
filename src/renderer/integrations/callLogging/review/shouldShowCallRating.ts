import { z } from 'zod';
import { DAY_MS } from '@/renderer/core/formats/dateFormats';
import { localStore } from '@/shared/localStore';

const MAX_QUESTIONS_PER_WEEK = 4;

const CallRatingStateSchema = z.object({
  lastShownAt: z.number(),
  weekNumber: z.number(),
  weeklyCount: z.number(),
  lastShownAtDayTiming: z.enum(['MORNING', 'MID_DAY', 'AFTERNOON']).nullable(),
});

/** Weeks begin on Sunday; the one that holds 1 January is the first. */
function getWeekNumber(now: Date): number {
  const newYear = new Date(now.getFullYear(), 0, 1);
  const days = Math.floor((now.getTime() - newYear.getTime()) / DAY_MS);
  return Math.ceil((days + newYear.getDay() + 1) / 7);
}

function getDayTiming(hour: number) {
  if (hour < 10) return 'MORNING';
  return hour < 14 ? 'MID_DAY' : 'AFTERNOON';
}

function readState() {
  try {
    return CallRatingStateSchema.parse(JSON.parse(localStore.getItem('call-rating-state') ?? ''));
  } catch {
    return undefined;
  }
}

/** At most four times a week, a day apart, and never twice running in the same part of the day. A yes is counted. */
export function shouldShowCallRating(now = new Date()): boolean {
  const last = readState();
  const weekNumber = getWeekNumber(now);
  const dayTiming = getDayTiming(now.getHours());
  const weeklyCount = last?.weekNumber === weekNumber ? last.weeklyCount : 0;
  if (weeklyCount >= MAX_QUESTIONS_PER_WEEK || last?.lastShownAtDayTiming === dayTiming) return false;
  if (last && now.getTime() - last.lastShownAt < DAY_MS) return false;

  const state: z.output<typeof CallRatingStateSchema> = {
    lastShownAt: now.getTime(),
    weekNumber,
    weeklyCount: weeklyCount + 1,
    lastShownAtDayTiming: dayTiming,
  };
  localStore.setItem('call-rating-state', JSON.stringify(state));
  return true;
}
