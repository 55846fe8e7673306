import { ProviderDocumentSchema, RootCollection } from '@/renderer/data';
import { loadProviders } from '../providersSlice';
import type { AppDispatch } from '../rootReducer';
import { subscribeToCollection } from './subscribeToCollection';

export const subscribeToProviders = (dispatch: AppDispatch): (() => void) =>
  subscribeToCollection({
    path: RootCollection.PROVIDERS,
    schema: ProviderDocumentSchema,
    describeInvalid: (id) => `Provider ${id} has invalid format.`,
    errorText: 'Could not subscribe to Providers in Firestore',
    onUpdate: (providers) => dispatch(loadProviders(providers)),
  });
