import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import type { Documents, Person, ServiceContext } from '../backEnd';
import { escapeHtml } from '../escapeHtml';
import { Refusal } from '../http';
import { openRoute, sendFile } from '../router';
import { createProblem } from './problems';

interface Consent {
  person: Person;
  name: string;
  successUrl: string;
  errorUrl: string;
}

/** So long the first synchronisation takes. */
const SYNC_MS = 3000;

/** Which CRMs a user has connected; the documents tell the app. */
export class Connections {
  /** The CRMs' consent pages that are open, by the secret in their address. */
  private readonly consents = new Map<string, Consent>();
  private readonly documents: Documents;

  constructor(private readonly context: ServiceContext) {
    this.documents = context.documents;
  }

  namesOf({ uid }: Person): string[] {
    return this.documents.list(`users/${uid}/integrations`).map(({ data }) => String(data.name));
  }

  connect(person: Person, name: string, key: string, apiUrl = '') {
    if (this.namesOf(person).includes(name)) {
      throw createProblem(409, 'Already connected', 'Connected before', 'INTEGRATION_ALREADY_CONNECTED');
    }
    if (key.length < 4) {
      throw createProblem(400, 'Invalid credentials', 'The CRM refused the key', 'INVALID_CREDENTIALS');
    }
    const path = `users/${person.uid}/integrations/${name}`;
    const syncInfo = { timestamp: Date.now(), state: 'IN_PROGRESS' };
    // The key stays with the platform.
    this.documents.set(path, { name, url: apiUrl, key: '', createdAt: new Date(), syncInfo });
    this.context.later(SYNC_MS, () => {
      if (!this.documents.get(path)) return;
      this.documents.update(path, {
        syncInfo: { timestamp: Date.now(), state: 'FINISHED' },
        lastContactChangeAt: new Date(),
      });
    });
  }

  disconnect({ uid }: Person, name: string) {
    this.documents.delete(`users/${uid}/integrations/${name}`);
  }

  /** Tells the app that it should read the contacts again. */
  reportChange({ uid }: Person, name: string) {
    this.documents.update(`users/${uid}/integrations/${name}`, { lastContactChangeAt: new Date() });
  }

  createConsentUrl(consent: Consent): string {
    const secret = randomUUID();
    this.consents.set(secret, consent);
    return `${this.context.url}/crm-consent/${secret}`;
  }

  private findConsent(secret: string): Consent {
    const consent = this.consents.get(secret);
    if (!consent) throw new Refusal(404, { message: 'No such request for consent' });
    return consent;
  }

  /** The page on which a CRM would ask for its user's consent. */
  readonly routes = [
    openRoute('GET /crm-consent/:secret', ({ params }) => {
      const name = escapeHtml(this.findConsent(params.secret).name);
      return sendFile(
        'text/html; charset=utf-8',
        `<!doctype html>
<meta charset="utf-8"><title>${name}</title><style>body{font:16px system-ui;margin:15vh auto;width:320px}</style>
<form method="post"><h1>${name}</h1><p>May Parlona read and change your contacts?</p>
<button name="answer" value="yes">Allow</button> <button name="answer" value="no">Refuse</button></form>`,
      );
    }),
    openRoute(
      'POST /crm-consent/:secret',
      { body: z.object({ answer: z.enum(['yes', 'no']) }) },
      ({ params, body }) => {
        const consent = this.findConsent(params.secret);
        this.consents.delete(params.secret);
        const isAllowed = body.answer === 'yes';
        if (isAllowed) this.connect(consent.person, consent.name, 'consent');
        return Response.redirect(isAllowed ? consent.successUrl : consent.errorUrl, 303);
      },
    ),
  ];
}
