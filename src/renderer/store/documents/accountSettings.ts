import { collection, deleteDoc, deleteField, doc, getDocs, setDoc } from 'firebase/firestore';
import { getDatabase } from '@/renderer/core/cloud';
import {
  type AccountSettingsDocument,
  AccountSettingsCollection as Collection,
  RootCollection,
  type WebhookConfigDocument,
} from '@/renderer/data';

const settingsOf = (accountId: string) => doc(getDatabase(), RootCollection.ACCOUNT_SETTINGS, accountId);
const webhookOf = (accountId: string, id: string) => doc(settingsOf(accountId), Collection.WEBHOOKS, id);

export const setAccountSettings = (
  accountId: string,
  settings: Partial<AccountSettingsDocument>,
): Promise<void> => setDoc(settingsOf(accountId), settings, { merge: true });

/** Each given field replaces the stored one whole, so that a removed header is gone; undefined removes the field. */
export function setWebhookConfig(
  accountId: string,
  webhookConfigId: string,
  config: Partial<WebhookConfigDocument>,
): Promise<void> {
  const fields = Object.entries(config).map(([name, value]) => [name, value ?? deleteField()]);
  return setDoc(webhookOf(accountId, webhookConfigId), Object.fromEntries(fields), {
    mergeFields: Object.keys(config),
  });
}

export async function listWebhookConfigs(
  accountId: string,
): Promise<(WebhookConfigDocument & { id: string })[]> {
  const { docs } = await getDocs(collection(settingsOf(accountId), Collection.WEBHOOKS));
  return docs.map((webhook) => ({ ...(webhook.data() as WebhookConfigDocument), id: webhook.id }));
}

export const deleteWebhookConfig = (accountId: string, webhookConfigId: string): Promise<void> =>
  deleteDoc(webhookOf(accountId, webhookConfigId));
