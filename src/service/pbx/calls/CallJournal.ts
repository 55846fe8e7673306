/*
 * Keeps the stored record of a call in step with its leg. `follow` writes a ringing event and
 * hangs the later changes on the leg's `answered` and `ended` promises; where there is a callId,
 * the user's call document gets the same changes. An answered call goes on to analyseCall when it
 * is over. endLostWork works on stored events alone, without legs, and closes whatever still
 * counts as going on.
 */
import type { CallState, Direction, KelmTerminationReason, TransferTarget } from '@/renderer/data';
import type { Documents, Person, ServiceContext } from '../../backEnd';
import { analyseCall } from './analyseCall';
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

/**
 * The Record type demands an entry for each EndCause, so a new cause does not compile until it has
 * a reason here.
 */
export const terminationReasons: Record<EndCause, KelmTerminationReason> = {
  hungUp: 'HANGUP',
  busy: 'BUSY_HERE',
  declined: 'DECLINED',
  cancelled: 'CANCELLED',
  noAnswer: 'REQUEST_TIMOUT',
  unknownNumber: 'NOT_FOUND',
  unavailable: 'TEMPORARILY_UNAVAILABLE',
};

/**
 * Ends of an unanswered call that count as REJECTED. The other causes, such as `noAnswer` or
 * `unavailable`, make it MISSED.
 */
const REFUSALS: EndCause[] = ['busy', 'declined', 'unknownNumber'];

/** Writes each call into the inbox of its channel while it goes on. */
export class CallJournal {
  readonly #context: ServiceContext;

  constructor(context: ServiceContext) {
    this.#context = context;
  }

  follow(leg: Leg, entry: JournalEntry): void {
    // Set even when no event is written. eventPath, in contrast, needs a channel and a session,
    // and the recorder and the voicemail pass over legs without it.
    leg.entry = entry;
    const { person, channelId, sessionId, callId, direction, ownNumber, remoteNumber } = entry;
    if (!channelId || !sessionId) return;
    const { documents } = this.#context;
    const eventPath = `Accounts/${person.accountId}/channels/${channelId}/inbox-events/${sessionId}`;
    leg.eventPath = eventPath;
    const callPath = callId && `users/${person.uid}/calls/${callId}`;
    const startedAt = new Date();
    // Numbers are kept without the plus. An outgoing call belongs to the user at once, an incoming
    // one has no owner until it is answered.
    documents.set(eventPath, {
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
      unresolved: false,
      owner: direction === 'OUTGOING' ? person.webUserId : null,
    });
    if (callPath) documents.set(callPath, { sessionId, startedAt, terminatedAt: null, state: 'RINGING' });

    interface CallFields {
      state: CallState;
      establishedAt?: Date;
      terminatedAt?: Date;
      terminatedReason?: KelmTerminationReason;
    }
    const update = (callFields: CallFields, eventFields: object) => {
      // `state` becomes `call.state` for the event, next to the event's own fields. The call
      // document takes the plain names and never gets eventFields.
      const prefixed = Object.entries(callFields).map(([name, value]) => [`call.${name}`, value]);
      // The user may have deleted the event meanwhile.
      if (documents.get(eventPath))
        documents.update(eventPath, { ...Object.fromEntries(prefixed), ...eventFields });
      if (!callPath) return;
      // The call document nests the reason: BUSY_HERE is stored as terminationInfo with kelmReason
      // BUSY_HERE.
      const { terminatedReason: kelmReason, ...fields } = callFields;
      documents.update(callPath, kelmReason ? { ...fields, terminationInfo: { kelmReason } } : fields);
    };
    // Also tells the end handler whether the call was answered. That works because `answered`
    // resolves before `ended`, so its handler has run by then.
    let establishedAt: Date | undefined;
    void leg.answered.then(() => {
      establishedAt = new Date();
      update({ state: 'ESTABLISHED', establishedAt }, { owner: person.webUserId });
    });
    void leg.ended.then((cause) => {
      const ending = { terminatedAt: new Date(), terminatedReason: terminationReasons[cause] };
      if (!establishedAt) {
        // Whoever called in vain waits for a call back.
        update(
          { ...ending, state: REFUSALS.includes(cause) ? 'REJECTED' : 'MISSED' },
          { unresolved: direction === 'INCOMING' },
        );
        return;
      }
      const transferTarget = leg.transferredTo && this.#describeTarget(person, leg.transferredTo);
      update(
        { ...ending, state: 'FINISHED' },
        transferTarget ? { 'call.transferTarget': transferTarget } : {},
      );
      // Read at the end of the call, so a choice made while talking still counts.
      const isPaused =
        !leg.isTranscribed || !!(callPath && documents.get(callPath)?.skipTranscriptionAndSummary);
      analyseCall(this.#context, entry, eventPath, { establishedAt, isPaused });
    });
  }

  /** For a target that was never reached: whoever reads of a transfer takes the caller as served. */
  withdrawTransfer({ eventPath }: Leg): void {
    const { documents } = this.#context;
    if (eventPath && documents.get(eventPath)) documents.update(eventPath, { 'call.transferTarget': null });
  }

  #describeTarget({ accountId }: Person, number: string): TransferTarget {
    const remotePhoneNumber = number.replace('+', '');
    // The channels list their numbers without the plus, so the comparison needs the stripped form.
    const channel = this.#context.documents
      .list(`Accounts/${accountId}/channels`)
      .find(({ data }) => (data.phoneNumbers as string[] | undefined)?.includes(remotePhoneNumber));
    return channel
      ? { type: 'channel', channelId: channel.id, remotePhoneNumber }
      : { type: 'external', remotePhoneNumber };
  }
}

