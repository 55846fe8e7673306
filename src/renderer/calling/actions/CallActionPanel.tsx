/*
 * Builds the controls shown during a call: a grid of buttons, the channel in use and a row that
 * opens the call log, with a keypad on request. The hooks turn the call into commands, keypad
 * state and recording state, from which describeCallActions makes one record of actions by id. The
 * grid and the keyboard shortcuts both read that record, so a button and its shortcut follow the
 * same rules. Which actions appear, and in what order, comes from the call's allowedActions.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import {
  channelSenderNumber,
  isPersonalChannel,
  setAutoSwitchedToPersonalChannel,
  showSlideover,
  useAccountFeatureFlags,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
  usePersonalChannelSwitch,
} from '@/renderer/store';
import { type CallView, showCallErrorSnackbar } from '@/renderer/telephony/react';
import { callLoggingRequest } from '@/renderer/telephony/react/callLoggingRequest';
import { CallError } from '@/renderer/telephony/vocabulary';
import { useSnackbar } from '@/renderer/ui';
import { CallChannelInfo } from '../overlay/CallChannelInfo';
import { getParticipantName } from '../participants/participantName';
import { arrangeCallActions, callActionGridPosition } from './arrangeCallActions';
import styles from './CallActionPanel.module.css';
import { CallPadButton } from './CallPadButton';
import { type CallAction, describeCallActions } from './callActions';
import { InCallDialpad } from './InCallDialpad';
import { PersonalChannelSwitchBanner } from './PersonalChannelSwitchBanner';
import { trackCallButton } from './trackCallButton';
import { useCallCommands } from './useCallCommands';
import { useCallRecordingToggle } from './useCallRecordingToggle';
import { useCallShortcuts } from './useCallShortcuts';
import { useDialpad } from './useDialpad';

/** The buttons of a running call, its channel and the way to its log. */
export function CallActionPanel({ call }: { call: CallView }) {
  const user = useCurrentUser();
  const snackbar = useSnackbar();
  const { hasZelPbx } = useAccountFeatureFlags();
  const commands = useCallCommands(call);
  const dialpad = useDialpad(call);
  // Whatever was thrown is wrapped as a CallError first, since the snackbar helper is given that
  // kind.
  const recordingControl = useCallRecordingToggle(call, !!hasZelPbx, user, (error) =>
    showCallErrorSnackbar(snackbar, CallError.wrapError(error)),
  );
  // The spread supplies the recording view, its hover setter and its toggle, which
  // CallActionContext requires and no other entry here provides.
  const actions = describeCallActions({
    call,
    commands,
    ...recordingControl,
    toggleDialpad: dialpad.toggle,
    region: user.getPhoneNumberRegion(),
  });
  // These actions are not yet wrapped for click reports; ActionGrid adds that to its own copies,
  // so a shortcut isn't counted as a click.
  useCallShortcuts(call, actions, dialpad.isOpen);

  // While the keypad is open the rest stays mounted but inert, out of reach of pointer and focus.
  // Unmounting it instead would run the cleanup in CallPlace and lose the notice about the
  // personal channel.
  return (
    <div className={styles.panel}>
      <div inert={dialpad.isOpen}>
        <ActionGrid call={call} actions={actions} />
        <CallPlace call={call} />
        <CallLogRow call={call} />
      </div>
      {dialpad.isOpen && (
        <InCallDialpad dialpadInput={dialpad.dtmf} setDialpad={dialpad.send} closeDialpad={dialpad.close} />
      )}
    </div>
  );
}

function ActionGrid({ call, actions }: { call: CallView; actions: Record<CallAction['id'], CallAction> }) {
  const arranged = arrangeCallActions(call.allowedActions);
  // Copies the action and replaces its callback. Menu entries pass through here as well, so each
  // is reported under its own id, besides the report for opening the menu.
  const withTracking = (id: CallAction['id']): CallAction => ({
    ...actions[id],
    action: trackCallButton(id, 'click', call.engine, actions[id].action),
  });
  return (
    <div className={styles.grid}>
      {arranged.map((entry, index) => {
        // A plain string is a button of its own; an object is the `more` entry, which brings the
        // ids for its menu.
        const id = typeof entry === 'string' ? entry : entry.id;
        const menuItems = typeof entry === 'string' ? undefined : entry.menuItems.map(withTracking);
        // The position is undefined for all but the last entry, and spreading undefined adds no
        // props, so the others flow through the grid by themselves.
        return (
          <CallPadButton
            key={id}
            {...withTracking(id)}
            {...callActionGridPosition(index, arranged.length)}
            menuItems={menuItems}
          />
        );
      })}
    </div>
  );
}

/** The call's channel, or a notice that the call was moved to the personal one. */
function CallPlace({ call }: { call: CallView }) {
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const { channels } = useAccountState();
  const { autoSwitchedToPersonalChannel } = usePersonalChannelSwitch();
  // Clears the mark on unmount, so that it doesn't carry over to the next call's panel. `void`
  // keeps the cleanup from returning the result of dispatch.
  useEffect(() => () => void dispatch(setAutoSwitchedToPersonalChannel(false)), [dispatch]);

  const personalChannel = channels.find(isPersonalChannel);
  const personalNumber = channelSenderNumber(personalChannel?.id, channels, user.webUserId);
  // A dial that failed leaves the mark behind, which says nothing about a call that comes in or from another channel.
  const wasMoved =
    autoSwitchedToPersonalChannel &&
    call.direction === 'OUTGOING' &&
    call.inboxEventIdentifier.channelId === personalChannel?.id;
  // The banner needs both the channel and a number to show; if either is missing, the plain
  // channel info stands in.
  if (!wasMoved || !personalChannel || !personalNumber) {
    return <CallChannelInfo callState={call} />;
  }
  return (
    <div className={styles.notice}>
      <PersonalChannelSwitchBanner
        personalChannel={personalChannel}
        personalPhoneNumber={personalNumber}
        currentUser={user}
      />
    </div>
  );
}

function CallLogRow({ call }: { call: CallView }) {
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  // Built on click, so the request describes the call as last rendered.
  const openCallLog = () => void dispatch(showSlideover(callLoggingRequest(call, user.webUserId)));
  return (
    <button
      type="button"
      className={styles.callLog}
      onClick={trackCallButton('callLog', 'click', call.engine, openCallLog)}
    >
      {t(k.callLogging_slideOver_headline)}
      {call.participants.length > 1 && (
        <span className={styles.from}>
          {t(
            k.call_button_callLog_from,
            getParticipantName(call.initialParticipant, user.getPhoneNumberRegion()),
          )}
        </span>
      )}
      <Icons.NavigateNext />
    </button>
  );
}
