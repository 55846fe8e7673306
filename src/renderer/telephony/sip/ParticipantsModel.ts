import {
  type CallModelState,
  type CallParticipant,
  type CallParticipantRole,
  isTransferConnectState,
} from '../vocabulary';

type ParticipantPatch = Partial<CallParticipant>;
/** One change for all, or one worked out for each party. */
type ParticipantUpdate = ParticipantPatch | ((participant: CallParticipant) => ParticipantPatch);

/** The parties of one call; who left stays on the list, for the screen of the ended call. */
export class ParticipantsModel {
  #participants: readonly CallParticipant[];

  constructor(initial: CallParticipant) {
    this.#participants = [initial];
  }

  getActive(): CallParticipant[] {
    return this.#participants
      .filter(({ leftAt }) => leftAt === null)
      .sort((one, other) => one.joinedAt - other.joinedAt);
  }

  /** The latest first; of those who left together, whom the user heard. */
  getRemovedParticipants(): CallParticipant[] {
    return this.#participants
      .filter(({ leftAt }) => leftAt !== null)
      .sort(
        (one, other) =>
          (other.leftAt ?? 0) - (one.leftAt ?? 0) || Number(other.isActiveLine) - Number(one.isActiveLine),
      );
  }

  /** The one or two parties to show. */
  getRelevant(state: CallModelState): CallParticipant[] {
    const active = this.getActive();
    if (active.length > 0) return active.slice(0, 2);
    const removed = this.getRemovedParticipants();
    return removed.slice(0, isTransferConnectState(state) ? 2 : 1);
  }

  /** Takes a party in, or changes the one who has that role already. */
  join(participant: CallParticipant): void {
    const isKnown = this.getActive().some(({ role }) => role === participant.role);
    if (isKnown) this.updateActive(({ role }) => (role === participant.role ? participant : {}));
    else this.#participants = [...this.#participants, participant];
  }

  updateActive(update: ParticipantUpdate): void {
    this.#participants = this.#participants.map((participant) => {
      if (participant.leftAt !== null) return participant;
      const patch = typeof update === 'function' ? update(participant) : update;
      const wasInitialyTargetRole =
        (participant.role === 'TARGET' && patch.role === 'INITIAL') || participant.wasInitialyTargetRole;
      return { ...participant, ...patch, wasInitialyTargetRole };
    });
  }

  /** The parties with these roles hear the user from now on, the others wait. */
  setActiveLines(roles: readonly CallParticipantRole[]): void {
    this.updateActive(({ role }) => ({ isActiveLine: roles.includes(role) }));
  }

  replace(participants: readonly CallParticipant[]): void {
    this.#participants = participants;
  }
}
