/*
 * Draws the buttons that a visited row offers: dial or transfer, mark as done or open again, and
 * copy the number. The number comes from the row's call, and the contact goes along with it into
 * the validity check and the dialing. Marking acts on the whole group of calls behind the row, not
 * just on the one whose number is shown.
 */
import { k, t } from '@/i18n';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import { useDialOrTransfer } from '@/renderer/telephony/react';
import { CopyButton, copyToClipboard, DialButton, IconButton, ignoreRepeatClick } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { ResolveIcon } from '../outcome/ResolveIcon';
import { useToggleDone } from '../useToggleDone';

type InboxEventHoverMenuProps = {
  row: GroupedInboxEvent;
  channelId: string;
  contact: ContactRecord | null;
  title: string;
  className?: string;
};

/** A row's quick actions. The second click of a double click would dial again. */
export function InboxEventHoverMenu({ row, channelId, contact, title, className }: InboxEventHoverMenuProps) {
  const toggleDone = useToggleDone(channelId);
  const { dial, dialType, isValid } = useDialOrTransfer(channelId);
  // May be missing: the dial button is then disabled and the copy button left out. An anonymous
  // number has no copy button either, but whether it can be dialed is up to `isValid`.
  const number = row.call.remotePhoneNumber;
  // One unresolved call is enough. With `unresolvedCalls` at 1 in a group of three, the button
  // offers to mark as resolved and passes `groupedCalls` whole; at 0 it offers the way back.
  const isOpen = row.unresolvedCalls > 0;
  return (
    <div className={className} data-menu="inbox-event-hover-menu">
      <DialButton
        buttonSize="micro"
        dialType={dialType}
        disabled={!number || !isValid(number, contact)}
        tooltip={dialType === 'transfer' ? t(k.global_callButton_transfer_tooltip_label, title) : undefined}
        onClick={ignoreRepeatClick(() => void dial(dialType, number, contact, 'Inbox'))}
      />
      <IconButton
        icon={<ResolveIcon isOpen={isOpen} />}
        ariaLabel={t(isOpen ? k.global_inboxEvent_markAsResolved : k.global_inboxEvent_markAsUnresolved)}
        buttonType="quiet"
        buttonSize="micro"
        // After it, `useMovedRowGuard` takes a click for the next row.
        data-marks-done={isOpen || undefined}
        onClick={() => toggleDone(row.groupedCalls)}
      />
      {number && !isAnonymousNumber(number) && (
        <CopyButton
          ariaLabel={t(k.callList_contextButton_copyNumber_label)}
          onCopy={() => copyToClipboard(number)}
        />
      )}
    </div>
  );
}
