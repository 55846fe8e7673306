import type { CallParticipantView } from '@/renderer/core/calls/CallRecord';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { IntegrationEntity } from '@/renderer/core/crm/entities';
import {
  canListEntities,
  getContactEntity,
  listEntityCandidates,
  selectDefaultEntities,
} from '@/renderer/core/crm/entityCandidates';
import { getContactsByPhoneNumber } from '@/renderer/core/crm/getContactsByPhoneNumber';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { isRefusal } from '@/renderer/core/crm/platformErrors';
import { callLogLogger } from '@/renderer/core/logging';
import {
  isAnonymousNumber,
  normalizeStoredPhoneNumber,
  removePlusPrefix,
} from '@/renderer/core/numbers/phoneNumbers';
import { within } from '@/renderer/core/waiting';
import type { IntegrationEntityType, SupportedIntegration } from '@/renderer/data';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';

const LOOKUP_LIMIT_MS = 10_000;

/** What one CRM can do, and what the user's plan and settings say about it. */
export type CrmProfile = {
  integration: SupportedIntegration;
  hasCallEventGrant: boolean;
  userCanCallLog: boolean;
  userCanCreateTask: boolean;
  defaultEntityTypes: readonly IntegrationEntityType[];
  shouldIncludeSummary: boolean;
};

type Party = Pick<CallParticipantView, 'phoneNumber' | 'contact'>;

export type GetCrmProfile = (integrationName: string) => CrmProfile | undefined;

export type FoundRecords = {
  contact?: ContactRecord;
  /** None without a contact, or when the contact's CRM is unknown. */
  crm?: CrmProfile;
  allEntities: IntegrationEntity[];
  /** Those that the user's settings choose. */
  selectedEntities: IntegrationEntity[];
  areEntitiesLoading: boolean;
};

/** For a call whose own page couldn't look its caller up. Rejects if that fails again. */
export async function findRecordsOfCaller(
  identifier: CallLogIdentifier,
  phoneNumber: string,
  getCrmProfile: GetCrmProfile,
): Promise<FoundRecords | undefined> {
  let latest: FoundRecords | undefined;
  const search = new RecordSearch(identifier, getCrmProfile, (found) => {
    latest = found;
  });
  search.follow({ phoneNumber, contact: null }, false);
  await search.findMissingContact();
  if (search.isCallerUnclear) throw new Error('The caller can’t be looked up');
  return latest;
}

