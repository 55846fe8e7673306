/*
 * Turns a contact into a webuser id, and that id into the user or the presence status from the
 * store. For anyone but a colleague the id is undefined, and the hooks still run with it, because
 * React needs the same hooks at each render.
 */
import { type ContactRecord, removeIntegrationPrefix } from '@/renderer/core/crm/contactRecord';
import { getWebuserStatus, selectWebuser, useAppSelector, useWebuser } from '@/renderer/store';

type Contact = Pick<ContactRecord, 'id' | 'source' | 'isTeam'> | null | undefined;

/** Only contacts of the company's own address book are colleagues. */
const getTeamWebuserId = (contact: Contact): string | undefined =>
  contact?.isTeam && contact.source.toLowerCase() === 'parlona'
    ? removeIntegrationPrefix(contact.source, contact.id)
    : undefined;

/** The colleague behind a contact. */
export const useTeamWebuser = (contact: Contact) => useWebuser(getTeamWebuserId(contact));

export const useWebuserStatus = (webuserId: string | undefined) =>
  useAppSelector((state) =>
    getWebuserStatus(selectWebuser(state, webuserId), state.accountFeatureFlags.hasZelPbx),
  );

export const useTeamContactStatus = (contact: Contact) => useWebuserStatus(getTeamWebuserId(contact));
