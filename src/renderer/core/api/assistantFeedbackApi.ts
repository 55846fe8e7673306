import { createGatewayClient } from '@/renderer/core/http';

export const assistantFeedbackApi = {
  async sendFeedback(assistantId: string, resultId: string, body: object): Promise<void> {
    const client = await createGatewayClient();
    await client.post(`/user/assistants/${assistantId}/results/${resultId}/feedback`, body);
  },
};
