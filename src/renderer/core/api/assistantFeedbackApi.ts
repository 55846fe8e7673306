/*
 * Posts a user's feedback on one assistant result, through a gateway client pointed at the agent
 * API's own base URL.
 */
import { type AssistantFeedback, getBuildSettings } from '@/renderer/data';
import { createGatewayClient } from '../http';
import { restPath } from '../paths';

export const assistantFeedbackApi = {
  async sendFeedback(assistantId: string, resultId: string, body: AssistantFeedback): Promise<void> {
    const client = await createGatewayClient({ baseURL: getBuildSettings().VITE_AGENT_API_BASE_URL });
    await client.post(restPath`/user/assistants/${assistantId}/results/${resultId}/feedback`, body);
  },
};
