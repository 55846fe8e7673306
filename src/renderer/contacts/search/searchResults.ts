import type { ContactPhoneNumber, ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactSearchHit, SearchHighlight } from '@/renderer/core/crm/integrationPlatformService';

/** A contact's number with the parts of it that were searched for. */
export type FoundPhoneNumber = ContactPhoneNumber & { matches: SearchHighlight[] };

export type SearchMeta = Required<Pick<ContactSearchHit, 'searchVersion' | 'ranking'>> & {
  highlightPaths: string[];
};

export type ContactField = {
  type: 'contact-unified';
  data: {
    contact: ContactRecord;
    /** The number that is offered for dialling; none when the contact has no number. */
    displayNumber: FoundPhoneNumber | null;
    otherNumbers: FoundPhoneNumber[];
    numberMatch?: SearchHighlight;
  };
  matches: SearchHighlight[];
  /** Only for hits of the contact search. */
  searchMeta?: SearchMeta;
};
/** The typed text as a number. */
export type NumberField = { type: 'number'; data: string };
export type ResultField = ContactField | NumberField;

export type ResultGroup = { type: ResultField['type']; fields: ResultField[] };

/** By these ids the text field names the list that it controls and the entry that is selected. */
export const SearchElementId = {
  INPUT: 'omnibar-input',
  LISTBOX: 'omnibar-listbox',
  ACTIVE_ITEM: 'omnibar-active-item',
  DETAIL_LISTBOX: 'omnibar-detail-listbox',
  DETAIL_ACTIVE_ITEM: 'omnibar-detail-active-item',
} as const;
