/*
 * Hands out one-time consent addresses and handles the answer given there. ask stores the request
 * under a random secret and returns its address; GET shows the question without using the request
 * up, and POST removes it, runs onAllow on a yes and redirects to the page that ends the exchange.
 * The map of open requests is the only state, and it lives in memory.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import type { BackEnd, Person, ServiceContext } from '../backEnd';
import { openRoute, sendFile } from '../router';
import { FAILURE_PAGE, renderQuestion, renderSuccess } from './consentPages';

const OPEN_FOR_MS = 10 * 60_000;
const RESULT_PATH = '/crm-consent';

interface ConsentRequest {
  person: Person;
  integrationName: string;
  /** Who asks, as people know them. */
  party: string;
  /** What Parlona would like to do there. */
  access: string;
  /**
   * Runs before the redirect is built, so if it throws, the browser isn't sent to the success
   * page.
   */
  onAllow(): void;
  successUrl?: string;
  errorUrl?: string;
}

export interface Consents extends BackEnd {
  /** The address of a page that takes one answer. */
  ask(request: ConsentRequest): string;
}

const sendPage = (html: string) => sendFile('text/html; charset=utf-8', html);

/** The page on which a CRM, or Microsoft, would ask its user for consent, and the two on which that ends. */
export function createConsents({ url, later }: ServiceContext): Consents {
  const openRequests = new Map<string, ConsentRequest>();
  const successPage = `${url}${RESULT_PATH}/success`;
  const errorPage = `${url}${RESULT_PATH}/error`;

  return {
    ask(request) {
      const secret = randomUUID();
      openRequests.set(secret, request);
      // Ten minutes, 600,000 ms, after asking. If the request was answered before, the delete
      // finds nothing and does no harm.
      later(OPEN_FOR_MS, () => openRequests.delete(secret));
      return `${url}/consent/${secret}`;
    },
    routes: [
      openRoute('GET /consent/:secret', ({ params }) => {
        const request = openRequests.get(params.secret);
        if (!request) return Response.redirect(errorPage, 303);
        return sendPage(renderQuestion(request.party, request.person.email, request.access));
      }),
      openRoute(
        'POST /consent/:secret',
        { body: z.object({ answer: z.enum(['allow', 'deny']) }) },
        ({ params, body }) => {
          const request = openRequests.get(params.secret);
          // Removed before the answer is looked at, so a denial uses the request up too and a
          // second post can't run onAllow again.
          openRequests.delete(params.secret);
          if (!request || body.answer === 'deny')
            return Response.redirect(request?.errorUrl ?? errorPage, 303);
          request.onAllow();
          const target = new URL(request.successUrl ?? successPage);
          // Setting the parameter through URL keeps a query that successUrl already has. The
          // success page here accepts word characters only, so a name with a hyphen would need a
          // successUrl of its own.
          target.searchParams.set('integration', request.integrationName);
          return Response.redirect(target, 303);
        },
      ),
      openRoute(
        `GET ${RESULT_PATH}/success`,
        { query: z.object({ integration: z.string().regex(/^\w+$/) }) },
        ({ query }) => sendPage(renderSuccess(query.integration)),
      ),
      openRoute(`GET ${RESULT_PATH}/error`, () => sendPage(FAILURE_PAGE)),
    ],
  };
}
