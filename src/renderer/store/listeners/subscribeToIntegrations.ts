/*
 * Runs two independent listeners, one for the integrations that the user has connected and one for
 * the catalogue, and sends each list to the store. The catalogue is first narrowed to what the
 * account may see. A change of the connected ones also drops the contacts remembered for phone
 * numbers. One stop function ends both listeners.
 */
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { collectionPaths } from '@/renderer/core/paths';
import {
  ConnectedIntegrationSchema,
  isMainWindowRoute,
  RootCollection,
  type SupportedIntegration,
  SupportedIntegrationSchema,
} from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { loadConnectedIntegrations, loadSupportedIntegrations } from '../slices/integrationsSlice';
import { inboxWorkerClient } from './inboxWorkerClient';
import { subscribeToCollection } from './subscribeToCollection';

const ERROR_TEXT = 'Could not subscribe to Connected or Supported Integrations in Firestore';

/**
 * Takes the account first and returns the predicate, so that it can be passed straight to
 * `filter`.
 */
const isOfferedTo = (accountId: string) => (integration: SupportedIntegration) => {
  const { id, allowlist, isEnabled, isTestAccountOnly } = integration;
  // The allowlist is checked first and beats both flags below: an enabled integration stays hidden
  // from an account that isn't listed. No allowlist means no such limit, but one without entries
  // shuts out every account.
  if (allowlist && !allowlist.includes(accountId)) {
    schemaLogger.warn(`Supported Integration ${id} is not allowed for account ${accountId}. Skipping.`);
    return false;
  }
  if (isEnabled || isTestAccountOnly) return true;
  schemaLogger.info(`Supported Integration ${id} is neither enabled nor testAccountOnly. Skipping.`);
  return false;
};

/** Numbers may belong to other contacts now. */
function forgetContactsOfNumbers(): void {
  // The worker's map is reset at once, the stored contacts only after the import has loaded, and
  // the caller waits for neither.
  inboxWorkerClient.resetContactLookupMap();
  // Its database client isn't needed to start the app.
  import('@/renderer/core/crm/contactsIdDb').then(
    ({ contactsIdDb }) => contactsIdDb.reset(),
    (error) => appLogger.error('Could not reset the contacts of phone numbers', error),
  );
}

/** The catalogue, and which of its CRMs the user has connected. */
export function subscribeToIntegrations(dispatch: AppDispatch, uid: string, accountId: string): () => void {
  const stopConnected = subscribeToCollection({
    path: collectionPaths.integrations(uid),
    schema: ConnectedIntegrationSchema,
    describeInvalid: (id) => `Integration ${id} has invalid format.`,
    errorText: ERROR_TEXT,
    onUpdate: (integrations) => {
      // Runs with the first list as well as with later changes, and only in the window on the main
      // route.
      if (isMainWindowRoute()) forgetContactsOfNumbers();
      dispatch(loadConnectedIntegrations(integrations));
    },
  });
  const stopSupported = subscribeToCollection({
    path: RootCollection.INTEGRATIONS,
    schema: SupportedIntegrationSchema,
    describeInvalid: (id) => `Supported Integration ${id} has invalid format.`,
    errorText: ERROR_TEXT,
    onUpdate: (integrations) =>
      dispatch(loadSupportedIntegrations(integrations.filter(isOfferedTo(accountId)))),
  });
  // Both have to be stopped, as neither listener ends the other.
  return () => {
    stopConnected();
    stopSupported();
  };
}
