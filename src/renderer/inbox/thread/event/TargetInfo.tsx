/*
 * Shows where a call went on to, as a labelled button for a forwarding or a transfer. A forwarding
 * leads to the same session in another of the account's channels, a transfer opens the omnibar
 * with the target's number filled in. Both share one button, which is disabled when it gets no
 * click handler.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import {
  localizePhoneNumber,
  normalizeStoredPhoneNumber,
  toE164,
} from '@/renderer/core/numbers/phoneNumbers';
import { inboxEventPath } from '@/renderer/core/paths';
import type { InboxEvent, TransferTarget } from '@/renderer/data';
import {
  showDialog,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  useGuardedNavigate,
} from '@/renderer/store';
import { ForwardingTargetInfo } from '../../targets/ForwardingTargetInfo';
import { TransferTargetInfo } from '../../targets/TransferTargetInfo';
import { useContactByNumber } from '../../targets/useContactByNumber';
import { THREAD_STARTING_POINT } from '../header/ThreadHeader';
import styles from './ThreadEvent.module.css';

/**
 * A forwarding of another type renders nothing.
 */
const NAMED_FORWARDINGS = ['CHANNEL', 'PHONENUMBER', 'AI_AGENT'];

/** Where the call was forwarded to. Into one of the user's channels it can be followed. */
export function ForwardedToInfo({ call }: { call: InboxEvent['call'] }) {
  const { sessionId, forwardingInfo, onPhoneNumber, remotePhoneNumber } = call;
  const region = useCurrentUser().getPhoneNumberRegion();
  const navigate = useGuardedNavigate();
  // Finds a channel only if the forwarding target is among the account's own channels. The id then
  // decides both whether a contact is looked up and whether the button can be clicked; a
  // forwarding to an outside phone number leaves it undefined and the button disabled.
  const channelId = useAppSelector(
    ({ account }) => account.channels.find(({ id }) => id === forwardingInfo?.target)?.id,
  );
  const { contact } = useContactByNumber(channelId && remotePhoneNumber, region);
  // This return must stay below the hooks, since React needs them to run in the same order on each
  // render.
  if (!forwardingInfo || !NAMED_FORWARDINGS.includes(forwardingInfo.type)) return null;

  // Replaces the current history entry, so going back doesn't return to the thread that was left.
  const follow = (id: string) =>
    navigate(inboxEventPath(id, sessionId, toE164(remotePhoneNumber, region), contact?.id), true, {
      replace: true,
    });
  return (
    <TargetInfoButton
      label={t(k.contactDialog_item_forwardedTo_label)}
      onClick={channelId ? () => follow(channelId) : undefined}
    >
      <ForwardingTargetInfo
        forwardingInfo={forwardingInfo}
        onPhoneNumber={onPhoneNumber}
        phoneNumberRegion={region}
      />
    </TargetInfoButton>
  );
}

/** Where the call was transferred to; a click offers to call there. */
export function TransferredToInfo({ transferTarget }: { transferTarget: TransferTarget }) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const dispatch = useAppDispatch();
  // The stored number is normalized first and then localized for the user's region, which is the
  // form the dialog receives. Nothing is dialled here.
  const offerCall = () => {
    const targetPhoneNumber = localizePhoneNumber(
      normalizeStoredPhoneNumber(transferTarget.remotePhoneNumber),
      region,
    );
    const params = { searchType: 'default', callStartingPoint: THREAD_STARTING_POINT, targetPhoneNumber };
    dispatch(showDialog({ type: 'omnibar', params }));
  };
  return (
    <TargetInfoButton label={t(k.contactDialog_item_transferredTo_label)} onClick={offerCall}>
      <TransferTargetInfo transferTarget={transferTarget} />
    </TargetInfoButton>
  );
}

type TargetInfoButtonProps = { label: string; onClick: (() => void) | undefined; children: ReactNode };

const TargetInfoButton = ({ label, onClick, children }: TargetInfoButtonProps) => (
  <button type="button" className={styles.target} disabled={!onClick} onClick={onClick}>
    <span className={styles.targetLabel}>{label}</span>
    {children}
  </button>
);
