/*
 * Runs the interview: each answer is sent together with the history text from the service, and the
 * reply brings either the next question or the end. At the end, or after the fourth answer, a set
 * is generated from that history, stored, and its id handed to the caller. The current turn and
 * the list of earlier turns are the state, and the step number follows from the length of that
 * list. One abort controller per request lets unmounting stop the work at several points.
 */
import { useEffect, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import {
  generateSmartAnswersSet,
  postSmartAnswersInterview,
  type SmartAnswersInterviewStep,
} from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { Timestamp } from '@/renderer/data';
import {
  createSmartAnswersSet,
  deleteSmartAnswersSet,
  useAccountFeatureFlags,
  useCurrentUser,
} from '@/renderer/store';
import { NotificationTone, useSnackbar } from '@/renderer/ui';
import { toLlmProvider } from '../../provider/llmProviders';

export const SMART_ANSWERS_WIZARD_MAX_STEPS = 4;

type Answer = { selectedOptions: string[]; text: string };
/**
 * A question together with what was answered to it, so going back brings both back.
 */
type Turn = Answer & { step: SmartAnswersInterviewStep };

const startTurn = (step: SmartAnswersInterviewStep): Turn => ({ step, selectedOptions: [], text: '' });

/**
 * The options come from one translated text split at its commas, so an option can't contain a
 * comma itself.
 */
const createFirstTurn = () =>
  startTurn({
    question: t(k.aiFeatures_smartAnswers_settings_wizard_initial_question),
    questionOptions: t(k.aiFeatures_smartAnswers_settings_wizard_initial_answer_options).split(','),
    interviewHistory: '',
    isCompleted: false,
  });

/** The interview from which the service makes a set. Whatever is under way when it goes away is cancelled. */
export function useInterview(onGenerated: (setId: string) => void) {
  const { id: uid } = useCurrentUser();
  const llmProvider = toLlmProvider(useAccountFeatureFlags().hasAiProviderPreferenceMistral);
  const { showSnackbar } = useSnackbar();
  // Fixed for the life of the wizard: a new try after a failure writes to the same id.
  const [setId] = useState(() => crypto.randomUUID());
  const [turn, setTurn] = useState(createFirstTurn);
  const [history, setHistory] = useState<Turn[]>([]);
  const [isLoading, setIsLoading] = useState(false);
  const [isInvalid, setIsInvalid] = useState(false);
  const request = useRef<AbortController>(undefined);
  useEffect(() => () => request.current?.abort(), []);
  const stepNumber = history.length + 1;
  // With three turns in the history the step number is 4, which is the last.
  const isLastStep = stepNumber >= SMART_ANSWERS_WIZARD_MAX_STEPS;

  async function generate(interviewHistory: string, signal: AbortSignal) {
    const generated = await generateSmartAnswersSet({ interviewHistory, llmProvider }, signal);
    // Checked before anything is stored, so an interview closed during generation leaves no set
    // behind.
    signal.throwIfAborted();
    const createdAt = Timestamp.now();
    const questions = generated.questions.map((question) => ({
      ...question,
      id: crypto.randomUUID(),
      createdAt,
    }));
    await withWriteLimit(async () => {
      await createSmartAnswersSet(uid, { title: generated.title, questions, createdAt }, setId);
      // A write can't be called back.
      if (signal.aborted) await deleteSmartAnswersSet(uid, setId);
    });
    // Leaves before the success is reported and the caller is sent to a set that was just deleted.
    signal.throwIfAborted();
    amplitudeTrack({ name: 'SmartAnswers Wizard Set Generated' });
    showSnackbar(t(k.aiFeatures_smartAnswers_settings_wizard_success), NotificationTone.SUCCESS);
    onGenerated(setId);
  }

  async function sendAnswer(signal: AbortSignal) {
    // Splits the turn: the rest, the ticked options and the text, goes into the user input as it
    // is.
    const {
      step: { question, interviewHistory },
      ...answer
    } = turn;
    const step = await postSmartAnswersInterview(
      { userInput: { question, ...answer }, interviewHistory, llmProvider },
      signal,
    );
    // The last step generates even if the service does not call the interview completed.
    if (step.isCompleted || isLastStep) return generate(step.interviewHistory, signal);
    setIsInvalid(!!step.error);
    // The turn and the history stay as they are, so the same question remains with its answers and
    // can be sent again.
    if (step.error) return;
    // The answered turn is filed before the next one starts: at step 2 the history grows from one
    // turn to two, and the step number becomes 3.
    setHistory([...history, turn]);
    setTurn(startTurn(step));
  }

  async function next() {
    // An aborted controller can't be used again, so each request gets a fresh one.
    request.current = new AbortController();
    const { signal } = request.current;
    setIsLoading(true);
    amplitudeTrack({ name: 'SmartAnswers Wizard Step Completed', properties: { current_step: stepNumber } });
    try {
      await sendAnswer(signal);
    } catch (error) {
      // The wizard is gone: no log entry, no message and no change of state.
      if (signal.aborted) return;
      appLogger.error('Error in wizard step:', error);
      showSnackbar(t(k.aiFeatures_smartAnswers_settings_wizard_error), NotificationTone.CRITICAL);
    }
    setIsLoading(false);
  }

  const previous = history.at(-1);
  return {
    ...turn,
    stepNumber,
    isLastStep,
    isLoading,
    isInvalid,
    // Merges the change into the turn and keeps its step, so the question stays the same.
    answer: (change: Partial<Answer>) => setTurn({ ...turn, ...change }),
    next: !isLoading && (turn.selectedOptions.length > 0 || turn.text.trim()) ? next : undefined,
    back:
      previous &&
      (() => {
        setHistory(history.slice(0, -1));
        setTurn(previous);
      }),
  };
}
