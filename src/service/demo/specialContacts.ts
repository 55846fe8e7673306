import type { DorixContact } from '@/renderer/data';

type Fields = Omit<DorixContact, 'id' | 'source' | 'phoneNumbers'> & {
  number?: [e164: string, localized: string];
};

/** One of each kind that a list, a detail or a form has to cope with. The numbers are set aside for fiction. */
const SPECIAL_CONTACTS: Record<string, Fields> = {
  umlauts: {
    firstName: 'Özlem',
    lastName: 'Übelacker',
    organization: 'Ärztehaus Süd',
    number: ['+498999998990', '089 99998990'],
  },
  // The CRM writes the number as people do over there.
  abroad: {
    firstName: 'Dolores',
    lastName: 'Whitfield',
    organization: 'Bay Lighting',
    number: ['+14155550171', '(415) 555-0171'],
  },
  accents: {
    firstName: 'Émile',
    lastName: 'Étienne',
    organization: 'Atelier Lumière',
    number: ['+33199001234', '01 99 00 12 34'],
  },
  company: {
    organization: 'Zollhaus Galerie',
    type: 'companies',
    email: 'office@zollhaus.example',
    number: ['+496990009990', '069 90009990'],
  },
  'no-number': { firstName: 'Quentin', lastName: 'Still', email: 'quentin.still@mail.example' },
  'read-only': {
    firstName: 'Xenia',
    lastName: 'Archer',
    organization: 'Head office',
    readonly: true,
    number: ['+442079460990', '020 7946 0990'],
  },
};

export const createSpecialContacts = (source: string): DorixContact[] =>
  Object.entries(SPECIAL_CONTACTS).map(([id, { number, ...fields }]) => ({
    id,
    source,
    type: 'contacts',
    scope: 'SHARED',
    ...fields,
    phoneNumbers: number ? [{ label: 'WORK', type: 'STANDARD', e164: number[0], localized: number[1] }] : [],
  }));
