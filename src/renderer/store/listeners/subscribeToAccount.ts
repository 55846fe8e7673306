/*
 * Brings the account, its colleagues and the state of its PBX migration from Firestore into the
 * store. Each function pairs a path and a schema with the action that carries the valid data, and
 * leaves the listening to subscribeToDocument or subscribeToCollection. The returned function ends
 * the subscription, so the caller has to keep it.
 */
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import {
  AccountDocumentSchema,
  WebuserDocumentSchema,
  ZelPbxAccountMigrationStatusSchema,
} from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { loadAccount, loadWebusers } from '../slices/accountSlice';
import { updateZelPbxAccountMigrationStatus } from '../slices/zelPbxAccountMigrationStatusSlice';
import { subscribeToCollection } from './subscribeToCollection';
import { subscribeToDocument } from './subscribeToDocument';

export const subscribeToAccount = (accountId: string, dispatch: AppDispatch): (() => void) =>
  subscribeToDocument({
    path: documentPaths.account(accountId),
    schema: AccountDocumentSchema,
    describeInvalid: (id) => `Account ${id} has invalid format.`,
    errorText: 'Could not subscribe to Account in Firestore',
    // The id comes last, so it wins over a field of that name in the data.
    onUpdate: (account, id) => dispatch(loadAccount({ ...account, id })),
  });

export const subscribeToWebusers = (accountId: string, dispatch: AppDispatch): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.webusers(accountId),
    schema: WebuserDocumentSchema,
    describeInvalid: (id) => `Webuser ${id} has invalid format.`,
    errorText: 'Could not subscribe to Webusers in Firestore',
    onUpdate: (webusers) => dispatch(loadWebusers(webusers)),
  });

/** How far the account's move to the zel PBX has come. */
export const subscribeToMigrationStatus = (accountId: string, dispatch: AppDispatch): (() => void) =>
  subscribeToDocument({
    path: documentPaths.migrationStatus(accountId),
    schema: ZelPbxAccountMigrationStatusSchema,
    describeInvalid: (id) => `ZelPbxAccountMigrationStatus ${id} has invalid format.`,
    errorText: 'Could not subscribe to ZelPbxAccountMigrationStatus in Firestore',
    // useHasMigrated reads what is stored here, so its callers switch over as soon as the status
    // becomes COMPLETED.
    onUpdate: (status) => dispatch(updateZelPbxAccountMigrationStatus(status)),
    // An account that never moves has no such document.
    onMissing: () => {},
  });
