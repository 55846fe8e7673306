/*
 * Writes fields that a stored favourite lacks, taking them from its loaded contact. Names and team
 * flag have separate effects, so either can be filled in without the other.
 */
import { useEffect } from 'react';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { contactsLogger } from '@/renderer/core/logging';
import { type Favorite, updateFavorite, useCurrentUser } from '@/renderer/store';

/** Older favourites lack the name parts that they are sorted by and the team flag; both come from the contact. */
export function useFavoriteNameBackfill(favorite: Favorite | null, contact: ContactRecord | null): void {
  const uid = useCurrentUser().id;
  const id = favorite?.id;
  // Undefined means never stored, whereas null means that the contact has no such name. A nameless
  // contact is thus saved as null and null and not written again.
  const lacksNames = !!contact && favorite?.firstName === undefined && favorite?.lastName === undefined;
  const firstName = contact?.firstName || null;
  const lastName = contact?.lastName || null;
  // A flag of false is written too; only undefined, as when no contact is loaded, stops the
  // effect.
  const missingIsTeam = favorite?.isTeam === undefined ? contact?.isTeam : undefined;

  useEffect(() => {
    if (!id || !lacksNames) return;
    updateFavorite(uid, id, { firstName, lastName }).catch((error: unknown) =>
      contactsLogger.error('Could not migrate names for favorite', error),
    );
  }, [uid, id, lacksNames, firstName, lastName]);

  useEffect(() => {
    if (!id || missingIsTeam === undefined) return;
    updateFavorite(uid, id, { isTeam: missingIsTeam }).catch((error: unknown) =>
      contactsLogger.error('Could not add team flag to favorite', error),
    );
  }, [uid, id, missingIsTeam]);
}
