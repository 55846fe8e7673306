/*
 * Lets the user pick an existing contact for a phone number, then closes itself and opens that
 * contact's edit form. The number is only handed over as `newPhoneNumber`; nothing is saved here.
 * One rule, `takesNumber`, decides both which contacts can be selected and which are shown as
 * disabled, so the two cannot drift apart.
 */
import { useCallback } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { setCurrentSlideover, useAppDispatch, useDialogState } from '@/renderer/store';
import { DialogShell, type DialogViewProps } from '@/renderer/ui';
import { useCanChangeContact } from '../useCanChangeContact';
import { ContactPicker } from './ContactPicker';

type AddToContactDialogProps = DialogViewProps & { phoneNumber: string };

/** Finds the contact that a number belongs to, and opens it with the number added. */
export function AddToContactDialog({ phoneNumber, closeDialog }: AddToContactDialogProps) {
  const dispatch = useAppDispatch();
  // Holds the type of the dialog that is on its way out, hence the comparison with this dialog's
  // own type below.
  const { isAnimatingOut } = useDialogState();
  const canChange = useCanChangeContact();
  // Colleagues are kept by the company, not by the CRM.
  const takesNumber = useCallback(
    (contact: ContactRecord) => contact.type !== 'users' && canChange(contact),
    [canChange],
  );
  // The dialog is closed before the form opens in the slide-over, so it does not stay above it.
  const edit = ({ id }: ContactRecord) => {
    closeDialog();
    dispatch(setCurrentSlideover({ type: 'contactEdit', params: { id, newPhoneNumber: phoneNumber } }));
  };
  return (
    <DialogShell type="add-to-contact" animatingOut={isAnimatingOut === 'add-to-contact'}>
      <ContactPicker
        name="add-to-contact"
        title={t(k.addToContactDialog_header)}
        subTitle={phoneNumber}
        placeholder={t(k.addToContactDialog_input_placeholder)}
        enterHint={t(k.addToContactDialog_footer_shortcut_enter)}
        isSelectable={takesNumber}
        isDisabled={(contact) => !takesNumber(contact)}
        renderMark={() => <Icons.ArrowRight size={16} />}
        onChoose={edit}
        onClose={closeDialog}
      />
    </DialogShell>
  );
}
