/*
 * Hands the caller all valid plans with every change of their root collection, without touching
 * the store.
 */
import { type PlanDocument, PlanDocumentSchema, RootCollection } from '@/renderer/data';
import { subscribeToCollection } from './subscribeToCollection';

export const subscribeToPlans = (onUpdate: (plans: PlanDocument[]) => void): (() => void) =>
  subscribeToCollection({
    path: RootCollection.PLANS,
    schema: PlanDocumentSchema,
    // Overrides the default, which would add the document id.
    toRecord: (plan) => plan,
    describeInvalid: (id) => `Plan ${id} has invalid format.`,
    errorText: 'Could not subscribe to Plans in Firestore',
    onUpdate,
  });
