/*
 * Passes all valid providers to the store with every change of their root collection, which is the
 * same for every user. Each record includes its document id, as no `toRecord` is given.
 */
import { ProviderDocumentSchema, RootCollection } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { loadProviders } from '../slices/providersSlice';
import { subscribeToCollection } from './subscribeToCollection';

export const subscribeToProviders = (dispatch: AppDispatch): (() => void) =>
  subscribeToCollection({
    path: RootCollection.PROVIDERS,
    schema: ProviderDocumentSchema,
    describeInvalid: (id) => `Provider ${id} has invalid format.`,
    errorText: 'Could not subscribe to Providers in Firestore',
    onUpdate: (providers) => dispatch(loadProviders(providers)),
  });
