/*
 * Looks up the contact for one phone number and remembers the answer. The first getContact starts
 * the look-up and waits for it up to a deadline; an answer that comes later is stored and
 * announced through onContactChanged. A refetch starts a newer look-up, and a shared counter makes
 * older answers lose. Once destroyed, the model ignores answers still on their way.
 */
import EventEmitter from 'eventemitter3';
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { getContactsByPhoneNumber } from '@/renderer/core/crm/getContactsByPhoneNumber';
import { createCallLogger, type Logger } from '@/renderer/core/logging';
import { createPhoneNumberEntry, type PhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { within } from '@/renderer/core/waiting';

/** How long a call screen waits for the name of its caller. */
const CONTACT_DEADLINE_MS = 800;

export interface ContactModelOptions {
  sessionId: string;
  callId: string;
  phoneNumber: string;
  /** The country under which the number is read. */
  region: string;
  /** A contact that the dialler already knew. */
  preferredContact?: ContactRecord | null;
}

/** Finds the contact behind one number of one call. */
export class ContactModel extends EventEmitter<{ onContactChanged: () => void }> {
  readonly #options: ContactModelOptions;
  readonly #parsedPhoneNumber: PhoneNumberEntry;
  readonly #logger: Logger;
  #cachedContact: ContactRecord | null = null;
  #isResolved = false;
  /**
   * Shared by callers that ask at the same time, so they cause one look-up and one analytics
   * event.
   */
  #resolution: Promise<ContactRecord | null> | undefined;
  /** Tells whether an answer still belongs to the newest look-up. */
  #lookupCount = 0;

  constructor(options: ContactModelOptions) {
    super();
    this.#options = options;
    this.#parsedPhoneNumber = createPhoneNumberEntry(options.phoneNumber, options.region);
    this.#logger = createCallLogger(options);
  }

  /** Never fails and never takes longer than the deadline. */
  async getContact(): Promise<ContactRecord | null> {
    if (this.#isResolved) return this.#cachedContact;
    this.#resolution ??= this.#resolve();
    try {
      return await this.#resolution;
    } catch (error) {
      this.#logger.error('ContactModel: Failed to get contact', error);
      // Forgets the failed attempt, so that the next getContact tries again.
      this.#resolution = undefined;
      return null;
    }
  }

  /** Looks again, for the connected CRMs have changed. */
  async refetch(): Promise<void> {
    // Raised before the wait: if look-up 1 is still open when this one becomes 2, the answer to 1
    // no longer matches and is dropped.
    const lookup = ++this.#lookupCount;
    try {
      const contacts = (await getContactsByPhoneNumber(this.#parsedPhoneNumber)) ?? [];
      if (lookup !== this.#lookupCount) {
        this.#logger.info('ContactModel: Stale query, skipping contact fetch');
        return;
      }
      const preferredId = this.#options.preferredContact?.id;
      // Prefers the dialler's contact if it is still among the answers, then the first one. Null
      // is stored too, so a contact that is gone disappears from the call.
      this.#change(contacts.find(({ id }) => id === preferredId) ?? contacts[0] ?? null);
    } catch (error) {
      // The contact found earlier stays in place after a failure.
      this.#logger.error('ContactModel: Failed to fetch new contact', error);
    }
  }

  destroyAndCleanup(): void {
    // Makes each open look-up stale, so that a late answer changes nothing.
    this.#lookupCount++;
    this.removeAllListeners();
  }

  async #resolve(): Promise<ContactRecord | null> {
    const { preferredContact, sessionId } = this.#options;
    // A contact known beforehand saves the request altogether.
    const contact = preferredContact ?? (await this.#lookUpWithinDeadline());
    // A look-up that was started meanwhile knows better.
    if (!this.#isResolved) {
      this.#cachedContact = contact;
      this.#isResolved = true;
    }
    amplitudeTrack({
      name: 'Integration Contact Resolved',
      properties: { call_id: sessionId, contact_integration_name: contact?.source ?? 'NONE' },
    });
    // Returns the stored contact and not the local one, since a refetch may have put a newer one
    // there during the wait.
    return this.#cachedContact;
  }

  async #lookUpWithinDeadline(): Promise<ContactRecord | null> {
    const lookup = ++this.#lookupCount;
    const contacts = getContactsByPhoneNumber(this.#parsedPhoneNumber);
    // The marker tells a missed deadline from an answer without contacts.
    const answer = await within(CONTACT_DEADLINE_MS, contacts, () => 'late' as const);
    if (answer !== 'late') return answer?.[0] ?? null;
    this.#logger.info(
      'ContactModel: Timeout reached, returning no contact for call and updating UI after contact is loaded',
    );
    contacts.then(
      (late) => {
        // An empty late answer is left out, because the callers have already been given null.
        if (late?.[0] && lookup === this.#lookupCount) this.#change(late[0]);
      },
      (error) => this.#logger.warn('ContactModel: Failed to fetch contacts', error),
    );
    return null;
  }

  #change(contact: ContactRecord | null): void {
    this.#cachedContact = contact;
    this.#isResolved = true;
    this.emit('onContactChanged');
  }
}
