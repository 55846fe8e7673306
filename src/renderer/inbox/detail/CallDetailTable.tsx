/*
 * Lists the facts of one call as rows of label and value, from its owner and date to the two phone
 * numbers. The user's locale and phone region decide how dates, durations and numbers are written.
 * Owner, forwarding, transfer and duration are optional, and their rows are left out instead of
 * being shown empty.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { formatDateTimeLabel, getInboxEventDuration } from '@/renderer/core/formats';
import { localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { InboxEvent } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { Avatar, SlideOverSection, useNow } from '@/renderer/ui';
import { CallStatusIcon } from '../outcome/CallStatusIcon';
import { isForwardedToTarget } from '../outcome/callOutcome';
import { ForwardingTargetInfo } from '../targets/ForwardingTargetInfo';
import { TransferTargetInfo } from '../targets/TransferTargetInfo';
import styles from './CallDetailTable.module.css';
import { useEventOwner } from './useEventOwner';

export function CallDetailTable({ event }: { event: InboxEvent }) {
  const user = useCurrentUser();
  const { call } = event;
  const locale = user.getLocale();
  const region = user.getPhoneNumberRegion();
  // Looked up from the event's owner id; an owner who is marked as hasLeft gets no row either.
  const owner = useEventOwner(event.owner);
  const duration = getInboxEventDuration(event, locale);
  const from = t(k.inboxEventDetail_table_remoteNumber_label);
  const on = t(k.inboxEventDetail_table_onNumber_label);
  // The remote number comes first in both directions and the labels swap: for an outgoing call it
  // gets the 'on' label and onPhoneNumber the 'from' label, otherwise the reverse.
  const isOutgoing = call.direction === 'OUTGOING';

  return (
    <SlideOverSection headline={t(k.global_text_details)}>
      <table className={styles.table}>
        <tbody>
          {owner && !owner.hasLeft && (
            <Row label={t(k.callDetail_text_owner)}>
              <Avatar type="contact" size="xxsmall" src={owner.avatarUrl} name={owner.name} tooltip={false} />
              {owner.name}
            </Row>
          )}
          <Row label={t(k.callDetail_text_date)}>
            <DateTimeLabel locale={locale} date={call.startedAt.toDate()} />
          </Row>
          <Row label={t(k.callDetail_text_state)}>
            <CallStatusIcon call={call} withText />
          </Row>
          {isForwardedToTarget(call.forwardingInfo) && (
            <Row label={t(k.threadView_event_forwarded_to)}>
              <ForwardingTargetInfo
                forwardingInfo={call.forwardingInfo}
                onPhoneNumber={call.onPhoneNumber}
                phoneNumberRegion={region}
              />
            </Row>
          )}
          {call.transferTarget && (
            <Row label={t(k.threadView_event_transferred_to)}>
              <TransferTargetInfo transferTarget={call.transferTarget} />
            </Row>
          )}
          {duration && <Row label={t(k.callDetail_text_duration)}>{duration}</Row>}
          <Row label={isOutgoing ? on : from}>{localizePhoneNumber(call.remotePhoneNumber, region)}</Row>
          <Row label={isOutgoing ? from : on}>{localizePhoneNumber(call.onPhoneNumber, region)}</Row>
        </tbody>
      </table>
    </SlideOverSection>
  );
}

/**
 * A component of its own, so that renders caused by useNow stay within this label and don't run
 * the whole table again.
 */
function DateTimeLabel({ locale, date }: { locale: string; date: Date }) {
  // At midnight "Today" becomes "Yesterday".
  useNow();
  return formatDateTimeLabel(locale, date, true);
}

/**
 * The scope lets screen readers announce the label together with its value. The children may be
 * several nodes, such as an avatar followed by a name, and the inner div holds them together.
 */
const Row = ({ label, children }: { label: string; children: ReactNode }) => (
  <tr>
    <th scope="row">{label}</th>
    <td>
      <div className={styles.value}>{children}</div>
    </td>
  </tr>
);
