/*
 * Makes up the address books of the demo accounts. getContacts builds an account's contacts on
 * first use and keeps them: its colleagues, the people and companies of its BOOKS and a few
 * special ones. createSampleContacts makes a dozen people for any other CRM that streams contacts.
 * Names come from a random source created from the account's id, numbers from counters over fixed
 * ranges, and both paths share createPerson and describeNumber.
 */
import parsePhoneNumber from 'libphonenumber-js';
import type { DorixContact } from '@/renderer/data';
import { BUILTIN_INTEGRATION_CATALOGUE } from '@/renderer/data/integrationCatalogue';
import { createCompanies, LAST_NAMES, MEN, toPlainName, toPortraitUrl, WOMEN } from './names';
import { COLLEAGUES, HARPER, NORDHAUS } from './people';
import { createRandom, type Random } from './random';
import { createSpecialContacts } from './specialContacts';

export type Country = 'DE' | 'GB';
type PhoneNumber = DorixContact['phoneNumbers'][number];

/**
 * A number is the prefix followed by a counter of that many digits, starting at first or else at
 * 0.
 */
interface Range {
  prefix: string;
  digits: number;
  first?: number;
}

/** Numbers that are set aside for films and books: nobody can be rung by accident. */
const LANDLINES: Record<Country, Range[]> = {
  DE: [
    { prefix: '+493023125', digits: 3 },
    { prefix: '+496990009', digits: 3 },
    { prefix: '+492214710', digits: 3 },
    { prefix: '+498999998', digits: 3 },
    { prefix: '+494066969', digits: 3, first: 300 }, // the lower ones are the company's own
  ],
  GB: [
    { prefix: '+441614960', digits: 3 },
    { prefix: '+442079460', digits: 3 },
    { prefix: '+441214960', digits: 3 },
    { prefix: '+441134960', digits: 3 },
  ],
};
/**
 * The German range has two digits, so it is used up after a hundred numbers; contacts after that
 * go without a mobile.
 */
const MOBILES: Record<Country, Range> = {
  DE: { prefix: '+4917139200', digits: 2 },
  // The mobile numbers for films count as invalid; this range has no place, as a mobile number.
  GB: { prefix: '+443069990', digits: 3 },
};

/**
 * One CRM's share of an account's contacts. country sets the names and number ranges, not how the
 * numbers are written.
 */
interface Book {
  source: string;
  count: number;
  country: Country;
  /** This CRM knows one name field only. */
  hasFullNames?: boolean;
}

/**
 * The first book of an account also receives the special contacts, so the order matters.
 */
export const BOOKS: Record<string, readonly Book[]> = {
  [NORDHAUS.accountId]: [
    { source: 'HUBSPOT', count: 1500, country: 'DE' },
    { source: 'PIPEDRIVE', count: 600, country: 'GB', hasFullNames: true },
  ],
  [HARPER.accountId]: [
    { source: 'ZOHO', count: 900, country: 'GB' },
    { source: 'OUTLOOK', count: 250, country: 'GB' },
  ],
};
/** The service's own address book, which holds the colleagues. Everybody has it connected. */
export const TEAM_SOURCE = 'PARLONA';
/**
 * Any account other than Nordhaus counts as British.
 */
export const homeOf = (accountId: string): Country => (accountId === NORDHAUS.accountId ? 'DE' : 'GB');

/** As people in that country write it. */
export function describeNumber(e164: string, home: Country, label: PhoneNumber['label']): PhoneNumber {
  // Without a default country, a short number such as "101" can't be parsed. Then parsed is
  // undefined, localized falls back to the number as it is, and the missing plus makes it a
  // DIRECT_DIAL.
  const parsed = parsePhoneNumber(e164);
  const isAtHome = parsed?.countryCallingCode === (home === 'DE' ? '49' : '44');
  // A German number is shown in its national form in the German account and in the international
  // form in the British one.
  const localized = (isAtHome ? parsed?.formatNational() : parsed?.formatInternational()) ?? e164;
  return { label, type: e164.startsWith('+') ? 'STANDARD' : 'DIRECT_DIAL', e164, localized };
}

/** Every number is given out once. */
function createNumbering() {
  // Counts by prefix, for one call of createNumbering. Each account starts afresh, so numbers are
  // unique within its books but not across accounts.
  const given = new Map<string, number>();
  return ({ prefix, digits, first = 0 }: Range): string | undefined => {
    const next = given.get(prefix) ?? first;
    given.set(prefix, next + 1);
    // With three digits the last number is 999; after that the range is used up and the result is
    // undefined. A range that starts at 300 first gives the prefix followed by "300".
    return next < 10 ** digits ? prefix + String(next).padStart(digits, '0') : undefined;
  };
}

const COMPANIES = { DE: createCompanies('DE'), GB: createCompanies('GB') };

/**
 * All draws come from the one random source that the caller passes in, so adding, removing or
 * moving a draw changes the people that follow.
 */
function createPerson(random: Random, { country, hasFullNames }: Book) {
  const firstName = random.pick(random.chance(0.5) ? WOMEN[country] : MEN[country]);
  const lastName = random.pick(LAST_NAMES[country]);
  const organization = random.chance(0.85) ? random.pick(COMPANIES[country]) : null;
  // Someone without a company gets an address at mail.example.
  const domain = organization ? toPlainName(organization) : 'mail';
  return {
    ...(hasFullNames ? { name: `${firstName} ${lastName}` } : { firstName, lastName }),
    organization,
    email: random.chance(0.8) ? `${toPlainName(`${firstName} ${lastName}`)}@${domain}.example` : null,
    avatarUrl: random.chance(0.15) ? toPortraitUrl(firstName, lastName) : null,
  };
}

