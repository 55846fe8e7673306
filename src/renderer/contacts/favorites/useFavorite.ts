import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import {
  findFavoriteObstacle,
  isFavorite,
  toggleFavorite,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { NotificationTone, useSnackbar } from '@/renderer/ui';

/** Adds a contact to the favourites or removes it. `startingPoint` names the control's place for analytics. */
export function useToggleFavorite(startingPoint: string): (contact: ContactRecord) => void {
  const dispatch = useAppDispatch();
  const user = useCurrentUser();
  const { showSnackbar } = useSnackbar();
  return async (contact) => {
    const toggled = dispatch(toggleFavorite(user.id, contact));
    if (!toggled) return;
    amplitudeTrack({
      name: 'Favorite Toggled',
      properties: { favorites_starting_point: startingPoint, is_favorite: toggled.isNowFavorite },
    });
    // A menu has closed by then, and shows no star that goes back.
    if (!(await toggled.isSaved))
      showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
  };
}

/** The star of one contact. There is no `toggle` while an `obstacle` keeps it from becoming a favourite. */
export function useFavorite(contact: ContactRecord, startingPoint: string) {
  const favorites = useAppSelector((state) => state.favorites.favorites);
  const toggle = useToggleFavorite(startingPoint);
  const obstacle = findFavoriteObstacle(favorites, contact);
  return {
    isFavorite: isFavorite(favorites, contact.source, contact.id),
    obstacle,
    toggle: obstacle ? undefined : () => toggle(contact),
  };
}
