/*
 * Connects the detail actions to the store and the router. Creating a contact and opening contact
 * details first dispatch what comes next and then close the dialog; the other callbacks don't call
 * closeDialog themselves.
 */
import { useToggleFavorite } from '@/renderer/contacts/favorites/useFavorite';
import { startContactCreation } from '@/renderer/contacts/startContactCreation';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { routePaths } from '@/renderer/core/paths';
import { setCurrentSlideover, showDialog, useAppDispatch, useGuardedNavigate } from '@/renderer/store';
import type { DetailCallbacks } from './buildOmnibarDetailActions';

/** What the detail pane does besides calling. */
export function useDetailCallbacks(closeDialog: () => void): Omit<DetailCallbacks, 'onDial'> {
  const toggleFavorite = useToggleFavorite('Omnibar Detail');
  const dispatch = useAppDispatch();
  const navigate = useGuardedNavigate();

  return {
    onCreateContact(phoneNumber) {
      dispatch(startContactCreation('Omnibar', phoneNumber));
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
      // With a contact the path leads to its thread and the focus target is set. Without one it
      // leads to the channel's inbox and no focus is requested.
      const path = contactId ? routePaths.contactThread(channelId, contactId) : routePaths.inbox(channelId);
      const focus = contactId ? 'inboxContactDialog' : undefined;
      navigate(path, true, { state: { from: 'contactDetail' }, focus });
    },
    onToggleFavorite: toggleFavorite,
  };
}
