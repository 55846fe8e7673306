import { createApiClient, isHttpError } from '../http';

const PATH = '/v3/ai-webhooks';

/** Where the account's AI results are sent after each call; empty when nowhere. */
export async function getAiWebhookUrl(): Promise<string> {
  const client = await createApiClient();
  try {
    return (await client.get<{ webhookUrl: string }>(PATH)).data.webhookUrl;
  } catch (error) {
    if (isHttpError(error, 404)) return '';
    throw error;
  }
}

export async function setAiWebhookUrl(webhookUrl: string): Promise<void> {
  const client = await createApiClient();
  await client.put(PATH, { webhookUrl });
}

/** A webhook that is gone already counts as deleted. */
export async function deleteAiWebhookUrl(): Promise<void> {
  const client = await createApiClient();
  await client.delete(PATH).catch((error: unknown) => {
    if (!isHttpError(error, 404)) throw error;
  });
}
