import { k, t } from '@/i18n';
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
  return (
    <DialogShell type="favorites" animatingOut={isAnimatingOut === 'favorites'}>
      <ContactPicker
        name="favorites"
        title={t(k.favoritesDialog_header)}
        placeholder={t(k.favoritesDialog_input_placeholder)}
        enterHint={t(k.favoritesDialog_footer_shortcut_enter)}
        isDisabled={(contact) => !!findFavoriteObstacle(favorites, contact)}
        describeMark={({ source, id }) =>
          findFavorite(favorites, source, id) ? t(k.global_omnibar_divider_favorites) : undefined
        }
        renderMark={(contact) => <Star contact={contact} />}
        onChoose={toggleFavorite}
        onClose={closeDialog}
      />
    </DialogShell>
  );
}

function Star({ contact }: { contact: ContactRecord }) {
  const favorite = useAppSelector((state) =>
    findFavorite(state.favorites.favorites, contact.source, contact.id),
  );
  useFavoriteNameBackfill(favorite, contact);
  return <FavoriteStar isFilled={!!favorite} />;
}
