import { k, t } from '@/i18n';
import type { CallView } from '@/renderer/telephony/react';
import { isConferenceState } from '@/renderer/telephony/vocabulary';
import { getParticipantName } from '../participants/participantName';
import { getCallEndedText } from './callEndedText';
import type { CallOverlayState } from './callOverlayState';

/** The call in one line, which screen readers say whenever it changes. */
export function describeCall(call: CallView, overlayState: CallOverlayState, region: string): string {
  if (overlayState === 'callEnded') return t(getCallEndedText(call));
  const nameAll = (parties: CallView['participants']) =>
    parties.map((party) => getParticipantName(party, region)).join(', ');
  const heard = call.participants.filter(({ isActiveLine }) => isActiveLine);
  if (heard.length === 0) return `${nameAll(call.participants)}, ${t(k.global_button_holdCall_label)}`;
  const names = nameAll(heard);
  if (overlayState === 'callIncoming') {
    const waiting = call.participants.filter(({ isActiveLine }) => !isActiveLine);
    return waiting.length > 0 ? `${names}; ${nameAll(waiting)}, ${t(k.global_button_waitCall_label)}` : names;
  }
  if (isConferenceState(call.state)) return `${t(k.call_button_3WayConference_label)}: ${names}`;
  // The classic PBX doesn't tell whom the user hears meanwhile.
  if (call.transfer?.type === 'classic') return `${t(k.call_button_addParticipant_label)}: ${names}`;
  const isDialling = heard.some(({ establishedAt }) => establishedAt === null);
  return isDialling ? `${names}, ${t(k.call_description_dialing)}` : names;
}
