/*
 * Turns the state of a call into a description of each button: label, icon, look, whether it is
 * enabled and what it runs. The commands come from useCallCommands and the recording parts from
 * the recording hook; this code ties them to the call's state and does no work itself. The result
 * has an entry for each id, and the panel picks those that the call allows. Since it is built from
 * the call passed in, it has to be made anew when the call changes.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import type { CallView } from '@/renderer/telephony/react';
import { type CallActionId, isCallEndedState, isTransferConnectState } from '@/renderer/telephony/vocabulary';
import { AbortTransferIcon } from '../callIcons';
import { getParticipantName } from '../participants/participantName';
import { RecordingButtonIcon, RecordingButtonLabel } from './RecordingButton';
import { type CallCommands, getPartiesOfAbort, isConciergeTransfer } from './useCallCommands';
import type { RecordingView } from './useCallRecordingToggle';

/** One button of the grid, or one entry of its menu. */
export interface CallAction {
  /**
   * Serves as the key for lookup, for reports and for the button's element id.
   */
  id: CallActionId | 'more';
  description?: ReactNode;
  ariaLabel?: string;
  tooltip?: string;
  /**
   * The caller chooses the size: 20 on a button, 16 in the menu.
   */
  renderIcon: (size: number) => ReactNode;
  look?: 'hangup' | 'primary' | 'recording';
  enabled?: boolean;
  /**
   * Gives the button its switched-on style; for mute it is also announced as pressed.
   */
  isActiveWhen?: boolean;
  action: () => void;
  /** Told when pointer or focus come and go. */
  hoverAction?: (isHovered: boolean) => void;
  /**
   * Left out by describeCallActions and filled in by the grid for `more`. A list with entries
   * turns the button into a menu.
   */
  menuItems?: CallAction[];
}

export interface CallActionContext {
  call: CallView;
  commands: CallCommands;
  recording: RecordingView;
  setRecordingHover: (isHovered: boolean) => void;
  toggleRecording: () => void;
  toggleDialpad: () => void;
  region: string;
}

/**
 * Names the two states before the start, so every other state counts as started, those of an ended
 * call included.
 */
export const hasCallStarted = ({ state }: Pick<CallView, 'state'>): boolean =>
  state !== 'Initial' && state !== 'Ringing';

/** Every action with its label, icon and rules. The engine says which of them the call allows. */
export function describeCallActions(context: CallActionContext): Record<CallActionId | 'more', CallAction> {
  const { call, commands, recording, region } = context;
  const { state, transfer, actions } = call;
  const isStarted = hasCallStarted(call);
  // toggleHold reads the same flag to choose between hold and unhold, so the label matches what
  // the click does.
  const isOnHold = !call.initialParticipant.isActiveLine;
  const hasTransfer = transfer !== undefined;
  const isConcierge = isConciergeTransfer(call);
  const leave = t(k.call_button_transferCall_label);
  const hangup = t(k.global_button_hangupCall_alt);

  return {
    hold: {
      id: 'hold',
      description: t(isOnHold ? k.call_button_unholdCall_label : k.global_button_holdCall_label),
      // Ignores the requested size and draws at 16, also on the button, where 20 is asked for.
      renderIcon: () => <SolidIcons.Pause size={16} />,
      enabled: isStarted,
      isActiveWhen: isOnHold,
      action: commands.toggleHold,
    },
    mute: {
      id: 'mute',
      description: t(k.call_button_muteCall_label),
      renderIcon: (size) =>
        actions.isMuted ? <SolidIcons.Mute size={size} /> : <SolidIcons.InputDevice size={size} />,
      enabled: isStarted,
      isActiveWhen: actions.isMuted,
      action: commands.toggleMute,
    },
    dialpad: {
      id: 'dialpad',
      description: t(k.call_button_dialpad_label),
      renderIcon: (size) => <Icons.Keypad size={size} />,
      enabled: isStarted,
      action: context.toggleDialpad,
    },
    recording: {
      id: 'recording',
      description: <RecordingButtonLabel {...recording} />,
      // The label and this icon get the same view and change together. While a recording is being
      // saved the button is disabled, so a click can't toggle it in between.
      renderIcon: (size) => <RecordingButtonIcon {...recording} size={size} />,
      look: recording.startedAt === null ? undefined : 'recording',
      enabled: isStarted && !recording.isSaving,
      action: context.toggleRecording,
      hoverAction: context.setRecordingHover,
    },
    addParticipant: {
      id: 'addParticipant',
      description: t(k.call_button_addParticipant_label),
      renderIcon: (size) => <Icons.DesktopForwarded size={size} />,
      enabled: isStarted,
      action: commands.chooseTransferTarget,
    },
    switchParticipant: {
      id: 'switchParticipant',
      description: t(k.call_button_switchCall_label),
      // Needs a transfer rather than just a started call, because without one there is no second
      // party to switch to.
      renderIcon: (size) => <Icons.DesktopMakelnLine size={size} />,
      enabled: hasTransfer,
      action: commands.swap,
    },
    startConference: {
      id: 'startConference',
      description: t(k.call_button_3WayConference_label),
      renderIcon: (size) => <SolidIcons.ConferenceCall size={size} />,
      enabled: hasTransfer,
      action: commands.startConference,
    },
    hangup: {
      id: 'hangup',
      ariaLabel: hangup,
      tooltip: hangup,
      // There is no visible text, so ariaLabel gives the button its name and the tooltip shows it.
      // Unlike most of the others it doesn't wait for the call to start: a ringing call can be
      // hung up too.
      renderIcon: (size) => <SolidIcons.EndCall size={size} />,
      look: 'hangup',
      enabled: !isCallEndedState(state) && !isTransferConnectState(state),
      action: commands.terminate,
    },
    abortTransfer: {
      id: 'abortTransfer',
      description: t(k.call_button_abortTransfer2_label),
      // The classic PBX doesn't tell whom the user hears during a transfer, so there the call has one party only.
      tooltip:
        call.participants.length > 1
          ? t(
              k.call_button_abortTransfer_activeParticipant_tooltip,
              getParticipantName(getPartiesOfAbort(call).dropped, region),
            )
          : undefined,
      // The tooltip takes the party from getPartiesOfAbort, as the abort command does for its
      // question. A target that hasn't been established is named ahead of the party on the active
      // line.
      renderIcon: (size) => <AbortTransferIcon size={size} />,
      enabled: hasTransfer,
      action: commands.abortTransfer,
    },
    connectTransfer: {
      id: 'connectTransfer',
      description: isConcierge ? t(k.call_button_connectTransfer_label) : leave,
      tooltip: isConcierge ? leave : undefined,
      // Runs the same terminate command as hangup, but is enabled by the transfer. For a concierge
      // transfer the label speaks of connecting, and the usual label moves to the tooltip.
      renderIcon: (size) =>
        isConcierge ? <Icons.DesktopForwarded size={size} /> : <Icons.DesktopTransferred size={size} />,
      look: 'primary',
      enabled: hasTransfer,
      action: commands.terminate,
    },
    more: {
      id: 'more',
      description: t(k.call_button_moreMenu_label),
      renderIcon: (size) => <Icons.ContextMenu size={size} />,
      enabled: isStarted,
      // Opening the menu needs no command, but the panel wraps this callback to report the
      // opening, so it has to exist.
      action: () => {},
    },
  };
}
