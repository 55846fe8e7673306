/*
 * Holds three separate listeners on the user's smart answers data: the sets, the questions and the
 * channel configurations. Each sends its full list of valid records to its own part of the state.
 * They differ in how a failed listener is passed on: to the store, to nobody but the log, or to
 * the caller.
 */
import { collectionPaths } from '@/renderer/core/paths';
import {
  SmartAnswersChannelConfigSchema,
  SmartAnswersQuestionSchema,
  SmartAnswersSetSchema,
} from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import {
  failSmartAnswersSets,
  updateSmartAnswersChannels,
  updateSmartAnswersSets,
} from '../slices/smartAnswersSetsSlice';
import { updateSmartAnswers } from '../slices/smartAnswersSlice';
import { subscribeToCollection } from './subscribeToCollection';

/**
 * The schema is checked without `id`, because the default record adds it afterwards from the
 * document's key. The other two listeners do the same.
 */
export const subscribeToSmartAnswersSets = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.smartAnswersSets(uid),
    schema: SmartAnswersSetSchema.omit({ id: true }),
    describeInvalid: (id) => `SmartAnswersSet ${id} has invalid format.`,
    errorText: 'Could not subscribe to SmartAnswersSets in Firestore',
    onUpdate: (sets) => dispatch(updateSmartAnswersSets(sets)),
    // Lets the store tell a failed load from one that is still running or came back empty.
    onError: () => dispatch(failSmartAnswersSets()),
  });

/**
 * A failure is only logged here, with nothing dispatched.
 */
export const subscribeToSmartAnswersQuestions = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.smartAnswersQuestions(uid),
    schema: SmartAnswersQuestionSchema.omit({ id: true }),
    describeInvalid: (id) => `SmartAnswersQuestion ${id} has invalid format.`,
    errorText: 'Could not subscribe to SmartAnswersQuestions in Firestore',
    onUpdate: (questions) => dispatch(updateSmartAnswers(questions)),
  });

/** Which set each channel uses. */
export const subscribeToSmartAnswersChannels = (
  dispatch: AppDispatch,
  uid: string,
  onState?: (state: 'loaded' | 'failed') => void,
): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.smartAnswersChannels(uid),
    schema: SmartAnswersChannelConfigSchema.omit({ id: true }),
    describeInvalid: (id) => `SmartAnswersChannel ${id} has invalid format.`,
    errorText: 'Could not subscribe to SmartAnswersSets in Firestore',
    // The store is updated before the caller hears 'loaded', so the caller can read the channels
    // from it right away. This repeats with every change, not just the first.
    onUpdate: (channels) => {
      dispatch(updateSmartAnswersChannels(channels));
      onState?.('loaded');
    },
    // Comes from a failed listener only; an invalid document is left out with a warning and
    // doesn't count as a failure.
    onError: () => onState?.('failed'),
  });
