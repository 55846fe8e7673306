import { setUserFlags, useCurrentUser, useExperimentalFlags, useFeatureFlags } from '@/renderer/store';
import { type AiFlag, aiBetaFeatures, aiMainFeatures } from './aiFeatures';

export type AiFlags = Partial<Record<AiFlag, boolean>>;

/** The user's own flags; `hasWebhook` is that of the labs. */
export function useAiFlags(): AiFlags {
  const { hasCallTranscription, hasCallSummary } = useCurrentUser();
  const { hasCallHeadline, hasSmartAnswers } = useFeatureFlags();
  return {
    ...useExperimentalFlags(),
    hasCallTranscription: !!hasCallTranscription,
    hasCallSummary: !!hasCallSummary,
    hasCallHeadline: !!hasCallHeadline,
    hasSmartAnswers: !!hasSmartAnswers,
  };
}

/** The features that keep transcripts on. Webhooks, labs features and the test pool don't. */
const TRANSCRIPT_USERS: AiFlag[] = [...aiMainFeatures, ...aiBetaFeatures]
  .map(({ flag }) => flag)
  .filter((flag) => flag !== 'hasWebhook');

/** What one switch of the AI features page changes: transcripts come with the first feature and go with the last. */
export function getFlagChanges(flags: AiFlags, flag: AiFlag, isOn: boolean): AiFlags {
  const changes = { [flag]: isOn };
  if (!TRANSCRIPT_USERS.includes(flag)) return changes;
  const isLast = TRANSCRIPT_USERS.every((other) => other === flag || !flags[other]);
  const changesTranscripts = isOn ? !flags.hasCallTranscription : isLast;
  return changesTranscripts ? { hasCallTranscription: isOn, ...changes } : changes;
}

/** The labs webhook is the one feature that brings transcripts without anything of the AI features page being on. */
export function getLabsDeactivation(flags: AiFlags, flag: AiFlag): AiFlags {
  const isLast = flag === 'hasWebhook' && TRANSCRIPT_USERS.every((other) => !flags[other]);
  return { ...(isLast && flags.hasCallTranscription && { hasCallTranscription: false }), [flag]: false };
}

/** One batch: half of a change could leave calls transcribed while every feature shows as off. */
export function writeAiFlags(uid: string, changes: AiFlags): Promise<void> {
  const { hasCallTranscription, hasCallSummary, hasCallHeadline, hasSmartAnswers, ...experiments } = changes;
  return setUserFlags(uid, {
    user: given({ hasCallTranscription, hasCallSummary }),
    features: given({ hasCallHeadline, hasSmartAnswers }),
    experiments,
  });
}

const given = (flags: AiFlags): AiFlags =>
  Object.fromEntries(Object.entries(flags).filter(([, value]) => value !== undefined));
