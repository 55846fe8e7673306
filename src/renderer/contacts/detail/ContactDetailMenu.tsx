/*
 * Offers to edit or delete a contact. Deletion runs in a fixed order: the user confirms, the CRM
 * deletes, and only then are the cached contact pages, the favorites and the slide-over brought
 * into line. A failure at the CRM stops the chain before anything local has changed, except when
 * the contact was already gone.
 */
import { useQueryClient } from '@tanstack/react-query';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { isNotFoundError } from '@/renderer/core/crm/platformErrors';
import { PlatformBridge } from '@/renderer/core/platform';
import type { SupportedIntegration } from '@/renderer/data';
import {
  type AppDispatch,
  deleteFavorites,
  favoritesForContact,
  hideSlideover,
  type RootState,
  useAccountFeatureFlags,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { Menu, MenuItem, NotificationTone, Tooltip, useConfirmDialog, useSnackbar } from '@/renderer/ui';
import { replaceInContactPages } from '../useContactPages';

type ContactDetailMenuProps = {
  contact: ContactRecord;
  /**
   * Its display name is also shown in the confirmation, so the user sees where the contact will
   * vanish.
   */
  integration: SupportedIntegration;
  /** Without it the contact can be neither changed nor deleted. */
  onEdit?: () => void;
};

export function ContactDetailMenu({ contact, integration, onEdit }: ContactDetailMenuProps) {
  const dispatch = useAppDispatch();
  const askToConfirm = useConfirmDialog();
  const client = useQueryClient();
  const user = useCurrentUser();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { showSnackbar } = useSnackbar();

  const deleteContact = async () => {
    try {
      await integrationPlatformService.deleteContact(contact.id, integration, integration);
    } catch (error) {
      // A colleague may have been quicker.
      if (!isNotFoundError(error)) {
        // The contact still exists, so the return keeps it in the lists and the favorites, and the
        // slide-over stays open for another try.
        showSnackbar(t(k.global_notification_errorDeletingContact_2), NotificationTone.CRITICAL);
        return;
      }
    }
    // Reached after a deletion and also after a "not found" error: in both cases the CRM no longer
    // has the contact, and the user is told of success.
    replaceInContactPages(client, contact.id, null);
    dispatch(forgetContact(user.id, contact));
    showSnackbar(t(k.global_notification_successDeletingContact), NotificationTone.SUCCESS);
  };
  // Only asks. The deletion hangs on `onAction`, so closing the dialog in another way leaves the
  // contact alone.
  const confirmDeletion = () => {
    askToConfirm({
      title: t(k.confirm_dialog_deleteContact_headline),
      text: t(k.contactDetail_text_deleteIrrevocably, PlatformBridge.productName(), integration.displayName),
      critical: true,
      onAction: deleteContact,
    });
  };

  const isColleague = contact.isTeam && hasZelPbx;
  // One text serves as the tooltip and as the name for screen readers. The tooltip is switched on
  // for colleagues only, to say why the menu is read-only.
  const label = t(
    isColleague ? k.contactDetail_tooltip_ContactReadOnly : k.global_button_openContextMenu_alt,
  );
  // The disabled trigger is what keeps both entries out of reach; the delete entry has no check of
  // its own.
  return (
    <Menu>
      <Tooltip content={label} disabled={!isColleague} placement="bottom" usePortal>
        <Menu.Trigger ariaLabel={label} disabled={!onEdit}>
          <Icons.ContextMenu />
        </Menu.Trigger>
      </Tooltip>
      <Menu.List>
        <MenuItem onClick={onEdit}>
          <Icons.Rename />
          {t(k.contactDetail_contextButton_editContact_label)}
        </MenuItem>
        <MenuItem critical onClick={confirmDeletion}>
          <Icons.Delete />
          {t(k.contactDetail_button_deleteContact_label)}
        </MenuItem>
      </Menu.List>
    </Menu>
  );
}

/** Only once the CRM has deleted the contact. */
const forgetContact =
  (uid: string, contact: ContactRecord) => (dispatch: AppDispatch, getState: () => RootState) => {
    // The favorites are read through `getState` when the thunk runs, after the wait for the CRM,
    // so changes made during that wait are taken into account.
    dispatch(deleteFavorites(uid, favoritesForContact(getState().favorites.favorites, contact)));
    // The id names the contact that is meant, as the user may have opened something else while the
    // CRM was working.
    dispatch(hideSlideover(contact.id));
  };