function createCompany(random: Random, { country }: Book) {
  const organization = random.pick(COMPANIES[country]);
  return { organization, email: `office@${toPlainName(organization)}.example` };
}

/** The company's own people, as every account has them. */
const createTeam = (accountId: string): DorixContact[] =>
  COLLEAGUES.filter((colleague) => colleague.accountId === accountId).map(
    ({ webUserId, firstName, lastName, email, company }) => {
      // The same direct dials as the own channels have, here with a plus: w101 gets +494066969201,
      // and "101" as the short number.
      const prefix = accountId === NORDHAUS.accountId ? '+4940669692' : '+4411749602';
      return {
        id: webUserId,
        source: TEAM_SOURCE,
        firstName,
        lastName,
        email,
        organization: company,
        avatarUrl: toPortraitUrl(firstName, lastName),
        isTeam: true,
        readonly: true,
        scope: 'INTERNAL',
        phoneNumbers: [
          describeNumber(prefix + webUserId.slice(-2), homeOf(accountId), 'WORK'),
          describeNumber(webUserId.slice(1), homeOf(accountId), 'DIRECTDIAL'),
        ],
      };
    },
  );

function createContacts(accountId: string): DorixContact[] {
  // Taken from the account, not the book, so British contacts of the German account are shown with
  // their country code.
  const home = homeOf(accountId);
  const takeNumber = createNumbering();
  const random = createRandom(Number(accountId));
  // An account without books gets its colleagues only.
  const contacts = (BOOKS[accountId] ?? []).flatMap((book) =>
    Array.from({ length: book.count }, (_, index): DorixContact => {
      const isCompany = random.chance(0.08);
      // 51000, 51007, 51014 and so on. Each book starts at 51000 again, so an id is unique only
      // together with its source.
      const id = String(51_000 + index * 7);
      const landline = takeNumber(random.pick(LANDLINES[book.country]));
      // The chance is drawn before isCompany is looked at, so companies and people take the same
      // number of draws here, and a number is taken only if it will be used.
      const mobile = random.chance(0.25) && !isCompany ? takeNumber(MOBILES[book.country]) : undefined;
      const phoneNumbers = [
        ...(landline ? [describeNumber(landline, home, 'WORK')] : []),
        ...(mobile ? [describeNumber(mobile, home, 'MOBILE')] : []),
      ];
      const names = isCompany ? createCompany(random, book) : createPerson(random, book);
      return {
        id,
        source: book.source,
        ...names,
        relatesTo: names.organization
          ? [{ type: 'companies', source: book.source, id: `${id}-company` }]
          : [],
        contactUrl: `https://${book.source.toLowerCase()}.example/contacts/${id}`,
        scope: random.chance(0.1) ? 'PRIVATE' : 'SHARED',
        type: 'contacts',
        phoneNumbers,
      };
    }),
  );
  // slice keeps this to the first book, so the special contacts appear once for each account.
  const special = BOOKS[accountId]?.slice(0, 1).flatMap(({ source }) => createSpecialContacts(source)) ?? [];
  return [...createTeam(accountId), ...contacts, ...special];
}

const created = new Map<string, readonly DorixContact[]>();

/** The address books of an account's CRMs and its own people. */
export function getContacts(accountId: string): readonly DorixContact[] {
  // Built once for each account: createCallLog searches this list again and again, and Nordhaus
  // alone has 2100 contacts in its books. Callers share the array, which is why it is read-only.
  const contacts = created.get(accountId) ?? createContacts(accountId);
  created.set(accountId, contacts);
  return contacts;
}

const SAMPLE_SIZE = 12;
/** The address books and the test numbers stay below it in every range. */
const FIRST_SAMPLE_NUMBER = 800;

/** What any other CRM holds when it is connected: a few people with numbers of their own. */
export function createSampleContacts(accountId: string, source: string): DorixContact[] {
  // An unknown source gives -1, which makes crm undefined, and the next check returns an empty
  // list for it, as for a CRM without a contact stream.
  const place = BUILTIN_INTEGRATION_CATALOGUE.findIndex(({ name }) => name === source);
  const crm = BUILTIN_INTEGRATION_CATALOGUE[place];
  if (!crm?.features.includes('CONTACT_STREAM')) return [];
  const country = homeOf(accountId);
  const ranges = LANDLINES[country];
  const random = createRandom(Number(accountId) + place);
  const hasFullNames = crm.contactAttributes.includes('FULL_NAME');
  return Array.from({ length: SAMPLE_SIZE }, (_, index) => {
    // Numbers the samples across all CRMs, so no two share an id or a phone number, and connecting
    // one more can't clash with those already there.
    const serial = place * SAMPLE_SIZE + index;
    const { prefix } = ranges[serial % ranges.length]!;
    // Place 3 and index 4 give serial 40. With five German ranges that is the first prefix and 800
    // + 8, so +493023125808; with four British ones it is 800 + 10. The last part has to stay
    // below 1000, so the four British ranges have room for serials up to 799.
    const number = prefix + (FIRST_SAMPLE_NUMBER + Math.floor(serial / ranges.length));
    return {
      id: String(serial),
      source,
      ...createPerson(random, { source, count: SAMPLE_SIZE, country, hasFullNames }),
      scope: 'SHARED',
      type: 'contacts',
      phoneNumbers: [describeNumber(number, country, crm.phoneNumberLabels[0] ?? 'WORK')],
    };
  });
}
