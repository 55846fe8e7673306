/*
 * Keeps a user's CRM connections as documents under that user, while the contacts lie in a book
 * shared by the whole account. Connecting writes a document whose synchronisation is in progress,
 * and a timer later fills the book if needed and marks it finished. Disconnecting removes the
 * document and the user's favourites of that CRM but leaves the book alone.
 */
import { type SupportedIntegrationDocument, SupportedIntegrationSchema } from '@/renderer/data';
import type { Documents, Person, ServiceContext } from '../backEnd';
import { createSampleContacts } from '../demo/contacts';
import type { ContactBook } from './contactBook';
import { createProblem, notConnected } from './problems';

/** So long the first synchronisation takes. */
const SYNC_MS = 3000;

const pathOf = ({ uid }: Person, name: string) => `users/${uid}/integrations/${name}`;

/** Which CRMs a user has connected; the documents tell the app. */
export class Connections {
  readonly #documents: Documents;
  readonly #later: ServiceContext['later'];
  readonly #bookOf: (accountId: string) => ContactBook;

  constructor({ documents, later }: ServiceContext, bookOf: (accountId: string) => ContactBook) {
    this.#documents = documents;
    this.#later = later;
    this.#bookOf = bookOf;
  }

  /**
   * Connections that need a new login are in the list too; callers that care must look at the
   * document itself.
   */
  namesOf({ uid }: Person): string[] {
    return this.#documents.list(`users/${uid}/integrations`).map(({ data }) => String(data.name));
  }

  /**
   * Throws for an unknown name, and also if the stored document doesn't fit the schema, so callers
   * can rely on the fields they get.
   */
  getCrm(name: string): SupportedIntegrationDocument {
    const crm = this.#documents.list('Integrations').find(({ data }) => data.name === name);
    if (!crm) throw createProblem(400, 'Unknown CRM', 'No CRM has this name', 'INVALID_INTEGRATION');
    return SupportedIntegrationSchema.parse(crm.data);
  }

  /** A connection that needs a new login may be made again. */
  checkUnconnected(person: Person, name: string) {
    const connection = this.#documents.get(pathOf(person, name));
    if (connection && !connection.authenticationRequired) {
      throw createProblem(409, 'Already connected', 'Connected before', 'INTEGRATION_ALREADY_CONNECTED');
    }
  }

  /**
   * Replaces a connection that waits for a new login, so callers must run checkUnconnected first
   * to keep a working one from being overwritten.
   */
  connect(person: Person, name: string, url = '') {
    const syncInfo = { timestamp: Date.now(), state: 'IN_PROGRESS' };
    // The key stays with the platform.
    this.#documents.set(pathOf(person, name), { name, url, key: '', createdAt: new Date(), syncInfo });
    this.#later(SYNC_MS, () => this.#finishSync(person, name));
  }

  #finishSync(person: Person, name: string) {
    // The user may have disconnected during the wait; without this check the update would be made
    // for a connection that is gone.
    if (!this.#documents.get(pathOf(person, name))) return;
    const book = this.#bookOf(person.accountId);
    // Colleagues share the book, so only the first connection of a CRM in the account brings the
    // sample contacts. A second one would otherwise add them all again.
    if (book.countOf(name) === 0) book.add(createSampleContacts(person.accountId, name));
    this.#documents.update(pathOf(person, name), {
      syncInfo: { timestamp: Date.now(), state: 'FINISHED' },
      lastContactChangeAt: new Date(),
      contactCount: book.countOf(name),
    });
  }

  /** The user's favourites among the CRM's contacts go with it. */
  disconnect(person: Person, name: string) {
    if (!this.#documents.get(pathOf(person, name))) throw notConnected();
    const favorites = `users/${person.uid}/favorites`;
    // Favourites of other CRMs lie in the same collection, so each is compared by its
    // integrationName before it is deleted.
    for (const { id, data } of this.#documents.list(favorites)) {
      if (data.integrationName === name) this.#documents.delete(`${favorites}/${id}`);
    }
    this.#documents.delete(pathOf(person, name));
  }

  /** Tells the app that it should read the contacts again. */
  reportChange(person: Person, name: string) {
    this.#documents.update(pathOf(person, name), { lastContactChangeAt: new Date() });
  }
}
