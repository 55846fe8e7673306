import { type ContactRecord, removeIntegrationPrefix } from '@/renderer/core/crm/contactRecord';
import { useAppSelector, type Webuser } from '@/renderer/store';

/** The colleague behind a contact of the company's own address book. */
export function findTeamWebuserForContact(
  webusers: readonly Webuser[],
  contact: ContactRecord | null | undefined,
): Webuser | undefined {
  if (!contact?.isTeam || contact.source.toLowerCase() !== 'parlona') return undefined;
  const webuserId = removeIntegrationPrefix(contact.source, contact.id);
  return webusers.find(({ id }) => id === webuserId);
}

/** Each kind of PBX publishes the presence in a field of its own. */
export function useWebuserStatus(webusers: readonly Webuser[], webuserId: string | undefined) {
  const hasZelPbx = useAppSelector((state) => state.accountFeatureFlags.hasZelPbx);
  const webuser = webusers.find(({ id }) => id === webuserId);
  return (hasZelPbx ? webuser?.zelPbxStatus : webuser?.userStatus) ?? undefined;
}

export const useTeamContactStatus = (
  webusers: readonly Webuser[],
  contact: ContactRecord | null | undefined,
) => useWebuserStatus(webusers, findTeamWebuserForContact(webusers, contact)?.id);
