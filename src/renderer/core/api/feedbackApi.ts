/*
 * Posts a feedback report through the gateway client; failures reach the caller.
 */
import { createGatewayClient } from '../http';

export const feedbackApi = {
  async sendFeedback(report: object): Promise<void> {
    const client = await createGatewayClient();
    await client.post('/feedback', report);
  },
};
