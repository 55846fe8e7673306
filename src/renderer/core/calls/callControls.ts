/**
 * Names the actions that a call can offer and groups them into one list per situation, each built
 * on mute, dialpad and recording.
 */
export type CallActionId =
  | 'hold'
  | 'mute'
  | 'dialpad'
  | 'recording'
  | 'addParticipant'
  | 'switchParticipant'
  | 'startConference'
  | 'hangup'
  | 'abortTransfer'
  | 'connectTransfer';

type ControlSet = readonly CallActionId[];

const baseCallControls: ControlSet = ['mute', 'dialpad', 'recording'];
export const defaultCallControls: ControlSet = [...baseCallControls, 'addParticipant', 'hold', 'hangup'];
export const conferenceCallControls: ControlSet = [...baseCallControls, 'hangup'];
/**
 * Has no plain hangup: the user aborts or connects the transfer.
 */
export const transferCallControls: ControlSet = [
  ...baseCallControls,
  'startConference',
  'switchParticipant',
  'addParticipant',
  'abortTransfer',
  'connectTransfer',
];
/**
 * The transfer's actions without `addParticipant`, and with connecting before aborting.
 */
export const conciergeCallControls: ControlSet = [
  ...baseCallControls,
  'startConference',
  'switchParticipant',
  'connectTransfer',
  'abortTransfer',
];
export const transferTargetCallControls: ControlSet = [...baseCallControls, 'hangup'];
