import { k, t } from '@/i18n';
import type { CallView } from '@/renderer/telephony/react';
import { isConferenceState, RecordingState } from '@/renderer/telephony/vocabulary';
import { getParticipantName } from '../participants/participantName';
import { getCallEndedText } from './callEndedText';
import type { CallOverlayState } from './callOverlayState';

/**
 * The call in one line, which screen readers say whenever it changes. Keys and headsets mute and record while the buttons that
 * show it don't have the focus.
 */
export function describeCall(call: CallView, overlayState: CallOverlayState, region: string): string {
  if (overlayState === 'callEnded') return t(getCallEndedText(call));
  const { isMuted, recordingState } = call.actions;
  const states = [
    isMuted && t(k.call_button_muteCall_label),
    recordingState === RecordingState.Recording && t(k.callDetail_headline_manual_recording),
  ];
  return [...states, describeParties(call, overlayState, region)].filter(Boolean).join('; ');
}

function describeParties(call: CallView, overlayState: CallOverlayState, region: string): string {
  const nameAll = (parties: CallView['participants']) =>
    parties.map((party) => getParticipantName(party, region)).join(', ');
  const heard = call.participants.filter(({ isActiveLine }) => isActiveLine);
  const others = call.participants.filter(({ isActiveLine }) => !isActiveLine);
  if (heard.length === 0) return `${nameAll(others)}, ${t(k.global_button_holdCall_label)}`;
  const names = nameAll(heard);
  if (isConferenceState(call.state)) return `${t(k.call_button_3WayConference_label)}: ${names}`;
  // The classic PBX doesn't tell whom the user hears meanwhile.
  if (call.transfer?.type === 'classic') return `${t(k.call_button_addParticipant_label)}: ${names}`;
  const isDialling =
    overlayState !== 'callIncoming' && heard.some(({ establishedAt }) => establishedAt === null);
  const line = isDialling ? `${names}, ${t(k.call_description_dialing)}` : names;
  if (others.length === 0) return line;
  // Nothing else tells that a held caller has given up.
  const canSwap = call.allowedActions.includes('switchParticipant');
  return `${line}; ${nameAll(others)}, ${t(canSwap ? k.global_button_holdCall_label : k.global_button_waitCall_label)}`;
}
