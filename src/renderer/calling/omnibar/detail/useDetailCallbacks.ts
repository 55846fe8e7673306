import { amplitudeTrack } from '@/renderer/core/analytics';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { routePaths } from '@/renderer/core/paths';
import {
  findFavorite,
  setCurrentSlideover,
  showDialog,
  toggleFavorite,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  useGuardedNavigate,
} from '@/renderer/store';
import { setFocusRequest } from '@/renderer/ui';
import type { DetailCallbacks } from './buildOmnibarDetailActions';

/** What the detail pane does besides calling. */
export function useDetailCallbacks(closeDialog: () => void): Omit<DetailCallbacks, 'onDial'> {
  const user = useCurrentUser();
  const favorites = useAppSelector((state) => state.favorites.favorites);
  const dispatch = useAppDispatch();
  const navigate = useGuardedNavigate();

  return {
    onCreateContact(phoneNumber) {
      amplitudeTrack({
        name: 'Contact Creation Started',
        properties: { contact_creation_starting_point: 'Omnibar' },
      });
      dispatch(setCurrentSlideover({ type: 'contactCreate', params: { phoneNumber } }));
      closeDialog();
    },
    onAddToContact(phoneNumber) {
      dispatch(showDialog({ type: 'add-to-contact', params: { phoneNumber } }));
    },
    onOpenContactDetail(contact: ContactRecord) {
      dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }));
      closeDialog();
    },
    onNavigateToChannel(channelId, contactId) {
      if (contactId) setFocusRequest('inboxContactDialog');
      const path = contactId ? routePaths.contactThread(channelId, contactId) : routePaths.inbox(channelId);
      navigate(path, true, { state: { from: 'contactDetail' } });
    },
    onToggleFavorite(contact) {
      const favorite = findFavorite(favorites, contact.source, contact.id);
      toggleFavorite(user, favorite, contact, favorites.length);
      amplitudeTrack({
        name: 'Favorite Toggled',
        properties: { favorites_starting_point: 'Omnibar Detail', is_favorite: !favorite },
      });
    },
  };
}
