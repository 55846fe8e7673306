/*
 * Holds a compact table of CRMs and expands it, once at load, into the full records of the
 * built-in catalogue. A row states only where a CRM departs from the usual, and
 * toSupportedIntegration fills in the rest, so a changed default there reaches each row that
 * leaves the field out. Lists shared by several rows are named constants above the table. The
 * logos are drawn from the display names, so no image is fetched.
 */
import {
  type IntegrationConfigValue,
  type IntegrationContactAttribute,
  type IntegrationEntityType,
  type IntegrationFeature,
  PhoneNumberLabel,
} from './enums';
import type { SupportedIntegration } from './integrations';

/**
 * A missing field takes its default through ??, which keeps [] and false as they are given.
 * Leaving out and emptying therefore differ: without contacts a CRM gets all four contact
 * features, with contacts: [] it gets none.
 */
type Row = {
  /**
   * Becomes both id and name of the record, and the last part of the bridge address is derived
   * from it.
   */
  name: string;
  /**
   * Must not be empty, since the logo takes its first character.
   */
  displayName: string;
  /** What the user enters to connect. */
  config?: IntegrationConfigValue[];
  /**
   * Left out, this means ALL, so a CRM that can only be read has to say READ.
   */
  contacts?: IntegrationFeature[];
  /**
   * Left out, the CRM gets no call features.
   */
  calls?: IntegrationFeature[];
  /**
   * The types of entry a call can be logged to; the order of the row is kept.
   */
  entities?: IntegrationEntityType[];
  /**
   * Left out, these are first name, last name, email and organization.
   */
  attributes?: IntegrationContactAttribute[];
  /**
   * Left out, one attribute is required: FULL_NAME if the CRM has it, otherwise LAST_NAME. Use []
   * to require nothing.
   */
  required?: IntegrationContactAttribute[];
  /**
   * Left out, these are WORK, MOBILE and HOME.
   */
  labels?: PhoneNumberLabel[];
  /**
   * Counts as false when left out.
   */
  hasUniqueLabels?: boolean;
  isOAuth?: boolean;
  isTestOnly?: boolean;
  /**
   * Counts as true when left out, so a CRM outside the premium plans must say false. It has no
   * effect on the EMAIL row, whose record gets no isPremium.
   */
  isPremium?: boolean;
  /** Contacts that can be read, and the minutes that takes. */
  limits?: [supportedContacts: number, minutes: number, numbersPerContact?: number];
};

const READ: IntegrationFeature[] = ['CONTACT_STREAM'];
/**
 * Spread into ALL below, so a feature added here is also gained by each row that relies on the
 * default.
 */
const READ_CREATE_UPDATE: IntegrationFeature[] = ['CONTACT_STREAM', 'CONTACT_CREATE', 'CONTACT_UPDATE'];
/**
 * Has no CONTACT_UPDATE, which is how it differs from ALL.
 */
const READ_CREATE_DELETE: IntegrationFeature[] = ['CONTACT_STREAM', 'CONTACT_CREATE', 'CONTACT_DELETE'];
const ALL: IntegrationFeature[] = [...READ_CREATE_UPDATE, 'CONTACT_DELETE'];

/**
 * Also the base of LOG_AND_TASKS and of the longer lists that some rows build by spreading it.
 */
const LOG: IntegrationFeature[] = [
  'EVENT_CALL_INTEGRATION_ENTITIES_CREATE',
  'EVENT_CALL_INTEGRATION_ENTITIES_UPDATE',
];
const LOG_AND_TASKS: IntegrationFeature[] = [...LOG, 'TASK_CREATE', 'EVENT_CALL_OUTCOME_SELECT'];

/**
 * Naming FULL_NAME also moves the default required attribute from LAST_NAME to FULL_NAME for the
 * rows that use this list.
 */
const FULL_NAME: IntegrationContactAttribute[] = ['FULL_NAME', 'EMAIL', 'ORGANIZATION'];
const WORK_MOBILE: PhoneNumberLabel[] = ['WORK', 'MOBILE'];