/** Finds who is on the line in a CRM, and the records there to which the call can be logged. */
export class RecordSearch {
  readonly #identifier: CallLogIdentifier;
  readonly #getCrmProfile: GetCrmProfile;
  readonly #onFound: (found: FoundRecords) => void;
  readonly #logger;
  #party: Party = { phoneNumber: '', contact: null };
  #contact: ContactRecord | undefined;
  #crm: CrmProfile | undefined;
  #lookUp: Promise<void> | undefined;
  #isStranger = false;
  #listing = Promise.resolve();
  #stopListing = () => {};
  readonly #listingStopped = new Promise<IntegrationEntity[]>((resolve) => {
    this.#stopListing = () => resolve([]);
  });

  /** `onFound` runs at once with what is known already, and again when the CRM has listed its records. */
  constructor(
    identifier: CallLogIdentifier,
    getCrmProfile: GetCrmProfile,
    onFound: (found: FoundRecords) => void,
  ) {
    this.#identifier = identifier;
    this.#getCrmProfile = getCrmProfile;
    this.#onFound = onFound;
    this.#logger = callLogLogger.withContext({ sessionId: identifier.sessionId });
  }

  /** Nobody could say yet whether the number belongs to a contact. */
  get isCallerUnclear(): boolean {
    return !this.#contact && !this.#isStranger;
  }

  /** Settles once the CRM has listed its records, or has failed to. */
  get listing(): Promise<void> {
    return this.#listing;
  }

  /** Whoever saves a review waits no longer for a CRM to list a contact's records. */
  stopListingAfter(limitMs: number): void {
    setTimeout(this.#stopListing, limitMs);
  }

  /** Another contact brings its own records. */
  follow({ phoneNumber, contact }: Party, hasSelection: boolean): void {
    const previous = this.#party;
    this.#party = { phoneNumber, contact };
    if (phoneNumber !== previous.phoneNumber) {
      this.#lookUp = undefined;
      this.#isStranger = false;
    }
    const isNews = contact?.id !== previous.contact?.id && contact?.id !== this.#contact?.id;
    if (isNews) this.#listing = this.#list(contact ?? undefined);
    else this.catchUp(hasSelection);
  }

  /** Right after the app's start it isn't known yet what the user may log, and to which records. */
  catchUp(hasSelection: boolean): void {
    const latest = this.#contact && this.#getCrmProfile(this.#contact.source);
    if (!latest?.userCanCallLog) return;
    const areDefaultsLate = !this.#crm?.defaultEntityTypes.length && latest.defaultEntityTypes.length > 0;
    const isLate = !this.#crm?.userCanCallLog || (areDefaultsLate && !hasSelection);
    if (isLate) this.#listing = this.#list(this.#contact);
  }

  /** A short call can end before the look-up of its contact is answered, which ends with it. */
  findMissingContact(): Promise<void> {
    this.#lookUp ??= this.#lookUpContact();
    return this.#lookUp;
  }

  /** For a caller who may have become a contact since. */
  lookAgain(): Promise<void> {
    this.#lookUp = undefined;
    return this.findMissingContact();
  }

  async #lookUpContact(): Promise<void> {
    const { phoneNumber } = this.#party;
    this.#isStranger = !phoneNumber || isAnonymousNumber(phoneNumber);
    if (this.#contact || this.#isStranger) return;
    try {
      const e164 = normalizeStoredPhoneNumber(removePlusPrefix(phoneNumber));
      const contacts = await within(LOOKUP_LIMIT_MS, getContactsByPhoneNumber({ e164 }));
      this.#isStranger = !contacts?.[0];
      if (contacts?.[0] && !this.#contact) await this.#list(contacts[0]);
    } catch (error) {
      this.#logger.warn('Could not look up the contact of an ended call', error);
      this.#isStranger = isRefusal(error);
      // The next push tries again.
      this.#lookUp = undefined;
    }
  }

  async #list(contact: ContactRecord | undefined): Promise<void> {
    const crm = contact && this.#getCrmProfile(contact.source);
    this.#contact = contact;
    this.#crm = crm;
    // Should the page end before the CRM has answered, the call is logged to the records that are known by then.
    const selectedEntities = crm ? this.#selectDefaults(listEntityCandidates(contact, []), crm) : [];
    this.#onFound({ contact, crm, allEntities: [], selectedEntities, areEntitiesLoading: !!crm });
    if (!contact || !crm) return;

    const allEntities = listEntityCandidates(contact, await this.#fetchRecords(contact, crm));
    if (this.#crm !== crm) return;
    this.#onFound({
      contact,
      crm,
      allEntities,
      selectedEntities: this.#selectDefaults(allEntities, crm),
      areEntitiesLoading: false,
    });
  }

  #selectDefaults(candidates: IntegrationEntity[], { defaultEntityTypes }: CrmProfile): IntegrationEntity[] {
    const owner = this.#identifier.owner ?? undefined;
    return selectDefaultEntities(candidates, defaultEntityTypes).map((entity) => ({ ...entity, owner }));
  }

  async #fetchRecords(contact: ContactRecord, { integration }: CrmProfile): Promise<IntegrationEntity[]> {
    if (!canListEntities(integration, contact)) return [];
    try {
      const { source, id } = getContactEntity(contact);
      const records = integrationPlatformService.getEntitiesForContact(source, id);
      return await Promise.race([records, this.#listingStopped]);
    } catch (error) {
      this.#logger.warn("Could not load the contact's CRM records", error);
      return [];
    }
  }
}
