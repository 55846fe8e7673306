/*
 * Describes two collections to the shared collection listener: where they lie, what a valid
 * document looks like and where updates go. Plans go to the caller's callback, questions straight
 * to the store. Both return the function that ends the listener.
 */
import { collectionPaths } from '@/renderer/core/paths';
import {
  type PlanDocument,
  PlanDocumentSchema,
  RootCollection,
  SmartAnswersQuestionSchema,
} from '@/renderer/data';
import type { AppDispatch } from '@/renderer/store';
import { subscribeToCollection, updateSmartAnswers } from '@/renderer/store';

export const subscribeToPlans = (onUpdate: (plans: PlanDocument[]) => void): (() => void) =>
  subscribeToCollection({
    path: RootCollection.PLANS,
    schema: PlanDocumentSchema,
    // Hands the plan on just as the schema parsed it.
    toRecord: (plan) => plan,
    describeInvalid: (id) => `Plan ${id} has invalid format.`,
    errorText: 'Could not subscribe to Plans in Firestore',
    onUpdate,
  });

/**
 * The id is taken out of the schema, so a question whose data lacks that field still passes.
 */
export const subscribeToSmartAnswersQuestions = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.smartAnswersQuestions(uid),
    schema: SmartAnswersQuestionSchema.omit({ id: true }),
    describeInvalid: (id) => `SmartAnswersQuestion ${id} has invalid format.`,
    errorText: 'Could not subscribe to SmartAnswersQuestions in Firestore',
    onUpdate: (questions) => dispatch(updateSmartAnswers(questions)),
  });
