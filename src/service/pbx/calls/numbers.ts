import type { Behaviour } from './PlayedLeg';

/** Numbers to dial for trying things out. They lie in a range that is given to nobody. */
export const TRIAL_NUMBERS = {
  echo: '+493023125600',
  ringsForEver: '+493023125601',
  busy: '+493023125602',
  unknown: '+493023125603',
  hangsUp: '+493023125604',
  callsBack: '+493023125605',
  declines: '+493023125606',
  leavesVoicemail: '+493023125607',
} as const;

const trialBehaviours: Record<string, Behaviour> = {
  [TRIAL_NUMBERS.echo]: { respondsAfterMs: 300, repeatsWhatItHears: true },
  [TRIAL_NUMBERS.ringsForEver]: {},
  [TRIAL_NUMBERS.busy]: { respondsAfterMs: 300, refuses: 'busy' },
  [TRIAL_NUMBERS.unknown]: { respondsAfterMs: 100, refuses: 'unknownNumber' },
  [TRIAL_NUMBERS.hangsUp]: { respondsAfterMs: 500, hangsUpAfterMs: 3000 },
  [TRIAL_NUMBERS.callsBack]: { respondsAfterMs: 1000, hangsUpAfterMs: 1500, callsBackAfterMs: 2000 },
  [TRIAL_NUMBERS.declines]: { respondsAfterMs: 1500, refuses: 'declined' },
  [TRIAL_NUMBERS.leavesVoicemail]: {
    respondsAfterMs: 1000,
    hangsUpAfterMs: 1500,
    callsBackAfterMs: 2000,
    leavesVoicemailAfterMs: 10_000,
  },
};

/** Everybody else answers after a moment, like a person would. */
const PERSON: Behaviour = { respondsAfterMs: 2500 };

/** A number as `+` and digits; short ones such as `600` stand for the trial number with that ending. */
export function normalizeNumber(number: string): string {
  const digits = number.replace(/[^\d*#]/g, '').replace(/^00/, '');
  if (!digits) return 'anonymous';
  const trial = Object.values(TRIAL_NUMBERS).find((known) => digits.length === 3 && known.endsWith(digits));
  return trial ?? `+${digits}`;
}

/** The inbox keeps a short number as it was dialled: the app has opened its thread under that, and a call back joins it. */
export const toJournalNumber = (dialled: string): string =>
  /^\d{3}$/.test(dialled) ? dialled : normalizeNumber(dialled);

export const behaviourOf = (number: string): Behaviour => trialBehaviours[number] ?? PERSON;
