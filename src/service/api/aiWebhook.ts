/*
 * Lets an account's administrators read, set and delete the address for its AI results. Each route
 * goes through `administeredBy`, which checks the caller and returns the account id that serves as
 * the key.
 */
import { z } from 'zod';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route } from '../router';

/** The account's address for AI results. It is only kept: nothing leaves this machine. */
export function createAiWebhookRoutes({ documents, keep }: ServiceContext): Route[] {
  const addresses = keep('aiWebhooks', new Map<string, string>());
  const noWebhook = () => new Refusal(404, { message: 'No webhook' });

  // Throws for anybody else, so no route gets a key without the check.
  function administeredBy({ accountId, webUserId }: Person): string {
    if (documents.get(`Accounts/${accountId}/webusers/${webUserId}`)?.admin) return accountId;
    throw new Refusal(403, { message: 'For administrators only' });
  }

  return [
    route('GET /api/v3/ai-webhooks', ({ person }) => {
      const webhookUrl = addresses.get(administeredBy(person));
      if (!webhookUrl) throw noWebhook();
      return { webhookUrl };
    }),
    route(
      'PUT /api/v3/ai-webhooks',
      { body: z.object({ webhookUrl: z.url({ protocol: /^https?$/ }) }) },
      ({ person, body }) => {
        // Replaces an address that is already there, as an account has one at most.
        addresses.set(administeredBy(person), body.webhookUrl);
      },
    ),
    route('DELETE /api/v3/ai-webhooks', ({ person }) => {
      // `delete` returns false if there was nothing to remove, which becomes the 404.
      if (!addresses.delete(administeredBy(person))) throw noWebhook();
    }),
  ];
}
