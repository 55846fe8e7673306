/*
 * Keeps one ContactModel for each phone number in a call and creates it when that number is first
 * asked for. Questions about a party go to the model of its number, and changes in the models are
 * passed on as one event. A store subscription makes the models look again when the contacts of
 * the connected integrations change. It lasts until destroyAndCleanup, which the owner must call.
 */
import EventEmitter from 'eventemitter3';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { isAnonymousNumber, normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { ConnectedIntegration } from '@/renderer/data';
import { haveIntegrationContactsChanged } from '@/renderer/store';
import type { CallStore } from '../contracts';
import type { CallParticipant } from '../vocabulary';
import { ContactModel, type ContactModelOptions } from './ContactModel';

export interface ParticipantContactModelOptions extends Omit<ContactModelOptions, 'phoneNumber'> {
  remotePhoneNumber: string;
}

/** Knows the contact of every party of one call. */
export class ParticipantContactModel extends EventEmitter<{ onContactChanged: () => void }> {
  readonly #options: ParticipantContactModelOptions;
  /**
   * Keyed by the normalised number, so that two spellings with the same normalised form share one
   * model.
   */
  readonly #contactModels = new Map<string, ContactModel>();
  #connectedIntegrations: ConnectedIntegration[];
  readonly #unsubscribe: () => void;

  constructor(store: CallStore, options: ParticipantContactModelOptions) {
    super();
    this.#options = options;
    this.#connectedIntegrations = store.getState().integrations.connectedIntegrations;
    this.#unsubscribe = store.subscribe(() => {
      // The store calls this for other changes too, so the old list is kept for the comparison and
      // the new one stored for the next.
      const previous = this.#connectedIntegrations;
      this.#connectedIntegrations = store.getState().integrations.connectedIntegrations;
      if (!haveIntegrationContactsChanged(this.#connectedIntegrations, previous)) return;
      // Needs no wait or catch, because refetch logs its own failures.
      for (const contactModel of this.#contactModels.values()) void contactModel.refetch();
    });
  }

  /** The contact of the party that the call began with. */
  getContact(): Promise<ContactRecord | null> {
    return this.#getContactForNumber(this.#options.remotePhoneNumber, this.#options.preferredContact);
  }

  getContactForParticipant({ phoneNumber, role }: CallParticipant): Promise<ContactRecord | null> {
    // The dialler's contact belongs to the first party; a party that joins later must not be given
    // its name.
    return this.#getContactForNumber(phoneNumber, role === 'INITIAL' ? this.#options.preferredContact : null);
  }

  destroyAndCleanup(): void {
    this.#unsubscribe();
    for (const contactModel of this.#contactModels.values()) contactModel.destroyAndCleanup();
    this.#contactModels.clear();
    this.removeAllListeners();
  }

  async #getContactForNumber(
    phoneNumber: string,
    preferredContact?: ContactRecord | null,
  ): Promise<ContactRecord | null> {
    if (!phoneNumber || isAnonymousNumber(phoneNumber)) return null;
    const key = normalizeStoredPhoneNumber(phoneNumber);
    let contactModel = this.#contactModels.get(key);
    if (!contactModel) {
      // The preferred contact stands after the spread so that it overrides the one in the options,
      // also with null. It counts only when the model is created; later questions about the number
      // use the existing model.
      contactModel = new ContactModel({ ...this.#options, phoneNumber: key, preferredContact });
      contactModel.on('onContactChanged', () => this.emit('onContactChanged'));
      this.#contactModels.set(key, contactModel);
    }
    return contactModel.getContact();
  }
}
