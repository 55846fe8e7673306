import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import {
  type Favorite,
  MAX_FAVORITES,
  setCurrentSlideover,
  showDialog,
  useAppDispatch,
} from '@/renderer/store';
import { Button, ButtonSize, ButtonType, ScrollContainer } from '@/renderer/ui';
import { ContactCallButton } from '../rows/ContactCallButton';
import { ContactProfile } from '../rows/ContactProfile';
import rowStyles from '../rows/contactRow.module.css';
import { FavoriteContactRow } from './FavoriteContactRow';
import { FavoritesEmptyState } from './FavoritesEmptyState';
import styles from './FavoritesTab.module.css';
import { useSortedFavorites } from './useSortedFavorites';

/** The user's favourites inside a channel's view, each one click away from a call. */
export function FavoritesTab() {
  const dispatch = useAppDispatch();
  const favorites = useSortedFavorites();

  if (favorites.length === 0) return <FavoritesEmptyState />;
  // The button for adding more is there only below the limit: it still shows with one place left
  // and goes when the last is taken.
  return (
    <ScrollContainer gutter="only-when-needed" className={styles.scroller}>
      <ul aria-label={t(k.home_title_favorites)}>
        {favorites.map((favorite) => (
          <li key={favorite.id} className={styles.item}>
            <FavoriteContactRow favorite={favorite} avatarSize="small">
              {(contact) => <FavoriteListItem favorite={favorite} contact={contact} />}
            </FavoriteContactRow>
          </li>
        ))}
      </ul>
      {favorites.length < MAX_FAVORITES && (
        <Button
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.SMALL}
          className={styles.add}
          onClick={() => dispatch(showDialog({ type: 'favorites' }))}
        >
          <Icons.Add />
          {t(k.favorites_addMoreFavorites_button_label)}
        </Button>
      )}
    </ScrollContainer>
  );
}

/**
 * Rendered only with a loaded contact, so it needs no state for loading, missing or failed ones.
 */
function FavoriteListItem({ favorite, contact }: { favorite: Favorite; contact: ContactRecord }) {
  const dispatch = useAppDispatch();
  const showDetail = () => {
    amplitudeTrack({
      name: 'Inbox Tab Contact Clicked',
      properties: { tab: 'favorites', contact_id: favorite.contactId },
    });
    // The slide-over gets the loaded record itself, not just the id that is tracked above.
    dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
  };
  // The two controls are siblings because a button must not contain another button. The name
  // stored with the favourite serves as the fallback title.
  return (
    <>
      <button type="button" className={rowStyles.row} onClick={showDetail}>
        <ContactProfile contact={contact} avatarSize="small" fallbackTitle={favorite.displayName} />
      </button>
      <div className={styles.call}>
        <ContactCallButton contact={contact} startingPoint="Favorites" buttonSize="small" />
      </div>
    </>
  );
}
