import { createGatewayClient } from '@/renderer/core/http';
import { restPath } from '@/renderer/core/paths';

export const assistantFeedbackApi = {
  async sendFeedback(assistantId: string, resultId: string, body: object): Promise<void> {
    const client = await createGatewayClient();
    await client.post(restPath`/user/assistants/${assistantId}/results/${resultId}/feedback`, body);
  },
};