/**
 * The order of the rows is the order of the catalogue. NEXTCLOUD shows the bare defaults: it asks
 * for key and url, has all four contact features and no call features, requires LAST_NAME, offers
 * WORK, MOBILE and HOME, is premium and has no limitations.
 */
const ROWS: Row[] = [
  {
    name: 'ACTAPORT',
    displayName: 'Actaport',
    config: ['key'],
    contacts: READ_CREATE_UPDATE,
    entities: ['cases'],
  },
  {
    name: 'ACTIVE_CAMPAIGN',
    displayName: 'ActiveCampaign',
    config: ['url', 'key'],
    calls: LOG,
    entities: ['contacts'],
    labels: ['WORK'],
    hasUniqueLabels: true,
    limits: [100_000, 30],
  },
  { name: 'AGILECRM', displayName: 'Agile CRM', contacts: READ },
  { name: 'APOLLO', displayName: 'Apollo', config: ['key'], contacts: READ },
  { name: 'ATTIO', displayName: 'Attio', contacts: READ, required: [], labels: ['OTHER'] },
  {
    name: 'BITRIX24',
    displayName: 'Bitrix24',
    config: ['url'],
    contacts: READ_CREATE_DELETE,
    calls: LOG,
    entities: ['contacts'],
    limits: [50_000, 30],
  },
  { name: 'BREVO', displayName: 'Brevo', config: ['key'], contacts: READ, hasUniqueLabels: true },
  {
    name: 'CENTRAL_STATION_CRM',
    displayName: 'CentralStationCRM',
    calls: LOG,
    entities: ['contacts'],
    hasUniqueLabels: true,
    limits: [50_000, 15],
  },
  { name: 'CITURO', displayName: 'Cituro', config: ['key'], hasUniqueLabels: true },
  { name: 'CIVICRM', displayName: 'CiviCRM', contacts: READ },
  {
    name: 'CLOSE',
    displayName: 'Close',
    config: ['key'],
    contacts: READ_CREATE_DELETE,
    calls: LOG,
    entities: ['contacts'],
    attributes: FULL_NAME,
    limits: [100_000, 20],
  },
  { name: 'CONTACTPLUS', displayName: 'Contacts+', config: ['key'], contacts: READ, isOAuth: true },
  { name: 'COPPER', displayName: 'Copper', config: ['username', 'key'], limits: [100_000, 45] },
  { name: 'CRMNOW', displayName: 'CrmNow', contacts: READ, hasUniqueLabels: true },
  {
    name: 'EASYBILL',
    displayName: 'Easybill',
    config: ['key'],
    attributes: ['FIRST_NAME', 'LAST_NAME', 'ORGANIZATION'],
    hasUniqueLabels: true,
  },
  {
    name: 'EMAIL',
    displayName: 'Email',
    config: ['key'],
    contacts: [],
    entities: ['deals', 'contacts', 'companies'],
    labels: WORK_MOBILE,
    hasUniqueLabels: true,
    isTestOnly: true,
  },
  {
    name: 'ESPOCRM',
    displayName: 'EspoCrm',
    contacts: READ,
    attributes: FULL_NAME,
    required: ['FULL_NAME', 'FIRST_NAME', 'LAST_NAME'],
  },
  { name: 'FINCRM', displayName: 'fincrm', contacts: READ, hasUniqueLabels: true },
  { name: 'FLOWFACT', displayName: 'Flowfact', config: ['key'], limits: [50_000, 30] },
  { name: 'FRESHDESK', displayName: 'Freshdesk', hasUniqueLabels: true, limits: [30_000, 10] },
  {
    name: 'FRESHSALES',
    displayName: 'Freshsales',
    calls: ['EVENT_CALL_INTEGRATION_ENTITIES_CREATE'],
    entities: ['contacts'],
    labels: WORK_MOBILE,
    hasUniqueLabels: true,
    limits: [50_000, 15],
  },
  { name: 'FRESHSERVICE', displayName: 'Freshservice', hasUniqueLabels: true, limits: [30_000, 10] },
  {
    name: 'GOOGLE',
    displayName: 'Google',
    config: ['key'],
    required: [],
    labels: Object.values(PhoneNumberLabel).filter((label) => label !== 'DIRECTDIAL'),
    isOAuth: true,
    isPremium: false,
    limits: [25_000, 2],
  },
  { name: 'GROUPOFFICE', displayName: 'Group Office', contacts: READ, hasUniqueLabels: true },
  { name: 'HELPSCOUT', displayName: 'Helpscout', config: ['key'], contacts: READ, required: [] },
  {
    name: 'HERO',
    displayName: 'Hero',
    config: ['key'],
    contacts: READ_CREATE_UPDATE,
    calls: LOG,
    entities: ['contacts'],
    required: [],
    hasUniqueLabels: true,
  },
  {
    name: 'HUBSPOT',
    displayName: 'HubSpot',
    config: ['key'],
    calls: LOG_AND_TASKS,
    entities: ['deals', 'contacts', 'companies'],
    labels: WORK_MOBILE,
    hasUniqueLabels: true,
    isOAuth: true,
    limits: [200_000, 13],
  },
  {
    name: 'INTERCOM',
    displayName: 'Intercom',
    contacts: READ,
    labels: ['MAIN'],
    hasUniqueLabels: true,
    isOAuth: true,
    limits: [100_000, 20],
  },
  { name: 'INWENDO', displayName: 'inwendo ERP', contacts: READ, hasUniqueLabels: true },
  { name: 'LEXOFFICE', displayName: 'lexoffice', config: ['key'], contacts: READ, limits: [10_000, 10] },
  {
    name: 'MICROSOFT_DYNAMICS',
    displayName: 'Microsoft Dynamics',
    config: ['account_url'],
    contacts: READ,
    isOAuth: true,
  },
  {
    name: 'MOCK',
    displayName: 'Mock (Fake CRM)',
    config: ['key'],
    calls: LOG,
    attributes: FULL_NAME,
    labels: ['WORK'],
    isTestOnly: true,
  },
  {
    name: 'MOCO',
    displayName: 'MOCO',
    config: ['url', 'key'],
    calls: LOG,
    entities: ['contacts'],
    labels: WORK_MOBILE,
    hasUniqueLabels: true,
    limits: [50_000, 10],
  },
  {
    name: 'MONDAY',
    displayName: 'Monday',
    config: ['key'],
    calls: LOG,
    entities: ['contacts'],
    attributes: FULL_NAME,
    required: [],
    labels: ['MAIN'],
    hasUniqueLabels: true,
    limits: [50_000, 20],
  },
  { name: 'NEXTCLOUD', displayName: 'Nextcloud' },
  {
    name: 'NINOX',
    displayName: 'Ninox',
    config: ['key'],
    contacts: READ,
    labels: ['WORK'],
    hasUniqueLabels: true,
  },
  {
    name: 'ODOO',
    displayName: 'Odoo',
    calls: LOG,
    entities: ['contacts', 'companies', 'leads', 'opportunities'],
    attributes: FULL_NAME,
    labels: WORK_MOBILE,
    hasUniqueLabels: true,
    limits: [100_000, 20],
  },
  {
    name: 'OUTLOOK',
    displayName: 'Microsoft',
    config: ['key'],
    isOAuth: true,
    isPremium: false,
    limits: [187_560, 20],
  },
  { name: 'PAPIERKRAM', displayName: 'Papierkram', contacts: READ, required: [] },
  {
    name: 'PARLONA',
    displayName: 'parlona',
    config: ['key'],
    attributes: FULL_NAME,
    isOAuth: true,
    isPremium: false,
    limits: [200_000, 5],
  },
  {
    name: 'PIPEDRIVE',
    displayName: 'pipedrive',
    calls: [...LOG_AND_TASKS, 'CONTACT_INTEGRATION_ENTITIES_GET'],
    entities: ['contacts', 'deals', 'companies'],
    attributes: FULL_NAME,
    hasUniqueLabels: true,
    isOAuth: true,
    limits: [200_000, 45],
  },
  {
    name: 'PROPSTACK',
    displayName: 'Propstack',
    config: ['key'],
    calls: LOG,
    entities: ['contacts'],
    required: [],
    limits: [50_000, 15],
  },
  {
    name: 'RECRUITCRM',
    displayName: 'RecruitCRM',
    config: ['key'],
    contacts: READ,
    calls: LOG,
    required: [],
  },
  { name: 'RENTMAN', displayName: 'Rentman', contacts: READ, required: [], labels: WORK_MOBILE },
  {
    name: 'SALESFORCE',
    displayName: 'Salesforce',
    config: ['url', 'key'],
    calls: [...LOG, 'TASK_CREATE', 'EVENT_CALL_OUTCOME_FREETEXT', 'CONTACT_INTEGRATION_ENTITIES_GET'],
    entities: ['opportunities', 'contacts', 'accounts'],
    hasUniqueLabels: true,
    isOAuth: true,
    limits: [50_000, 15, 3],
  },
  {
    name: 'SEVDESK',
    displayName: 'sevDesk',
    config: ['key'],
    calls: LOG,
    entities: ['contacts'],
    limits: [50_000, 10],
  },
  { name: 'SHOPWARE', displayName: 'Shopware', contacts: READ, labels: ['MAIN'] },
  {
    name: 'SUITECRM',
    displayName: 'SuiteCRM',
    contacts: READ,
    attributes: FULL_NAME,
    required: ['FIRST_NAME'],
    hasUniqueLabels: true,
  },
  {
    name: 'SUPERCHAT',
    displayName: 'Superchat',
    config: ['key'],
    entities: ['contacts'],
    required: [],
    labels: ['OTHER'],
    limits: [50_000, 15],
  },
  {
    name: 'WECLAPP',
    displayName: 'weclapp',
    config: ['url', 'key'],
    calls: LOG,
    entities: ['contacts'],
    required: [],
    hasUniqueLabels: true,
    limits: [100_000, 20],
  },
  {
    name: 'XENTRAL',
    displayName: 'Xentral',
    contacts: READ,
    attributes: FULL_NAME,
    labels: WORK_MOBILE,
    hasUniqueLabels: true,
    limits: [50_000, 20],
  },
  {
    name: 'ZAMMAD',
    displayName: 'Zammad',
    config: ['url', 'key'],
    contacts: READ_CREATE_UPDATE,
    calls: LOG,
    entities: ['contacts'],
    hasUniqueLabels: true,
  },
  {
    name: 'ZENDESK',
    displayName: 'Zendesk',
    config: ['account_url'],
    calls: LOG,
    entities: ['contacts'],
    attributes: FULL_NAME,
    hasUniqueLabels: true,
    isOAuth: true,
  },
  {
    name: 'ZENDESK_SELL',
    displayName: 'Zendesk Sell',
    calls: LOG,
    entities: ['contacts', 'leads', 'deals', 'companies'],
    hasUniqueLabels: true,
    isTestOnly: true,
  },
  {
    name: 'ZOHO',
    displayName: 'Zoho CRM',
    calls: [...LOG_AND_TASKS, 'CONTACT_INTEGRATION_ENTITIES_GET'],
    entities: ['leads', 'accounts', 'contacts', 'deals'],
    hasUniqueLabels: true,
    isOAuth: true,
    limits: [200_000, 4],
  },
  {
    name: 'ZOHO_DESK',
    displayName: 'Zoho Desk',
    calls: LOG,
    entities: ['contacts'],
    labels: WORK_MOBILE,
    hasUniqueLabels: true,
    isOAuth: true,
    limits: [100_000, 20],
  },
];

