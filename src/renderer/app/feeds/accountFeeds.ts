/*
 * Passes the account, its webusers and its migration status from Firestore to the store. The two
 * document listeners check what arrives against a schema and dispatch only what passes; anything
 * else is logged, and the store keeps what it had. Each function returns the one that ends its
 * listener, and the caller has to call it.
 */
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import {
  AccountDocumentSchema,
  WebuserDocumentSchema,
  ZelPbxAccountMigrationStatusSchema,
} from '@/renderer/data';
import type { AppDispatch } from '@/renderer/store';
import {
  firestoreWorkerClient,
  loadAccount,
  loadWebusers,
  subscribeToCollection,
  updateZelPbxAccountMigrationStatus,
} from '@/renderer/store';

export const subscribeToAccount = (accountId: string, dispatch: AppDispatch): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.account(accountId),
    ({ id, data }) => {
      const account = AccountDocumentSchema.safeParse(data);
      // The id is spread in last, so the document's own id wins over a field of that name in the
      // data.
      if (account.success) dispatch(loadAccount({ ...account.data, id }));
      else schemaLogger.warn(`Account ${id} has invalid format.`, account.error);
    },
    (error) => appLogger.error('Could not subscribe to Account in Firestore', error),
  );

export const subscribeToWebusers = (accountId: string, dispatch: AppDispatch): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.webusers(accountId),
    schema: WebuserDocumentSchema,
    describeInvalid: (id) => `Webuser ${id} has invalid format.`,
    errorText: 'Could not subscribe to Webusers in Firestore',
    onUpdate: (webusers) => dispatch(loadWebusers(webusers)),
  });

/** How far the account's move to the zel PBX has come; an account that never moves has no such document. */
export const subscribeToMigrationStatus = (accountId: string, dispatch: AppDispatch): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.migrationStatus(accountId),
    ({ id, data }) => {
      // A missing document is a normal state here, so it ends before the schema and leaves neither
      // a warning nor a change in the store.
      if (!data) return;
      const status = ZelPbxAccountMigrationStatusSchema.safeParse(data);
      // Unlike with the account, the id isn't stored; it serves the warning only.
      if (status.success) dispatch(updateZelPbxAccountMigrationStatus(status.data));
      else schemaLogger.warn(`ZelPbxAccountMigrationStatus ${id} has invalid format.`, status.error);
    },
    (error) => appLogger.error('Could not subscribe to ZelPbxAccountMigrationStatus in Firestore', error),
  );
