export { findAudioDevice, findDeviceByName } from '../audio/devices';
export type { CallParticipantView } from '../vocabulary';
export { MediaDevicesContext, type MicPermission, useMediaDevices } from './MediaDevicesContext';
export { MediaDevicesProvider } from './MediaDevicesProvider';
export { MultiCallContext, useMultiCall } from './MultiCallContext';
export {
  type CallView,
  defaultMultiCallSnapshot,
  type MultiCallEvents,
  type MultiCallSnapshot,
} from './MultiCallSnapshot';
export { MultiCallStateProvider } from './MultiCallStateProvider';
export { showCallErrorSnackbar } from './showCallErrorSnackbar';
export { toDeviceSelectOptions } from './toDeviceSelectOptions';
export { useAnswerCall } from './useAnswerCall';
export { useCallErrorSnackbar } from './useCallErrorSnackbar';
export { useCallLoggingOnCallEnd } from './useCallLoggingOnCallEnd';
export { useCallLoggingShortcut } from './useCallLoggingShortcut';
export { useCallWindowBehavior } from './useCallWindowBehavior';
export { type DialType, useDialOrTransfer } from './useDialOrTransfer';
export { useIncomingCallNotification } from './useIncomingCallNotification';
export { useOmnibarOpener } from './useOmnibarOpener';
export { useSelectedChannelPhone } from './useSelectedChannelPhone';
