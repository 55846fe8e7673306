/*
 * Puts the contact picker into a dialog where choosing a contact toggles it as a favourite. The
 * favourites in the store decide the stars, the disabled rows and the spoken text alike, so none
 * of them keeps a copy that could go stale.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { findFavorite, findFavoriteObstacle, useAppSelector, useDialogState } from '@/renderer/store';
import { DialogShell, type DialogViewProps } from '@/renderer/ui';
import { FavoriteStar } from '../favorites/FavoriteStar';
import { useToggleFavorite } from '../favorites/useFavorite';
import { useFavoriteNameBackfill } from '../favorites/useFavoriteNameBackfill';
import { ContactPicker } from './ContactPicker';

/** A search over all contacts with a star on each; it stays open while favourites are added and removed. */
export function FavoritesDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  const favorites = useAppSelector((state) => state.favorites.favorites);
  const toggleFavorite = useToggleFavorite('Favorites Dialog');
  // The contact toggled last, kept only for the status text, which stays empty until the first
  // choice.
  const [chosen, setChosen] = useState<ContactRecord>();
  // Looked up anew on each render: after adding, the status text is the name and the label, after
  // removing just the name.
  const describeMark = ({ source, id }: ContactRecord) =>
    findFavorite(favorites, source, id) ? t(k.global_omnibar_divider_favorites) : undefined;
  return (
    <DialogShell type="favorites" animatingOut={isAnimatingOut === 'favorites'}>
      {/* The focus stays in the text field, so a change of the selected row isn't read out. */}
      <p className="sr-only" role="status">
        {chosen && [getContactDisplayName(chosen).title, describeMark(chosen)].filter(Boolean).join(', ')}
      </p>
      <ContactPicker
        name="favorites"
        title={t(k.favoritesDialog_header)}
        placeholder={t(k.favoritesDialog_input_placeholder)}
        enterHint={t(k.favoritesDialog_footer_shortcut_enter)}
        isDisabled={(contact) => !!findFavoriteObstacle(favorites, contact)}
        describeMark={describeMark}
        renderMark={(contact) => <Star contact={contact} />}
        onChoose={(contact) => {
          // Not awaited, since the hook reports a failed save with its own snackbar.
          toggleFavorite(contact);
          setChosen(contact);
        }}
        onClose={closeDialog}
      />
    </DialogShell>
  );
}

/**
 * A component of its own, because the hooks below must run once per row and can't be called inside
 * the `renderMark` callback. Showing a favourite among the hits also fills in fields that it
 * lacks.
 */
function Star({ contact }: { contact: ContactRecord }) {
  const favorite = useAppSelector((state) =>
    findFavorite(state.favorites.favorites, contact.source, contact.id),
  );
  useFavoriteNameBackfill(favorite, contact);
  return <FavoriteStar isFilled={!!favorite} />;
}