/** A monogram, so that the catalogue has pictures without a network. */
function monogram(displayName: string, color: string): string {
  // "fincrm" gives "F". The index takes a single UTF-16 unit, so a name that starts with an emoji
  // would leave half a character, on which encodeURIComponent throws; an empty name fails here
  // already.
  const letter = displayName[0]!.toUpperCase();
  // The letter goes into the markup unescaped, so a display name must not start with "<" or "&".
  // The same color fills the letter and, at 12 percent opacity, the square behind it.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><rect width="40" height="40" rx="10" fill="${color}" fill-opacity=".12"/><text x="20" y="27" font-family="sans-serif" font-size="20" font-weight="600" text-anchor="middle" fill="${color}">${letter}</text></svg>`;
  // The encoding is needed for the colors: a raw "#" would start the fragment of the URL and cut
  // the image off there. "#33333d" becomes "%2333333d".
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/**
 * Expands one row. name and displayName are taken out, and row keeps the optional fields. Lists
 * such as FULL_NAME are handed on without a copy and are thus shared between records, so treat the
 * catalogue as read-only; only features is a new array each time.
 */
function toSupportedIntegration({ name, displayName, ...row }: Row): SupportedIntegration {
  // Resolved first, because the default for the required attributes below depends on the final
  // list: CLOSE uses FULL_NAME and so requires FULL_NAME, while COPPER has no list and requires
  // LAST_NAME.
  const attributes = row.attributes ?? ['FIRST_NAME', 'LAST_NAME', 'EMAIL', 'ORGANIZATION'];
  // CENTRAL_STATION_CRM ends up as "central-station-crm"; replaceAll is needed because a name can
  // hold more than one underscore.
  const bridgeUrl = `https://bridges.parlona.example/${name.toLowerCase().replaceAll('_', '-')}`;
  // Without limits all three are undefined, and the record gets no limitations key. SALESFORCE,
  // with [50_000, 15, 3], fills all three; a pair such as [50_000, 30] leaves the last undefined,
  // and its key is then left out as well.
  const [supportedContacts, minutesToGetSupportedContacts, maxNumbersPerContact] = row.limits ?? [];
  // Contact features come before call features: HUBSPOT gets the four of ALL followed by the four
  // of LOG_AND_TASKS. The conditional spreads at the end add nothing when their condition is
  // falsy, so those keys are absent and not undefined: EMAIL has no bridgeUrl, bridgeUrls or
  // isPremium at all.
  return {
    id: name,
    name,
    displayName,
    configurationValues: row.config ?? ['key', 'url'],
    features: [...(row.contacts ?? ALL), ...(row.calls ?? [])],
    contactAttributes: attributes,
    requiredContactAttributes: row.required ?? [attributes.includes('FULL_NAME') ? 'FULL_NAME' : 'LAST_NAME'],
    phoneNumberLabels: row.labels ?? ['WORK', 'MOBILE', 'HOME'],
    hasUniquePhoneNumberLabels: row.hasUniqueLabels ?? false,
    isOAuth: row.isOAuth ?? false,
    isTestAccountOnly: row.isTestOnly ?? false,
    isEnabled: true,
    callLoggingEntityTypes: row.entities ?? [],
    logo: { light: monogram(displayName, '#f4f4f6'), dark: monogram(displayName, '#33333d') },
    showConfigurations: false,
    faqUrl: null,
    // Mail isn't reached through a bridge and belongs to no plan.
    ...(name !== 'EMAIL' && {
      bridgeUrl,
      bridgeUrls: { parlona: bridgeUrl, tavix: bridgeUrl },
      isPremium: row.isPremium ?? true,
    }),
    ...(row.limits && {
      limitations: {
        supportedContacts,
        minutesToGetSupportedContacts,
        ...(maxNumbersPerContact && { maxNumbersPerContact }),
      },
    }),
  };
}

/** The CRMs that the app knows before the live catalogue arrives, which replaces it whole. */
export const BUILTIN_INTEGRATION_CATALOGUE: SupportedIntegration[] = ROWS.map(toSupportedIntegration);
