/*
 * Forms the top bar of a thread: back button, partner, open badge, resolve toggle and call button.
 * The header itself holds no state; what is open and what a toggle does come from its caller,
 * while the call button works out the number and asks the telephony hook what can be offered.
 * Narrow and wide layouts are both rendered, and style classes tell them apart.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { pickContactPhoneNumber } from '@/renderer/core/crm/contactPhoneNumbers';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import { createPhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { useCurrentUser } from '@/renderer/store';
import { useDialOrTransfer } from '@/renderer/telephony/react';
import { Badge, Button, CallSplitButton, IconButton } from '@/renderer/ui';
import { ResolveIcon } from '../../outcome/ResolveIcon';
import pane from '../../pane.module.css';
import styles from './ThreadHeader.module.css';
import { ThreadPartnerButton } from './ThreadPartnerButton';

type ThreadHeaderProps = {
  channelId: string;
  contact?: ContactRecord;
  /** The thread's number; with a contact, that of the newest call. */
  phoneNumber?: string;
  isOpen: boolean;
  /** None without an ended call: whether the running one is open shows only at its end. */
  onToggleDone?: () => void;
  onBack: () => void;
};

/** The thread's name in analytics. */
export const THREAD_STARTING_POINT = 'Contact Dialog';

export function ThreadHeader({
  channelId,
  contact,
  phoneNumber,
  isOpen,
  onToggleDone,
  onBack,
}: ThreadHeaderProps) {
  return (
    <header className={clsx(pane.header, styles.header)}>
      <BackButton onClick={onBack} />
      <ThreadPartnerButton contact={contact} phoneNumber={phoneNumber ?? ''} />
      <div className={styles.actions}>
        {isOpen && <Badge type="error" label={t(k.global_inboxEvent_unresolved_label)} />}
        <ResolveToggle isOpen={isOpen} onToggle={onToggleDone} />
        <CallButton channelId={channelId} contact={contact} phoneNumber={phoneNumber} />
      </div>
    </header>
  );
}

/** Shows only where the thread covers the list. */
export const BackButton = ({
  onClick,
  standsAlone = false,
}: {
  onClick: () => void;
  /**
   * Picks another style for a back button that is used outside this header.
   */
  standsAlone?: boolean;
}) => (
  <span className={clsx(styles.narrowOnly, standsAlone ? styles.loneBack : styles.back)}>
    <IconButton
      icon={<Icons.NavigateBack size={16} />}
      ariaLabel={t(k.global_button_goBack_alt)}
      buttonType="quiet"
      buttonSize="small"
      onClick={onClick}
    />
  </span>
);

/**
 * The label names what a click will do, not the present state: an open thread offers to mark it as
 * resolved. Without a handler both variants are disabled.
 */
function ResolveToggle({ isOpen, onToggle }: { isOpen: boolean; onToggle?: () => void }) {
  const label = t(
    isOpen
      ? k.contactDialogHeader_markAsResolved_button_label
      : k.contactDialogHeader_markAsUnResolved_button_label,
  );
  const icon = <ResolveIcon isOpen={isOpen} />;
  // Shared by the icon and the text button so that they can't drift apart. The const assertion
  // keeps 'small' a literal type, which a plain object would widen to string.
  const toggle = { buttonSize: 'small', disabled: !onToggle, onClick: onToggle } as const;
  return (
    <>
      <span className={styles.narrowOnly}>
        <IconButton {...toggle} icon={icon} ariaLabel={label} />
      </span>
      <span className={styles.wideOnly}>
        <Button {...toggle}>
          {icon}
          {label}
        </Button>
      </span>
    </>
  );
}

function CallButton({
  channelId,
  contact,
  phoneNumber,
}: Pick<ThreadHeaderProps, 'channelId' | 'contact' | 'phoneNumber'>) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const { dial, dialType, offer } = useDialOrTransfer(channelId);
  // With a contact, the number is picked from the contact's own with the thread's number as a
  // hint. For a bare number an entry of type 'OTHER' is made, with an empty string if there is no
  // number.
  const threadNumber = contact
    ? pickContactPhoneNumber(contact, region, phoneNumber)
    : createPhoneNumberEntry(phoneNumber ?? '', region, 'OTHER');
  // Names the partner in the transfer tooltip. An empty title falls back to the localized number.
  const name = displayTitleFor(threadNumber.e164, contact, null, region).title || threadNumber.localized;
  // Without a contact, a minimal object with just the thread's number stands in for one in the
  // offer. The dial call still gets the real contact, which may be undefined, and the number that
  // the split button hands back.
  return (
    <CallSplitButton
      {...offer(contact ?? { phoneNumbers: [threadNumber] }, threadNumber)}
      buttonSize="small"
      tooltip={dialType === 'transfer' ? t(k.global_callButton_transfer_tooltip_label, name) : undefined}
      onClick={(number) => dial(dialType, number, contact, THREAD_STARTING_POINT)}
    />
  );
}