/** What a killed service was busy with: nobody would end those calls, or finish what is made of others. */
export function endLostWork(documents: Documents, endedAt: Date): void {
  // Goes one level down: from `Accounts` and `channels` it makes `Accounts/<id>/channels` for each
  // account. The loop applies it twice to reach the inboxes.
  const below = (path: string, name: string) => documents.list(path).map(({ id }) => `${path}/${id}/${name}`);
  for (const inbox of below('Accounts', 'channels').flatMap((path) => below(path, 'inbox-events'))) {
    for (const { id, data } of documents.list(inbox)) {
      const { call, documentation } = data as StoredEvent;
      // Spreading undefined adds nothing, so an event that is already settled yields no changes
      // and is not written.
      const changes = { ...endCall(call, endedAt), ...endResults(documentation) };
      if (Object.keys(changes).length > 0) documents.update(`${inbox}/${id}`, changes);
    }
  }
}

type Part = { status?: string };
type StoredEvent = {
  call?: { state?: CallState; direction?: Direction };
  documentation?: Record<string, Part> & { voicemail?: Record<string, Part> };
};

/**
 * An ESTABLISHED call becomes FINISHED with HANGUP. A RINGING one becomes MISSED with CANCELLED,
 * and stays unresolved if it was incoming. An event without a call gives undefined.
 */
function endCall({ state, direction }: StoredEvent['call'] = {}, endedAt: Date) {
  if (state !== 'RINGING' && state !== 'ESTABLISHED') return undefined;
  const wasAnswered = state === 'ESTABLISHED';
  return {
    'call.state': wasAnswered ? 'FINISHED' : 'MISSED',
    'call.terminatedAt': endedAt,
    'call.terminatedReason': wasAnswered ? 'HANGUP' : 'CANCELLED',
    unresolved: !wasAnswered && direction === 'INCOMING',
  };
}

/**
 * Voicemail is taken apart because its parts lie one level deeper and use other states. A
 * `loading` summary gives `documentation.summary.status` = `error`, a `pending` voicemail
 * transcription gives `failed`.
 */
function endResults({ voicemail = {}, ...parts }: StoredEvent['documentation'] = {}) {
  const end = (path: string, results: Record<string, Part>, unfinished: string[], status: string) =>
    Object.entries(results)
      .filter(([, result]) => unfinished.includes(result?.status ?? ''))
      .map(([name]) => [`${path}.${name}.status`, status]);
  return Object.fromEntries([
    ...end('documentation', parts, ['waiting', 'loading'], 'error'),
    ...end('documentation.voicemail', voicemail, ['pending'], 'failed'),
  ]);
}
