import { amplitudeTrack } from '@/renderer/core/analytics';
import type { CallActionId, CallEngineKind } from '@/renderer/telephony/vocabulary';

export type CallButtonId = CallActionId | 'more' | 'callLog';
export type CallButtonTrigger = 'click' | 'keyboard_shortcut';

/** The names in product analytics. What has none isn't reported. */
const callButtonAnalyticsIds: Record<Exclude<CallButtonId, 'addParticipant'>, string> = {
  more: 'more',
  mute: 'mute',
  hold: 'hold_toggle',
  dialpad: 'dialpad',
  recording: 'recording_toggle',
  switchParticipant: 'switch_participant',
  startConference: 'conference',
  hangup: 'hangup',
  connectTransfer: 'transfer',
  abortTransfer: 'abort_transfer',
  callLog: 'call_log',
};

/** Wraps what a button does, so that its use is reported first. */
export function trackCallButton(
  id: CallButtonId,
  trigger: CallButtonTrigger,
  engine: CallEngineKind,
  run: () => void,
): () => void {
  // Who opens the search for a target may still change their mind; the transfer itself is reported.
  if (id === 'addParticipant') return run;
  const properties = { call_engine: engine, button: callButtonAnalyticsIds[id], trigger };
  return () => {
    amplitudeTrack({ name: 'Call Button Clicked', properties });
    run();
  };
}
