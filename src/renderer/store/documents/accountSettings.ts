import { loadDatabase } from '@/renderer/core/cloud';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import type { AccountSettingsDocument, WebhookConfigDocument } from '@/renderer/data';

export async function setAccountSettings(
  accountId: string,
  settings: Partial<AccountSettingsDocument>,
): Promise<void> {
  const { doc, getDatabase, setDoc } = await loadDatabase();
  await setDoc(doc(getDatabase(), documentPaths.accountSettings(accountId)), settings, { merge: true });
}

/** Each given field replaces the stored one whole, so that a removed header is gone; undefined removes the field. */
export async function setWebhookConfig(
  accountId: string,
  webhookConfigId: string,
  config: Partial<WebhookConfigDocument>,
): Promise<void> {
  const { deleteField, doc, getDatabase, setDoc } = await loadDatabase();
  const fields = Object.entries(config).map(([name, value]) => [name, value ?? deleteField()]);
  await setDoc(
    doc(getDatabase(), documentPaths.webhook(accountId, webhookConfigId)),
    Object.fromEntries(fields),
    {
      mergeFields: Object.keys(config),
    },
  );
}

export async function listWebhookConfigs(
  accountId: string,
): Promise<(WebhookConfigDocument & { id: string })[]> {
  const { collection, getDatabase, getDocs } = await loadDatabase();
  const { docs } = await getDocs(collection(getDatabase(), collectionPaths.webhooks(accountId)));
  return docs.map((webhook) => ({ ...(webhook.data() as WebhookConfigDocument), id: webhook.id }));
}

export async function deleteWebhookConfig(accountId: string, webhookConfigId: string): Promise<void> {
  const { deleteDoc, doc, getDatabase } = await loadDatabase();
  await deleteDoc(doc(getDatabase(), documentPaths.webhook(accountId, webhookConfigId)));
}
