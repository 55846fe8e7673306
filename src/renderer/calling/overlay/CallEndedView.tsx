/*
 * Shows how a call has ended, as an icon beside a text. Both are derived from the call alone, so
 * nothing has to be remembered from the time it was running.
 */
import { t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import type { CallView } from '@/renderer/telephony/react';
import { isTransferConnectState } from '@/renderer/telephony/vocabulary';
import { ContinuedElsewhereIcon } from '../callIcons';
import styles from './CallEndedView.module.css';
import { getCallEndedText } from './callEndedText';

export function CallEndedView({ call }: { call: CallView }) {
  const Icon = getIcon(call);
  return (
    <p className={styles.ended}>
      <Icon />
      {t(getCallEndedText(call))}
    </p>
  );
}

function getIcon({ state, terminationReason }: CallView) {
  // An answer on another device can arrive as a state of its own or as the reason of a terminated
  // call, and both must lead to the same icon.
  const wasAcceptedElsewhere = state === 'Terminated' && terminationReason === 'ACCEPTED_ELSEWHERE';
  if (state === 'AcceptedElsewhere' || wasAcceptedElsewhere) return Icons.CallIncoming;
  if (state === 'ContinuedElsewhere') return ContinuedElsewhereIcon;
  return isTransferConnectState(state) ? Icons.DesktopTransferred : SolidIcons.EndCall;
}
