/*
 * Stores a user's feedback on one result of an AI assistant in that result's document.
 */
import { AssistantFeedbackSchema } from '@/renderer/data';
import type { BackEnd, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { route } from '../router';

/** The API of the AI phone agents. */
export const createAgentApi = ({ documents }: ServiceContext): BackEnd => ({
  routes: [
    route(
      'POST /agent-api/user/assistants/:assistantId/results/:resultId/feedback',
      { body: AssistantFeedbackSchema },
      ({ person, params: { assistantId, resultId }, body }) => {
        // `assistantIds` may be a single id, a list or missing; wrapping and flattening makes a
        // list of each.
        const isOwn = [documents.get(`users/${person.uid}`)?.assistantIds].flat().includes(assistantId);
        const path = `AssistantConfigs/${assistantId}/Results/${resultId}`;
        // An assistant of somebody else and a missing result get the same answer, which doesn't
        // tell them apart.
        if (!isOwn || !documents.get(path)) throw new Refusal(404, { message: 'No such result' });
        documents.update(path, { feedback: body });
      },
    ),
  ],
});
