/*
 * Turns a managed call into the plain view that React code works with: the call's info, its
 * participants joined with their contacts, and three functions bound to the call model. The info
 * is read once before the contact lookups are awaited, so it shows the call as it was then.
 */
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { CallModel } from '../contracts';
import type { ManagedCall } from '../manager/ManagedCalls';
import type { CallParticipant } from '../vocabulary';
import type { CallView } from './MultiCallSnapshot';

export async function createCallView({ callModel, participantContactModel }: ManagedCall): Promise<CallView> {
  const { initialParticipant, participants, ...info } = callModel.getCallInfo();
  const withContact = async (participant: CallParticipant) => ({
    ...participant,
    contact: await participantContactModel.getContactForParticipant(participant),
  });
  // The lookups run side by side, so the wait is as long as the slowest one. One failed lookup
  // rejects the whole view.
  const [initialParticipantView, participantViews] = await Promise.all([
    withContact(initialParticipant),
    Promise.all(participants.map(withContact)),
  ]);
  return {
    ...info,
    id: callModel.id,
    inboxEventIdentifier: callModel.inboxEventIdentifier,
    initialParticipant: initialParticipantView,
    participants: participantViews,
    actions: callModel.getActionsInfo(),
    ...createCallActions(callModel),
  };
}

/**
 * Accepting and rejecting are tracked before the engine is asked, so the events count attempts,
 * including those that then fail.
 */
function createCallActions(callModel: CallModel): Pick<CallView, 'accept' | 'terminate' | 'reject'> {
  const track = (name: 'Incoming Call Accepted' | 'Incoming Call Rejected') =>
    amplitudeTrack({ name, properties: { call_id: callModel.id, call_engine: callModel.getEngine() } });
  return {
    accept() {
      track('Incoming Call Accepted');
      return callModel.accept();
    },
    terminate: () => callModel.terminate(),
    reject(reason) {
      track('Incoming Call Rejected');
      return callModel.reject(reason);
    },
  };
}
