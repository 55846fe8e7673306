/*
 * Sends an unanswered caller to the voicemail and plays the message's progress into the callee's
 * inbox event. Everything hangs on the end of the callee's leg: a fitting cause marks the parts as
 * pending, and two delayed steps fill in the audio and then the text.
 */
import type { ServiceContext } from '../../backEnd';
import type { EndCause, Leg } from './Leg';
import { behaviourOf } from './numbers';

const MESSAGE = {
  seconds: 11,
  text: 'Hello, you called me a moment ago and I would like to talk to you. Please try again this afternoon.',
};
const AUDIO_READY_MS = 1000;
const TRANSCRIPT_READY_MS = 2500;

/** A caller who is neither answered nor turned away speaks to the voicemail, and so does a persistent one. */
export function offerVoicemail({ documents, later }: ServiceContext, caller: Leg, callee: Leg): void {
  const { leavesVoicemailAfterMs } = behaviourOf(caller.number);
  if (leavesVoicemailAfterMs) {
    // Ends the ringing early for such a caller, after 10 seconds for the trial number. A callee
    // who has answered is left alone.
    setTimeout(() => callee.isAnswered || callee.hangUp('noAnswer'), leavesVoicemailAfterMs).unref();
  }
  const causes: EndCause[] = leavesVoicemailAfterMs ? ['noAnswer', 'declined', 'busy'] : ['noAnswer'];

  // CallJournal.follow must have been called on the callee first. It sets eventPath, and handlers
  // of one promise run in the order they were added, so MISSED then replaces the REJECTED of a
  // declined or busy call.
  void callee.ended.then((cause) => {
    const { eventPath } = callee;
    if (!eventPath || callee.isAnswered || !causes.includes(cause)) return;
    // The user may delete the event at any step.
    const update = (fields: Record<string, unknown>) =>
      documents.get(eventPath) && documents.update(eventPath, fields);
    update({
      'call.state': 'MISSED',
      'call.forwardingInfo': { type: 'VOICEMAIL', target: 'voicemail' },
      'documentation.voicemail': { visual: { status: 'pending' }, transcription: { status: 'pending' } },
    });
    later(AUDIO_READY_MS, () =>
      update({
        'documentation.voicemail.visual': { status: 'processed', waveform: [], duration: MESSAGE.seconds },
      }),
    );
    later(TRANSCRIPT_READY_MS, () =>
      update({ 'documentation.voicemail.transcription': { status: 'processed', text: MESSAGE.text } }),
    );
  });
}
