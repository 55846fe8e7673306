import type { CallState, Direction, KelmTerminationReason } from '@/renderer/data';
import type { Documents, Person } from '../../backEnd';
import type { EndCause, Leg } from './Leg';

export interface JournalEntry {
  person: Person;
  channelId?: string;
  sessionId: string;
  /** Only the classic PBX keeps a call document of the user. */
  callId?: string;
  direction: Direction;
  ownNumber: string;
  remoteNumber: string;
}

export const terminationReasons: Record<EndCause, KelmTerminationReason> = {
  hungUp: 'HANGUP',
  busy: 'BUSY_HERE',
  declined: 'DECLINED',
  cancelled: 'CANCELLED',
  noAnswer: 'REQUEST_TIMOUT',
  unknownNumber: 'NOT_FOUND',
  unavailable: 'TEMPORARILY_UNAVAILABLE',
};

const REFUSALS: EndCause[] = ['busy', 'declined', 'unknownNumber'];

/** Writes each call into the inbox of its channel while it goes on. */
export class CallJournal {
  readonly #documents: Documents;

  constructor(documents: Documents) {
    this.#documents = documents;
  }

  follow(leg: Leg, entry: JournalEntry): void {
    const { person, channelId, sessionId, callId, direction, ownNumber, remoteNumber } = entry;
    if (!channelId || !sessionId) return;
    const eventPath = `Accounts/${person.accountId}/channels/${channelId}/inbox-events/${sessionId}`;
    leg.eventPath = eventPath;
    const callPath = callId && `users/${person.uid}/calls/${callId}`;
    const startedAt = new Date();
    this.#documents.set(eventPath, {
      call: {
        sessionId,
        onPhoneNumber: ownNumber.replace('+', ''),
        remotePhoneNumber: remoteNumber.replace('+', ''),
        startedAt,
        establishedAt: null,
        terminatedAt: null,
        terminatedReason: null,
        direction,
        state: 'RINGING',
      },
      unresolved: direction === 'INCOMING',
      owner: person.webUserId,
    });
    if (callPath)
      this.#documents.set(callPath, { sessionId, startedAt, terminatedAt: null, state: 'RINGING' });

    const update = (state: CallState, fields: Record<string, unknown>) => {
      const changes = Object.entries({ ...fields, state });
      // The user may have deleted the event meanwhile.
      if (this.#documents.get(eventPath)) {
        const prefixed = changes.map(([name, value]) => [`call.${name}`, value]);
        this.#documents.update(eventPath, Object.fromEntries(prefixed));
      }
      if (callPath) this.#documents.update(callPath, Object.fromEntries(changes));
    };
    void leg.answered.then(() => update('ESTABLISHED', { establishedAt: new Date() }));
    void leg.ended.then((cause) => {
      const unanswered = REFUSALS.includes(cause) ? 'REJECTED' : 'MISSED';
      update(leg.isAnswered ? 'FINISHED' : unanswered, {
        terminatedAt: new Date(),
        terminatedReason: terminationReasons[cause],
      });
    });
  }
}
