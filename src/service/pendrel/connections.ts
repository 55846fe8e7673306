import { randomUUID } from 'node:crypto';
import type { BackEnd, Documents, Person } from '../backEnd';
import { readForm } from '../http';
import { createProblem } from './problems';

interface Consent {
  person: Person;
  name: string;
  successUrl: string;
  errorUrl: string;
}

/** So long the first synchronisation takes. */
const SYNC_MS = 3000;
const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/** Which CRMs a user has connected; the documents tell the app. */
export class Connections implements BackEnd {
  /** The CRMs' consent pages that are open, by the secret in their address. */
  private readonly consents = new Map<string, Consent>();

  constructor(
    private readonly documents: Documents,
    private readonly url: string,
  ) {}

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
    setTimeout(() => {
      if (!this.documents.get(path)) return;
      this.documents.update(path, {
        syncInfo: { timestamp: Date.now(), state: 'FINISHED' },
        lastContactChangeAt: new Date(),
      });
    }, SYNC_MS).unref();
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
    return `${this.url}/crm-consent/${secret}`;
  }

  /** The page on which a CRM would ask for its user's consent. */
  async handle(...[request, response, { pathname }]: Parameters<NonNullable<BackEnd['handle']>>) {
    const secret = /^\/crm-consent\/([\w-]+)$/.exec(pathname)?.[1];
    const consent = secret && this.consents.get(secret);
    if (!consent) return false;
    if (request.method !== 'POST') {
      const name = escapeHtml(consent.name);
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(`<!doctype html>
<meta charset="utf-8"><title>${name}</title><style>body{font:16px system-ui;margin:15vh auto;width:320px}</style>
<form method="post"><h1>${name}</h1><p>May Parlona read and change your contacts?</p>
<button name="answer" value="yes">Allow</button> <button name="answer" value="no">Refuse</button></form>`);
      return true;
    }
    this.consents.delete(secret);
    const isAllowed = (await readForm(request)).get('answer') === 'yes';
    if (isAllowed) this.connect(consent.person, consent.name, 'consent');
    response.writeHead(303, { location: isAllowed ? consent.successUrl : consent.errorUrl }).end();
    return true;
  }
}
