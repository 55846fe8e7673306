/*
 * Joins the present values of a call with functions that act on its model. The values are copied
 * once, so a change shows only after a new object is built, while the functions reach the model at
 * the moment they are called.
 */
import type { CallModel } from '../contracts';
import type { CallActionsInfo } from '../vocabulary';

/**
 * What remains after the value fields are taken out; a required operation added to CallActionsInfo
 * won't compile until it is forwarded below.
 */
type Operations = Omit<CallActionsInfo, 'isMuted' | 'recordingState' | 'dtmf' | 'getStats'>;

/** The buttons of a call as they stand now; each may be passed on by itself. */
export const createActionsInfo = (
  call: Pick<CallModel, keyof Operations>,
  current: Omit<CallActionsInfo, keyof Operations>,
): CallActionsInfo => ({
  ...current,
  hold: () => call.hold(),
  unhold: () => call.unhold(),
  toggleMute: () => call.toggleMute(),
  sendDTMF: (digits) => call.sendDTMF(digits),
  startRecording: (userId, hasZelPbx) => call.startRecording(userId, hasZelPbx),
  stopRecording: (hasZelPbx) => call.stopRecording(hasZelPbx),
  startConference: () => call.startConference(),
  switchParticipants: () => call.switchParticipants(),
  stopWarmTransfer: () => call.stopWarmTransfer(),
  startWarmTransfer: (number, note) => call.startWarmTransfer(number, note),
  toggleAiProcessing: () => call.toggleAiProcessing(),
});
