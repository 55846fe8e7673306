/*
 * Keeps what the smart answers screens share: the settings paths, the limits, new questions and
 * the usage reports. Both report functions take the set before and after a change and rest on one
 * comparison of content, so a save that changes nothing sends nothing. A save goes through
 * trackSmartAnswersSetSave, which reports the switch first and then passes the rest on to
 * trackSmartAnswersSetChange.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { PlanId, type SmartAnswersQuestion, type SmartAnswersSet, Timestamp } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';

/** Stands in the route for a set that is being created. */
export const NEW_SET_ID = 'draft';
const OVERVIEW_SUB_PATH = 'ai-features/hasSmartAnswers';
/** Opens the overview of the sets. */
export const SMART_ANSWERS_SETTINGS = { type: 'settings', subPath: OVERVIEW_SUB_PATH } as const;
export const setSubPath = (setId: string) => `${OVERVIEW_SUB_PATH}/detail/${setId}`;

export const SET_LIMIT = 1;
export const QUESTION_LIMIT = 10;
export const useHasLimits = () => useCurrentUser().getPlan().id !== PlanId.PREMIUM_TIER_B;

export const createQuestion = (): SmartAnswersQuestion => ({
  id: crypto.randomUUID(),
  question: '',
  createdAt: Timestamp.now(),
});

export const formatQuestionCount = (count: number) =>
  `${count} ${t(count === 1 ? k.aiFeatures_smartAnswers_settings_overview_question_count_label_singular : k.aiFeatures_smartAnswers_settings_overview_question_count_label)}`;

/**
 * The creation times are left out and a missing switch counts as off, so neither makes two sets
 * differ. The order of the questions does count.
 */
const contentOf = ({ title, autoCopyToNote, questions }: SmartAnswersSet) =>
  JSON.stringify([
    title,
    !!autoCopyToNote,
    questions.map(({ id, title, question }) => [id, title, question]),
  ]);

export const isSameSet = (a: SmartAnswersSet, b: SmartAnswersSet) => contentOf(a) === contentOf(b);

/**
 * One question of nothing but spaces is blank; a set with no questions at all is not.
 */
const isBlank = ({ questions }: SmartAnswersSet) => questions.length === 1 && !questions[0]?.question.trim();

export function trackSmartAnswersSetChange(before: SmartAnswersSet, after: SmartAnswersSet): void {
  if (isSameSet(before, after)) return;
  // A blank set still holds one empty row, so its count is sent as 0 and not as 1.
  amplitudeTrack({
    name: isBlank(before) ? 'Smart Answers Set Creation Completed' : 'Smart Answers Set Updated',
    properties: { set_id: after.id, question_count: isBlank(after) ? 0 : after.questions.length },
  });
}

/** The auto-copy switch has an event of its own, also when it is saved together with typed text. */
export function trackSmartAnswersSetSave(before: SmartAnswersSet, after: SmartAnswersSet): void {
  const enabled = !!after.autoCopyToNote;
  if (enabled !== !!before.autoCopyToNote) {
    amplitudeTrack({
      name: 'Smart Answers Set Auto Copy State Changed',
      properties: { set_id: after.id, enabled },
    });
  }
  // The new switch value is copied into the old set, so flipping the switch alone sends one event
  // and not an update as well.
  trackSmartAnswersSetChange({ ...before, autoCopyToNote: enabled }, after);
}
