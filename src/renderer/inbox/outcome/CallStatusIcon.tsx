/*
 * Shows the direction and outcome of a call as an icon with text. The icon and its tone come from
 * pickIcon, the words from getCallStatusText, so a new outcome may need a change in both. The text
 * is rendered even without withText, hidden from the eye but left for screen readers.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { InboxEventDocument } from '@/renderer/data';
import styles from './CallStatusIcon.module.css';
import { getCallStatusText, isForwardedToTarget, isUnanswered, isVoicemailEvent } from './callOutcome';

type CallStatusIconProps = {
  call: InboxEventDocument['call'];
  /** Whether the outcome also stands there for the eye. */
  withText?: boolean;
  size?: 'regular' | 'large';
  className?: string;
};

export function CallStatusIcon({ call, withText = false, size = 'regular', className }: CallStatusIconProps) {
  const { Icon, tone } = pickIcon(call);
  const direction = t(call.direction === 'INCOMING' ? k.global_incomingIcon_alt : k.global_outgoingIcon_alt);
  return (
    <span className={clsx(styles.status, className)}>
      <Icon size={size === 'large' ? 20 : 16} className={styles[tone]} />
      <span className={withText ? undefined : 'sr-only'}>
        {direction},&nbsp;{getCallStatusText(call)}
      </span>
    </span>
  );
}

function pickIcon(call: CallStatusIconProps['call']) {
  const isIncoming = call.direction === 'INCOMING';
  // Has to come first: a call without terminatedAt never counts as unanswered, so a ringing one
  // would get the accepted icon below.
  if (call.state === 'RINGING')
    return { Icon: isIncoming ? Icons.CallIncoming : Icons.CallOutgoing, tone: 'neutral' };
  if (!isUnanswered(call)) {
    return {
      Icon: isIncoming ? Icons.DesktopIncomingAccepted : Icons.DesktopOutgoingAccepted,
      tone: 'success',
    };
  }
  // Unanswered here, yet somebody else got it, hence the success tone.
  if (isForwardedToTarget(call.forwardingInfo)) return { Icon: Icons.DesktopForwarded, tone: 'success' };
  if (isVoicemailEvent({ call })) return { Icon: Icons.DesktopVoicemail, tone: 'critical' };
  return {
    Icon: isIncoming ? Icons.DesktopIncomingDeclined : Icons.DesktopOutgoingDeclined,
    tone: 'critical',
  };
}
