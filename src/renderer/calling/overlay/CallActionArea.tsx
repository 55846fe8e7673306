/*
 * Shows the controls or the closing text that fit the overlay state. The view comes from a table,
 * so a new state unmounts the old view together with its local state, whereas isActive only sets
 * the hidden attribute and keeps the view mounted.
 */
import type { CallView } from '@/renderer/telephony/react';
import { CallActionPanel } from '../actions/CallActionPanel';
import styles from './CallActionArea.module.css';
import { CallEndedView } from './CallEndedView';
import type { CallOverlayState } from './callOverlayState';
import { IncomingCallView } from './IncomingCallView';

type CallActionAreaProps = {
  call: CallView;
  overlayState: CallOverlayState;
  /** Keeps the area in the page, but out of sight. */
  isActive: boolean;
};

const views = {
  callIncoming: IncomingCallView,
  callActive: CallActionPanel,
  callEnded: CallEndedView,
};

export function CallActionArea({ call, overlayState, isActive }: CallActionAreaProps) {
  const View = views[overlayState];
  return (
    <div className={styles.area} hidden={!isActive}>
      <View call={call} />
    </div>
  );
}
