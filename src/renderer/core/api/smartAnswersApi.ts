/*
 * Posts a smart answers request for one event to the gateway and returns the answer unchecked,
 * hence typed as `unknown`.
 */
import { createGatewayClient } from '../http';

type SmartAnswersRequest = {
  smartAnswersByUserId: string;
  accountId: string;
  channelId: string;
  eventId: string;
  setId?: string;
};

export const smartAnswersApi = {
  async regenrateSmartAnswers(request: SmartAnswersRequest): Promise<unknown> {
    const client = await createGatewayClient();
    const { data } = await client.post('/smart-answers', request);
    return data;
  },
};
