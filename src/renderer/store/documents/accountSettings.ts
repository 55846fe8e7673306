import pLimit from 'p-limit';
import { loadDatabase } from '@/renderer/core/cloud';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import type { CustomWord, WebhookConfigDocument } from '@/renderer/data';

/** Own changes wait for each other, so that they arrive in order and don't make each other's transaction retry. */
const inTurn = pLimit(1);

/** The whole account shares the list, so it is changed as it is stored now, never as it was last seen. */
const changeCustomWords = (accountId: string, change: (words: CustomWord[]) => CustomWord[]) =>
  inTurn(async () => {
    const { doc, getDatabase, runTransaction } = await loadDatabase();
    const reference = doc(getDatabase(), documentPaths.accountSettings(accountId));
    await runTransaction(getDatabase(), async (transaction) => {
      const words: CustomWord[] = (await transaction.get(reference)).get('customWords') ?? [];
      transaction.set(reference, { customWords: change(words) }, { merge: true });
    });
  });

/** Replaces the word. One that has gone comes back only if it `isNew`: then its text may be saved before the word itself. */
export const saveCustomWord = (accountId: string, word: CustomWord, isNew: boolean) =>
  changeCustomWords(accountId, (words) =>
    isNew && words.every(({ id }) => id !== word.id)
      ? [...words, word]
      : words.map((each) => (each.id === word.id ? word : each)),
  );

export const setCustomWordEnabled = (accountId: string, wordId: string, enabled: boolean) =>
  changeCustomWords(accountId, (words) =>
    words.map((word) => (word.id === wordId ? { ...word, enabled } : word)),
  );

export const deleteCustomWord = (accountId: string, wordId: string) =>
  changeCustomWords(accountId, (words) => words.filter(({ id }) => id !== wordId));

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

/** From the server only: the cache would answer "none" while offline. */
export async function listWebhookConfigs(
  accountId: string,
): Promise<(WebhookConfigDocument & { id: string })[]> {
  const { collection, getDatabase, getDocsFromServer } = await loadDatabase();
  const { docs } = await getDocsFromServer(collection(getDatabase(), collectionPaths.webhooks(accountId)));
  return docs.map((webhook) => ({ ...(webhook.data() as WebhookConfigDocument), id: webhook.id }));
}

export async function deleteWebhookConfig(accountId: string, webhookConfigId: string): Promise<void> {
  const { deleteDoc, doc, getDatabase } = await loadDatabase();
  await deleteDoc(doc(getDatabase(), documentPaths.webhook(accountId, webhookConfigId)));
}
