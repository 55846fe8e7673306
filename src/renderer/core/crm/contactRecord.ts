import type { IntegrationContactScope, IntegrationEntityType } from '@/renderer/data';
import { appLogger } from '../logging/loggers';
import type { PhoneNumberType } from '../numbers/phoneNumbers';

export type ContactPhoneNumber = {
  id: string;
  label: string | null;
  type: PhoneNumberType;
  e164: string;
  localized: string;
};

/** A contact of a connected CRM. Its id is the integration name, "_" and the CRM's own id. */
export type ContactRecord = {
  id: string;
  source: string;
  name: string | null;
  firstName: string | null;
  lastName: string | null;
  organization: string | null;
  email: string | null;
  avatarUrl: string | null;
  contactUrl: string | null;
  phoneNumbers: ContactPhoneNumber[];
  readonly?: boolean;
  type?: IntegrationEntityType;
  relatesTo: { type: IntegrationEntityType; source: string; id: string }[];
  priority?: number;
  isTeam?: boolean;
  scope?: IntegrationContactScope;
};

/** The contact that stands for somebody of the user's own company. */
export const getColleagueId = (webUserId: string): string => `PARLONA_${webUserId}`;

/** Older records hold the CRM's id alone, so the prefix may be missing. */
export const removeIntegrationPrefix = (integrationName: string, contactId: string): string =>
  contactId.replace(`${integrationName}_`, () => '');

/** The integration's name and the CRM's own id. The longest name wins, because ZOHO_DESK begins like ZOHO. */
export function splitContactId(
  integrations: readonly { name: string }[],
  contactId: string,
): [integrationName: string, rawId: string] | [null, null] {
  const [name] = integrations
    .map((integration) => integration.name)
    .filter((each) => contactId.startsWith(`${each}_`))
    .sort((a, b) => b.length - a.length);
  if (name !== undefined) return [name, removeIntegrationPrefix(name, contactId)];
  appLogger.warn('No integration found for contact id', contactId);
  return [null, null];
}
