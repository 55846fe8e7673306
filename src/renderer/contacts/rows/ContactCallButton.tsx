/*
 * Connects a contact's numbers to the split button that dials or transfers. One hook supplies the
 * mode, the action and the button's offer for the contact, so the three fit together.
 */
import { k, t } from '@/i18n';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { useDialOrTransfer } from '@/renderer/telephony/react';
import { CallSplitButton } from '@/renderer/ui';

type ContactCallButtonProps = {
  contact: ContactRecord;
  /** The button's place, for analytics. */
  startingPoint: string;
  buttonSize?: 'small' | 'medium';
};

/** Calls one of a contact's numbers, or brings it into the running call. */
export function ContactCallButton({ contact, startingPoint, buttonSize }: ContactCallButtonProps) {
  const { dialType, dial, offer } = useDialOrTransfer('');
  const { title } = getContactDisplayName(contact);
  // The same `dialType` picks the tooltip and is passed to `dial`, so the button does what it
  // announces. Props written after the spread win over equal names in the offer.
  return (
    <CallSplitButton
      {...offer(contact)}
      buttonSize={buttonSize}
      tooltip={dialType === 'transfer' ? t(k.global_callButton_transfer_tooltip_label, title) : undefined}
      onClick={(number) => void dial(dialType, number, contact, startingPoint)}
    />
  );
}
