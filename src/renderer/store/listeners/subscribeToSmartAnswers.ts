import {
  RootCollection,
  SmartAnswersChannelConfigSchema,
  SmartAnswersCollection,
  SmartAnswersSetSchema,
} from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { updateSmartAnswersChannels, updateSmartAnswersSets } from '../slices/smartAnswersSetsSlice';
import { subscribeToCollection } from './subscribeToCollection';

const pathOf = (uid: string, collection: string) =>
  `${RootCollection.SMART_ANSWERS_CONFIGS}/${uid}/${collection}`;

export const subscribeToSmartAnswersSets = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: pathOf(uid, SmartAnswersCollection.SETS),
    schema: SmartAnswersSetSchema.omit({ id: true }),
    describeInvalid: (id) => `SmartAnswersSet ${id} has invalid format.`,
    errorText: 'Could not subscribe to SmartAnswersSets in Firestore',
    onUpdate: (sets) => dispatch(updateSmartAnswersSets(sets)),
  });

/** Which set each channel uses. */
export const subscribeToSmartAnswersChannels = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: pathOf(uid, SmartAnswersCollection.CHANNELS),
    schema: SmartAnswersChannelConfigSchema.omit({ id: true }),
    describeInvalid: (id) => `SmartAnswersChannel ${id} has invalid format.`,
    errorText: 'Could not subscribe to SmartAnswersSets in Firestore',
    onUpdate: (channels) => dispatch(updateSmartAnswersChannels(channels)),
  });
