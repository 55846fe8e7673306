/*
 * Exercises the call log store from typing and pressing to the requests that reach the platform,
 * with `fetch`, the Firestore reads and the clock under the tests' control. `Platform` answers
 * each request and keeps what it accepts, and the mocked Firestore reads return notes from that
 * same `Platform`, so a test can play the part of another window by writing into `notes`. Timers
 * move when a test advances them, so work that waits for one has to be started first and awaited
 * after `settle`. Store, platform and settings are new for each test, but the session manager is
 * one object for the whole run, so its sessions have to be cleared by id.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import { loadDatabase } from '@/renderer/core/cloud';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import {
  CallLogDocumentSchema,
  configureDorixClient,
  type SupportedIntegration,
  Timestamp,
} from '@/renderer/data';
import {
  type AppStore,
  type CallLogSession,
  callLogEvents,
  callLogSessionManager,
  createUserStore,
  editNote,
  firestoreWorkerClient,
  hideDialogComplete,
  hideSlideover,
  loadCallLog,
  loadCallLogEntities,
  loadGrantedFeatures,
  loadSupportedIntegrations,
  publishCallLog,
  pushAllCallLogs,
  pushAndCloseCallLog,
  type SlideOverRequest,
  selectEntities,
  setCurrentSlideover,
} from '..';

/**
 * `establishedAt` is what the test about `startTime` looks for: 1000 ms here comes back as 1000 in
 * the push, provided the identifier has an account id.
 */
const storedCall = {
  sessionId: 's1',
  onPhoneNumber: '40500',
  remotePhoneNumber: '40555',
  startedAt: Timestamp.fromMillis(0),
  establishedAt: Timestamp.fromMillis(1000),
  terminatedAt: Timestamp.fromMillis(4000),
  terminatedReason: null,
  direction: 'OUTGOING',
  state: 'FINISHED',
};
const storedEvent = { call: storedCall, unresolved: false, owner: 'w1' };

/**
 * Only the session id is typed, because `pushesOf`, `draftOf` and `notes` sort the requests by it.
 * The other fields are compared as they come.
 */
type Body = Record<string, unknown> & { correlationAttributes: { sessionId: string } };

/** The document in which the platform notes the task that it has created. */
const readTask = vi.hoisted(() => vi.fn());
/**
 * Hoisted like `readTask`: `vi.mock` is moved above the imports and runs before ordinary constants
 * exist, so its factory may use only hoisted ones.
 */
const readCallLog = vi.hoisted(() => vi.fn());
// The rest of the module stays real. `Timestamp` and whatever else isn't replaced here works as
// usual.
vi.mock('firebase/firestore', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  // A reference is simply its path, which lets `getDocFromServer` tell from the text which
  // document is wanted.
  doc: (_database: unknown, path: string) => path,
  getDocFromServer: async (path: string) => {
    // A path with `/tasks/` in it is the task's document; with any other, the last segment is
    // taken as the session id, so a path ending in `/s1` reads the note of s1. A mock that throws
    // makes this read reject, as being offline would.
    const data = path.includes('/tasks/') ? readTask() : readCallLog(path.split('/').at(-1));
    // Without data `data()` gives undefined, which is also Firestore's answer for a document that
    // doesn't exist.
    return { data: () => data };
  },
  getDoc: async () => ({ id: 'event', exists: () => true, data: () => storedEvent }),
  collection: () => ({}),
  getDocs: async () => ({ docs: [] }),
}));

/** The integration platform: takes what it gets, also when nobody waits any more, unless it refuses or holds it. */
class Platform {
  /**
   * Drafts and pushes together, in the order in which they were accepted. Refused requests are
   * missing, and held ones are added once they are let through, so `edits.at(-1)` is the last to
   * arrive and not the last to be sent.
   */
  readonly edits: Body[] = [];
  readonly tasks: Body[] = [];
  /** As they are stored, by session id. */
  readonly notes = new Map<string, string>();
  /** What becomes of a note's tags. */
  clean = (note: string) => note;
  /** Whom a look-up by number finds. */
  readonly callers: ContactRecord[] = [];
  /**
   * One area at a time; requests of the other areas still get through. `drafts` covers pushes too,
   * because both go to the same place.
   */
  refuses: 'nothing' | 'drafts' | 'tasks' | 'records' | 'contacts' = 'nothing';
  /**
   * The status decides how a kept log is treated: the tests expect endless patience with 429 and a
   * limited number of attempts with 400.
   */
  refusal = 503;
  refusedCount = 0;
  /**
   * Open from the start, so a request passes unless `holdsNext` was called before it.
   */
  #gate = Promise.resolve();

  /** Holds the next request; returns the function that lets it through. */
  holdsNext(): () => void {
    let release = () => {};
    // The executor runs at once, so `release` is already the real function when it is returned
    // below.
    this.#gate = new Promise((resolve) => {
      release = resolve;
    });
    return release;
  }

  /**
   * A draft has no `readyToSend`, which is all that sets it apart from a push here.
   */
  pushesOf = (id: string) =>
    this.edits.filter((edit) => edit.readyToSend && edit.correlationAttributes.sessionId === id);
  /**
   * Lays all edits of a call over each other, later fields over earlier ones. With a note in the
   * first edit and an outcome in the second, the result has both, as the platform would after
   * partial updates. Without any edit it is an empty object.
   */
  draftOf = (id: string) =>
    Object.assign({}, ...this.edits.filter((edit) => edit.correlationAttributes.sessionId === id));

  /**
   * An arrow property, because `vi.stubGlobal` gets it without its object.
   */
  fetch = (url: string, { body = '{}', signal }: { body?: string; signal?: AbortSignal }) =>
    new Promise((resolve, reject) => {
      // An abort rejects for the caller alone. `#answer` goes on, so a request that nobody waits
      // for any more can still be stored later, and tests about double tasks and overtaken notes
      // depend on that.
      signal?.addEventListener('abort', () => reject(signal.reason));
      this.#answer(url, body).then(resolve, reject);
    });

  async #answer(url: string, body: string) {
    // Takes the gate and puts an open one in its place before waiting. So exactly one request is
    // held, and those sent after it overtake it.
    const gate = this.#gate;
    this.#gate = Promise.resolve();
    await gate;
    // Told by the address, in this order: `/contacts.`, `/tasks.`, then `/entities.` for the
    // records. Anything else counts as an edit of the call log.
    const kind =
      (['contacts', 'tasks'] as const).find((area) => url.includes(`/${area}.`)) ??
      (url.includes('/entities.') ? 'records' : 'drafts');
    // Checked after the gate, so a refusal that is set while a request is held applies to that
    // request as well.
    if (kind === this.refuses) {
      this.refusedCount++;
      return new Response('down', { status: this.refusal });
    }
    if (kind === 'contacts') return Response.json({ list: this.callers });
    if (kind === 'records') {
      const contactId = new URL(url).searchParams.get('contactId');
      // Each contact has an open and a closed deal. The default choice is expected to take the
      // open one, so contact 7 leads to `7` and `7-open`.
      const deal = (id: string, isOpen: boolean) => ({
        ...entity(id, 'deals'),
        additionalProperties: { isOpen },
      });
      return Response.json({ items: [deal(`${contactId}-open`, true), deal(`${contactId}-closed`, false)] });
    }
    const request = JSON.parse(body);
    (kind === 'tasks' ? this.tasks : this.edits).push(request);
    // An edit without a note, or with an empty one, leaves the stored note as it is. `clean`
    // changes what is stored but not the request kept in `edits`.
    if (request.note) this.notes.set(request.correlationAttributes.sessionId, this.clean(request.note));
    return new Response('');
  }
}

const entity = (id: string, type: 'contacts' | 'deals' = 'contacts') => ({ id, type, source: 'HUBSPOT' });
/**
 * The id has the prefix that the requests lack: `HUBSPOT_7` here is expected as `7` there. The
 * name contains markup so that the task footer shows whether it was escaped, and the related
 * closed deal mustn't be selected by default.
 */
const contactOf = (id: string) =>
  ({
    id: `HUBSPOT_${id}`,
    source: 'HUBSPOT',
    type: 'contacts',
    name: 'Voss <b> & Tal',
    relatesTo: [entity(`${id}-closed`, 'deals')],
  }) as ContactRecord;
/**
 * Months count from 0, so this is 7 March at 14:05 local time. The footer is built from local time
 * as well, which makes `07.03.2025 14:05` hold in any time zone. There is no `terminatedAt`, so
 * the call counts as running until a test adds one.
 */
const callWith = (contact: ContactRecord | null) =>
  ({
    establishedAt: new Date(2025, 2, 7, 14, 5).getTime(),
    onPhoneNumber: '+4940500',
    initialParticipant: { phoneNumber: '+4940555', contact },
    participants: [],
  }) as unknown as CallRecord;
// Without an account there is no stored event to read before a push.
const identifier = (sessionId: string) => ({ accountId: '', channelId: 'c1', sessionId, owner: 'w1' });
const eventDetail = (docId: string): SlideOverRequest => ({
  type: 'inboxEventDetail',
  params: { inboxEventIdentifier: { accountId: '', channelId: 'c1', docId }, owner: 'w1' },
});
/**
 * With `autoClose` the tests treat it as the review after a call, without it as the log that is
 * open during the call.
 */
const callLog = (sessionId: string, autoClose: boolean): SlideOverRequest => ({
  type: 'callLogging',
  params: {
    config: { autoClose, logOnClose: autoClose },
    call: callWith(null),
    callLogIdentifier: identifier(sessionId),
  },
});
const contactForm = { type: 'contactEdit', params: { id: 'HUBSPOT_1' } } satisfies SlideOverRequest;

let store: AppStore;
let platform: Platform;
/**
 * Shared by all tests, so its calls are forgotten when it is registered again before each one.
 */
const onPushFailed = vi.fn();

/**
 * A feature alone isn't enough: `#getCrmProfile` also wants the matching grant, `CALL_EVENT` for
 * logging and `TASK` for tasks.
 */
const features = [
  'EVENT_CALL_INTEGRATION_ENTITIES_CREATE',
  'CONTACT_INTEGRATION_ENTITIES_GET',
  'TASK_CREATE',
];
const supportedIntegrations = [
  { name: 'HUBSPOT', displayName: 'HubSpot', features },
] as SupportedIntegration[];
/**
 * `grant({})` stands for a user who may log nothing, or an app that hasn't learned yet what the
 * user may do.
 */
const grant = (grants: Parameters<typeof loadGrantedFeatures>[0]['grants']) =>
  store.dispatch(loadGrantedFeatures({ grants, supportedIntegrations }));

// No time passes for it in the tests.
beforeAll(() => loadDatabase());
beforeEach(() => {
  // Microtasks are left real, so promise chains and the session manager's listeners run without
  // the clock being moved.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  // The built-in timeout signal runs on a clock that the fake timers don't control. Built on
  // `setTimeout`, its limit passes with the same clock as everything else.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((limitMs) => {
    const limit = new AbortController();
    setTimeout(() => limit.abort(), limitMs);
    return limit.signal;
  });
  // Unsent logs are kept here and would otherwise be sent again in the next test.
  localStorage.clear();
  // Removes the implementation too, since one test makes it throw and then return a task. After
  // the reset it returns undefined: no task is stored.
  readTask.mockReset();
  store = createUserStore('anna');
  platform = new Platform();
  // Looks up `platform` when it is called, so it reads the current test's notes and sees what a
  // test writes into them afterwards. Without a note the document is missing.
  readCallLog.mockImplementation((id: string) => {
    const content = platform.notes.get(id);
    return content && { note: { content }, summary: { content: '', included: false } };
  });
  // The failure becomes an error with a message for the user, and the original one stays reachable
  // as its `cause`.
  const onError = (cause: unknown) => Promise.reject(new Error('In words', { cause }));
  configureDorixClient({ baseUrl: 'https://platform.test', headers: async () => ({}), onError });
  vi.stubGlobal('fetch', platform.fetch);
  store.dispatch(loadSupportedIntegrations(supportedIntegrations));
  grant({ CALL_EVENT: ['HUBSPOT'], TASK: ['HUBSPOT'] });
  callLogSessionManager.setUserSettings({
    defaultCallLoggingEntityTypes: { HUBSPOT: ['contacts', 'deals'] },
    integrationConfiguration: { HUBSPOT: { summaryAutoPushEnabled: true } },
  });
  // `mockClear` returns the mock itself, so this one line both forgets the earlier calls and
  // registers the listener.
  callLogEvents.on('onPushFailed', onPushFailed.mockClear());
});
afterEach(() => {
  // The sessions outlive the store of a test. Clearing an id that has no session does nothing to
  // it, so the list may name more than a test has used.
  for (const id of ['s1', 's2', 's3', 's4']) callLogSessionManager.clearCallLogSession(id);
  callLogEvents.removeAllListeners();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * Ten seconds are half of `PUSH_LIMIT_MS` and exactly `LATE_REPORT_MS`: two of them let a push
 * give up on its task, and one is enough for a replaced note to be taken as news again. The async
 * variant lets promises continue between the timers.
 */
const settle = () => vi.advanceTimersByTimeAsync(10_000);
const open = (request: SlideOverRequest) => store.dispatch(setCurrentSlideover(request));
const shown = () => store.getState().slideover.currentSlideover;
const confirm = () => store.getState().dialog.confirmDialog?.params;
/**
 * The default applies only to a missing contact, so a stranger has to be passed as null.
 */
const startCall = (id: string, contact: ContactRecord | null = contactOf('7')) =>
  callLogSessionManager.initCallLogSession(identifier(id), callWith(contact));
/**
 * Resolves to true when the log got through and to false when it didn't. It may wait for a timer,
 * so where a request is slow the test keeps the promise and moves the clock first.
 */
const press = (id: string) =>
  store.dispatch(pushAndCloseCallLog('post_call_editing', { callId: id, isDialog: false }));
/**
 * `buildCrmTask` prefers the id to the displayed value, so requests are expected to say `CALL` and
 * not `Call`.
 */
const CALL_BACK = { id: 'CALL', displayValue: 'Call' };

async function startReview(id: string) {
  const session = startCall(id);
  open(callLog(id, true));
  // Not awaited, because what it waits for may need the clock that `settle` moves. Afterwards the
  // default records have arrived: `7` and `7-open`.
  void session.open();
  await settle();
  return session;
}

describe('a call without a review', () => {
  test('is not logged at a customer whose place a stranger has taken', async () => {
    const session = startCall('s1');
    await settle();
    // The records of contact 7 are selected by now, so this checks that they are taken away again
    // and not merely never added.
    session.follow(callWith(null));
    await settle();
    expect(session.getViewState()).toMatchObject({ contact: undefined, selectedEntities: [] });
  });

  test('is published also when it began before the app knew what the user may log', async () => {
    grant({});
    const session = startCall('s1');
    await settle();
    // The session was given a function for the CRM profile and not the profile itself, so it can
    // see a grant that comes after its start.
    grant({ CALL_EVENT: ['HUBSPOT'] });
    session.follow(callWith(contactOf('7')));
    store.dispatch(publishCallLog('s1'));
    await settle();
    expect(platform.pushesOf('s1')).toHaveLength(1);
  });

  test('is published with the default records, also when it ends before they have arrived', async () => {
    // The held request is the one for the contact's records, the first that this call sends.
    const release = platform.holdsNext();
    startCall('s1');
    store.dispatch(publishCallLog('s1'));
    // The second request to publish must join the first and not add a push of its own.
    store.dispatch(publishCallLog('s1'));
    await settle();
    release();
    await settle();
    // Compares the complete list, so a draft beforehand, a second push or an additional field
    // would fail it.
    expect(platform.edits).toEqual([
      {
        correlationAttributes: { sessionId: 's1', channelId: 'c1' },
        integrationEntities: [entity('7'), entity('7-open', 'deals')],
        shouldIncludeSummary: true,
        readyToSend: true,
      },
    ]);
    expect(platform.tasks).toEqual([]);
  });

  test('is published with the contact whose look-up its end cut off', async () => {
    // A look-up returns the bare id, without the prefix of `contactOf`. As it names no related
    // records, `7-open` can come only from the request for the contact's records.
    platform.callers.push({ ...contactOf('7'), id: '7', relatesTo: [] });
    startCall('s1', null);
    store.dispatch(publishCallLog('s1'));
    await settle();
    expect(platform.pushesOf('s1')).toMatchObject([
      { integrationEntities: [entity('7'), entity('7-open', 'deals')] },
    ]);
  });

  test("takes the records of its latest contact, though the first one's arrive later", async () => {
    const release = platform.holdsNext();
    const session = startCall('s1');
    await settle();
    session.follow(callWith(contactOf('8')));
    await settle();
    // The answer for contact 7 comes after the one for contact 8, which wasn't held. It must be
    // dropped, or the call would be logged at the first party.
    release();
    await settle();
    expect(session.getViewState().selectedEntities.map(({ id }) => id)).toEqual(['8', '8-open']);
  });

  test.each([
    ['was handed over by a colleague', {}, '8'],
    ['stays alone, to whom the user wanted to hand over', { wasInitialyTargetRole: true }, '7'],
  ])('is about the right party when somebody %s', async (_case, party, id) => {
    const session = startCall('s1');
    await settle();
    // `party` comes last, so a row can add to or replace what is said about the participant. The
    // flag in the second row is the only difference between moving on to contact 8 and staying
    // with 7.
    const other = { role: 'INITIAL', phoneNumber: '+4940556', contact: contactOf('8'), ...party };
    session.follow({ ...callWith(contactOf('7')), participants: [other] } as CallRecord);
    await settle();
    expect(session.getViewState().selectedEntities.map((record) => record.id)).toEqual([id, `${id}-open`]);
  });

  test('with a stranger saves the note and pushes nothing', async () => {
    startCall('s1', null).setNote('<p>Wrong number</p><p></p>');
    store.dispatch(publishCallLog('s1'));
    await settle();
    // No `readyToSend`, as there is no record to log the call at. The empty paragraph at the end
    // arrives as it was typed.
    expect(platform.edits).toEqual([
      { correlationAttributes: { sessionId: 's1', channelId: 'c1' }, note: '<p>Wrong number</p><p></p>' },
    ]);
  });

  test('whose log is open lets the user finish the sentence', async () => {
    const session = startCall('s1');
    open(callLog('s1', false));
    session.setNote('<p>Call</p>');
    // Asks for the push while the user is still typing. Each of the two keystrokes that follow
    // puts it off again.
    store.dispatch(publishCallLog('s1'));
    for (const note of ['<p>Call ba</p>', '<p>Call back</p>']) {
      await vi.advanceTimersByTimeAsync(2000);
      // Two seconds after the last keystroke the push must not have begun, so the pause that it
      // waits for has to be longer than that.
      expect(session.getViewState().isPushing).toBe(false);
      session.setNote(note);
    }
    await settle();
    // One push, and nothing was sent after it. A draft that followed would become the last edit
    // and fail this.
    expect(platform.pushesOf('s1')).toEqual([platform.edits.at(-1)]);
    expect(platform.draftOf('s1').note).toBe('<p>Call back</p>');
    expect(shown()).toBeNull();
  });

  // For the platform only such a push counts as asked for, and so also logs a short call.
  test.each<[string, (session: CallLogSession) => void, boolean]>([
    ['nothing', () => {}, false],
    ['a note', (session) => session.setNote('<p>Call back</p>'), true],
    ['an outcome', (session) => session.setOutcome('BUSY'), true],
    ['a task', (session) => session.setTask({ type: CALL_BACK }), true],
  ])('with %s tells the platform when the call was or not', async (_case, enter, isSaid) => {
    // The account id makes the stored event readable, and with it the start time.
    const ofAccount = { ...identifier('s1'), accountId: 'a' };
    enter(callLogSessionManager.initCallLogSession(ofAccount, callWith(contactOf('7'))));
    store.dispatch(publishCallLog('s1'));
    await settle();
    // The list has one entry for each push, so this also checks that there is exactly one.
    expect(platform.pushesOf('s1').map(({ startTime }) => startTime === 1000)).toEqual([isSaid]);
  });

  test('creates a task of which only the type was chosen', async () => {
    startCall('s1').setTask({ type: CALL_BACK });
    store.dispatch(publishCallLog('s1'));
    await settle();
    // The content is really empty: no footer about the call has been added to it, unlike for the
    // task with a text of its own further down.
    expect(platform.tasks).toMatchObject([{ data: { type: 'CALL', title: '', content: '' } }]);
  });
});

describe('a review', () => {
  test('pushes once, after a slow save, with the last keystroke and picks that were never accepted', async () => {
    const session = await startReview('s1');
    // Holds the save that the first note causes. What is entered after it is known only to the
    // session when the button is pressed.
    const release = platform.holdsNext();
    session.setNote('<p>Call</p>');
    await settle();
    session.selectEntities([entity('7-closed', 'deals')]);
    session.setOutcome('BUSY');
    session.setNote('<p>Call ba</p><p></p>');
    const presses = [press('s1'), press('s1')];
    await settle();
    // The push waits for the save that is under way. Sent at once, it could be overtaken by the
    // older note and end up with `Call` stored.
    expect(platform.pushesOf('s1')).toEqual([]);
    expect(shown()).not.toBeNull();

    release();
    await Promise.all(presses);
    await settle();
    expect(platform.pushesOf('s1')).toEqual([platform.edits.at(-1)]);
    // The empty paragraph at the end of the typed note is gone in the push.
    expect(platform.draftOf('s1')).toMatchObject({
      note: '<p>Call ba</p>',
      outcome: 'BUSY',
      integrationEntities: [entity('7-closed', 'deals')],
    });
    expect(shown()).toBeNull();
  });

  test('is not held up by a CRM that does not list the records of a known contact', async () => {
    // Nobody keeps the function that would release it, so the list of records never arrives. The
    // push has to go on with the contact alone.
    platform.holdsNext();
    startCall('s1');
    open(callLog('s1', true));
    void press('s1');
    await vi.advanceTimersByTimeAsync(8000);
    expect(platform.pushesOf('s1')).toHaveLength(1);
    expect(platform.draftOf('s1').integrationEntities).toContainEqual(entity('7'));
    expect(shown()).toBeNull();
  });

  test('creates its task also without a record', async () => {
    const session = await startReview('s1');
    session.selectEntities([]);
    session.setTask({ type: CALL_BACK });
    await press('s1');
    expect(platform.tasks).toMatchObject([{ data: { type: 'CALL', integrationEntities: [] } }]);
  });

  test.each(['drafts', 'tasks'] as const)(
    'stays when %s are refused, and a second press doubles nothing',
    async (kind) => {
      const session = await startReview('s1');
      platform.refuses = kind;
      session.setNote('<p>Call back</p>');
      session.setTask({ type: CALL_BACK, title: 'Quote', content: 'a < b' });
      await settle();
      expect(await press('s1')).toBe(false);
      // One report for the one press, whichever of the two areas was refused.
      expect(onPushFailed).toHaveBeenCalledOnce();
      expect(shown()).not.toBeNull();

      platform.refuses = 'nothing';
      expect(await press('s1')).toBe(true);
      expect(platform.draftOf('s1')).toMatchObject({ note: '<p>Call back</p>', readyToSend: true });
      // Traces `buildCrmTask`: `a < b` is escaped first, then come two line breaks and the footer
      // in italics, whose own line breaks turn into `<br/>` after its text was escaped. Escaping
      // afterwards would destroy these tags.
      expect(platform.tasks).toEqual([
        {
          integrationName: 'HUBSPOT',
          data: {
            attributes: { sessionId: 's1', channelId: 'c1' },
            title: 'Quote',
            content: 'a &lt; b<br/><br/><i>Voss &lt;b&gt; &amp; Tal<br/>07.03.2025 14:05<br/>+4940555</i>',
            dueAt: session.getViewState().task.due.toMillis(),
            type: 'CALL',
            integrationEntities: [entity('7'), entity('7-open', 'deals')],
          },
        },
      ]);
    },
  );

  test('makes one task, though the CRM answers only after the user has tried again', async () => {
    (await startReview('s1')).setTask({ type: CALL_BACK });
    await settle();
    const release = platform.holdsNext();
    const first = press('s1');
    await settle();
    // The log has arrived although a request is still held, so the held one is the task's. The
    // next `settle` brings the wait to 20 seconds, where the push gives up on it.
    expect(platform.pushesOf('s1')).toHaveLength(1);
    await settle();
    expect(await first).toBe(false);
    // `TaskRequest` still has the first request running, so this press waits for that one and
    // doesn't send another. Once released, a single request answers both.
    const second = press('s1');
    await settle();
    release();
    expect(await second).toBe(true);
    expect(platform.tasks).toHaveLength(1);
  });

  test.each([false, true])(
    "gives way to the next call's log and is pushed (pressed before: %s)",
    async (isPressed) => {
      (await startReview('s1')).setNote('<p>First</p>');
      // Holds the next request in both rows, so the other log opens while the push of this one
      // can't have finished.
      const release = platform.holdsNext();
      if (isPressed) void press('s1');
      open(callLog('s2', false));
      await settle();
      release();
      await settle();
      expect(platform.pushesOf('s1')).toHaveLength(1);
      expect(platform.draftOf('s1').note).toBe('<p>First</p>');
      // The push of s1 must neither write into the log of s2 nor close it.
      expect(platform.draftOf('s2')).toEqual({});
      expect(shown()).toEqual(callLog('s2', false));
    },
  );

  test('gets the contact whose look-up the end of a short call cut off', async () => {
    platform.callers.push({ ...contactOf('7'), id: '7', relatesTo: [] });
    const session = startCall('s1', null);
    open(callLog('s1', true));
    void session.open();
    void session.findMissingContact();
    await settle();
    session.follow({ ...session.call, terminatedAt: Date.now() });
    await settle();
    // The records are shown before the press, and the push must carry the same two.
    expect(session.getViewState().selectedEntities).toMatchObject([entity('7'), entity('7-open', 'deals')]);
    await press('s1');
    expect(platform.draftOf('s1').integrationEntities).toEqual([entity('7'), entity('7-open', 'deals')]);
  });

  test('is logged at the contact that its caller becomes, with the form opened from the review', async () => {
    const session = startCall('s1', null);
    open(callLog('s1', true));
    void session.open();
    void session.findMissingContact();
    await settle();
    session.setNote('<p>New here</p>');
    open(contactForm);
    await confirm()!.onAction(false);
    await settle();
    expect(shown()).toEqual(contactForm);
    // The number belongs to a contact only from now on; the earlier look-up found nobody. So the
    // call has to be looked up again when the form closes.
    platform.callers.push({ ...contactOf('7'), id: '7', relatesTo: [] });
    store.dispatch(hideSlideover());
    await settle();
    // One push in total, at the new contact alone and without a deal.
    expect(platform.pushesOf('s1')).toMatchObject([{ integrationEntities: [entity('7')] }]);
    expect(platform.draftOf('s1').note).toBe('<p>New here</p>');
  });

  test.each([
    ['what the user may log', () => grant({})],
    ['the default records', () => callLogSessionManager.setUserSettings({ integrationConfiguration: {} })],
  ])('reaches the CRM also when the app learns only meanwhile %s', async (_what, forget) => {
    forget();
    await startReview('s1');
    grant({ CALL_EVENT: ['HUBSPOT'] });
    // Has to come after the grant: `setUserSettings` is what tells the sessions to catch up with
    // the CRM, except one that is being published. Its default types now lack `deals`, so `7-open`
    // is left out of the push.
    callLogSessionManager.setUserSettings({
      defaultCallLoggingEntityTypes: { HUBSPOT: ['contacts'] },
      integrationConfiguration: {},
    });
    await press('s1');
    expect(platform.draftOf('s1').integrationEntities).toEqual([entity('7')]);
  });

  test('includes the summary as the settings say at its end, not as they did when the call began', async () => {
    await startReview('s1');
    callLogSessionManager.setUserSettings({ integrationConfiguration: {} });
    await press('s1');
    expect(platform.pushesOf('s1')).toEqual([expect.not.objectContaining({ shouldIncludeSummary: true })]);
  });

  test('asks before another view takes its place, and stays if the user goes on editing', async () => {
    await startReview('s1');
    open(contactForm);
    // The text names the CRM by its display name. Cancelling here means staying, whereas for a
    // past call it means discarding.
    expect(confirm()).toMatchObject({
      cancelLabel: 'Continue editing',
      text: expect.stringContaining('HubSpot'),
    });
    confirm()!.onCancel!();
    store.dispatch(hideDialogComplete('confirm'));
    await settle();
    expect(shown()).toEqual(callLog('s1', true));
    expect(platform.pushesOf('s1')).toEqual([]);

    open(contactForm);
    await confirm()!.onAction(false);
    await settle();
    expect(platform.pushesOf('s1')).toHaveLength(1);
    expect(shown()).toEqual(contactForm);
  });

  test('is pushed before a sign-out, and gone should that fail', async () => {
    const session = await startReview('s1');
    session.follow({ ...session.call, terminatedAt: Date.now() });
    session.setNote('<p>Typed last</p>');
    // Nothing has moved the clock since the last keystroke, so the text can't have been saved by a
    // pause in the typing. The push has to fetch it from the session.
    await store.dispatch(pushAllCallLogs());
    expect(platform.pushesOf('s1')).toHaveLength(1);
    expect(platform.draftOf('s1').note).toBe('<p>Typed last</p>');
    expect(shown()).toBeNull();
  });

  test('is pushed before a sign-out in mid-call, and once more at the end should that fail', async () => {
    const session = startCall('s1');
    session.follow({ ...session.call, direction: 'INCOMING' });
    session.setNote('<p>Moss</p>');
    await store.dispatch(pushAllCallLogs());
    // The call has no `terminatedAt`, so this push came through `publishRunningCalls`, which
    // leaves the session in place for the one at the end.
    expect(platform.draftOf('s1')).toMatchObject({ note: '<p>Moss</p>', readyToSend: true });
    // Once the platform has the note, no copy of it may remain in the storage of the computer
    // after the sign-out.
    expect(JSON.stringify(localStorage)).not.toContain('Moss');
    session.setNote('<p>Moss</p><p>In May</p>');
    store.dispatch(publishCallLog('s1'));
    await settle();
    expect(platform.pushesOf('s1')).toHaveLength(2);
    expect(platform.notes.get('s1')).toBe('<p>Moss</p><p>In May</p>');
  });

  test('closes nothing but itself after a slow push, as its user may go on in the inbox', async () => {
    await startReview('s1');
    const release = platform.holdsNext();
    const pushed = press('s1');
    await settle();
    // Opened while the push is held. When the push is done it may close its own view, but not the
    // one that has replaced it.
    open(eventDetail('s1'));
    release();
    expect(await pushed).toBe(true);
    expect(shown()).toEqual(eventDetail('s1'));
  });

  test('whose note another computer saves at the same moment keeps both changes', async () => {
    const session = await startReview('shared');
    session.setNote('<p>Moss</p><p>Two walls</p>');
    await settle();
    session.setNote('<p>Moss</p><p>Two walls</p><p>In May</p>');
    await press('shared');
    // Overwrites the pushed note with one that knows neither `Two walls` nor `In May`, as a
    // computer would that had loaded the note earlier. The log has to notice this after its push
    // and write a merged note: its own paragraphs first, then `Three walls`, which it had never
    // seen.
    platform.notes.set('shared', '<p>Moss</p><p>Three walls</p>');
    await settle();
    expect(platform.draftOf('shared').note).toBe(
      '<p>Moss</p><p>Two walls</p><p>In May</p><p>Three walls</p>',
    );
  });

  test('ends with its latest text, though the platform takes a minute for an older one', async () => {
    const session = await startReview('s1');
    const release = platform.holdsNext();
    session.setNote('<p>Moss</p>');
    await settle();
    session.setNote('<p>Moss green</p>');
    const refused = press('s1');
    // Fifty seconds, longer than the press is prepared to wait for the older save.
    for (let tenth = 0; tenth < 5; tenth++) await settle();
    expect(await refused).toBe(false);
    // Only now does `Moss` arrive at the platform. The next press must write after it, or the
    // older note would be the one that stays.
    release();
    await press('s1');
    await settle();
    expect(platform.notes.get('s1')).toBe('<p>Moss green</p>');
    expect(platform.pushesOf('s1')).toHaveLength(1);
  });

  test('writes its note once more, not for ever, where the platform stores other words', async () => {
    // The stored note now never equals the one that was sent, so comparing the two can't be what
    // ends the writing.
    platform.clean = (note) => note.replace('Moss', '');
    (await startReview('s1')).setNote('<p>Moss green</p>');
    await press('s1');
    await settle();
    const count = platform.edits.length;
    await settle();
    await settle();
    expect(platform.edits).toHaveLength(count);
  });

  test('is written nowhere once its call is deleted, unless it is pushed to a CRM after all', async () => {
    grant({});
    const session = await startReview('s1');
    session.setNote('<p>Typed last</p>');
    session.setCallDeleted(true);
    await settle();
    expect(platform.edits).toEqual([]);
    grant({ CALL_EVENT: ['HUBSPOT'] });
    // Catching up selects records for the CRM, but with the call deleted even that mustn't save
    // anything. Only the press counts as a wish to keep the note.
    session.catchUpWithCrm();
    await settle();
    expect(platform.edits).toEqual([]);
    await press('s1');
    expect(platform.draftOf('s1').note).toBe('<p>Typed last</p>');
  });

  test('can be left during an outage, and its text is kept', async () => {
    (await startReview('s1')).setNote('<p>Keep me</p>');
    platform.refuses = 'drafts';
    await press('s1');
    open(contactForm);
    await confirm()!.onAction(false);
    await settle();
    expect(shown()).toEqual(contactForm);
    // Once for the press and once for the attempt on leaving. The second failure doesn't keep the
    // user here, unlike a past call, whose view stays open.
    expect(onPushFailed).toHaveBeenCalledTimes(2);

    platform.refuses = 'nothing';
    // The session is still there, because `publishSession` clears it only after a push that
    // succeeded.
    await callLogSessionManager.publishSession('s1');
    expect(platform.draftOf('s1')).toMatchObject({ note: '<p>Keep me</p>', readyToSend: true });
  });

  test('that never gets its turn behind an edited past call is pushed all the same', async () => {
    open(eventDetail('s2'));
    store.dispatch(editNote({ note: '<p>Later</p>' }));
    startCall('s1');
    open(callLog('s1', true));
    await settle();
    // The question about s2 is still open, so the review of s1 waits and nothing has been sent.
    expect(platform.edits).toEqual([]);
    // Closes the question without an answer. The review can no longer open, so its log has to go
    // out without one.
    store.dispatch(hideDialogComplete('confirm'));
    await settle();
    expect(platform.pushesOf('s1')).toHaveLength(1);
  });
});

describe('the task of a review that the end of the page cuts off', () => {
  const query = vi.fn();
  beforeEach(async () => {
    // No `held` list means that no window holds a lock, so the page that wrote the log counts as
    // gone.
    query.mockResolvedValue({});
    // The callback is the last argument, whether or not options come before it. It runs at once,
    // as if the lock were free.
    const request = async (...args: (() => unknown)[]) => args.at(-1)!();
    vi.stubGlobal('navigator', { locks: { request, query } });
    const session = await startReview('s1');
    session.follow({ ...session.call, terminatedAt: Date.now() });
    // Nothing is pressed, so the task exists only in the session and in what the session keeps in
    // the local storage.
    session.setTask({ type: CALL_BACK, title: 'Quote' });
  });

  function reload() {
    // Copied before the sessions are cleared and put back afterwards: clearing one on purpose may
    // remove its kept log, which the sudden end of a page would not.
    const kept = { ...localStorage };
    for (const id of ['s1', 's2', 's3', 's4']) callLogSessionManager.clearCallLogSession(id);
    Object.assign(localStorage, kept);
    store = createUserStore('anna');
    store.dispatch(loadSupportedIntegrations(supportedIntegrations));
    // Gives no `TASK` grant to the new store, yet the tests still expect the kept task to be
    // created.
    grant({ CALL_EVENT: ['HUBSPOT'] });
  }
  async function sendUnsent() {
    // `sendUnsent` waits for `STORAGE_DELAY_MS` before it returns the lock, so awaiting it before
    // the clock moves would never end. Each call takes ten seconds of test time: 15 attempts are
    // 150 seconds.
    const sent = callLogSessionManager.sendUnsent(identifier('s1'));
    await settle();
    await sent;
  }

  test('comes with the log from another window, but only once its own has gone', async () => {
    reload();
    // A window that holds the lock named after the call is still writing its log, so nobody else
    // may send it.
    query.mockResolvedValue({ held: [{ name: 'call-log-s1', mode: 'shared' }] });
    await sendUnsent();
    expect(platform.pushesOf('s1')).toEqual([]);
    query.mockResolvedValue({ held: [] });
    await sendUnsent();
    expect([platform.pushesOf('s1'), platform.tasks]).toMatchObject([{ length: 1 }, { length: 1 }]);
  });

  test('comes with a log that an earlier build has kept in a list', async () => {
    reload();
    const [key, log] = Object.entries(localStorage).find(([name]) => name.startsWith('unsentCallLogs:'))!;
    localStorage.removeItem(key);
    // The older form: one list under the part of the key before the slash, where now each log has
    // its own key. After sending, neither form may be left.
    localStorage.setItem(key.split('/')[0]!, `[${log}]`);
    await sendUnsent();
    expect(platform.pushesOf('s1')).toHaveLength(1);
    expect(Object.keys(localStorage).filter((name) => name.startsWith('unsentCallLogs:'))).toEqual([]);
  });

  test('waits longer and longer with a refused log, which is given up and told of once if that is for good', async () => {
    reload();
    Object.assign(platform, { refuses: 'drafts', refusal: 429 });
    for (let attempt = 0; attempt < 60; attempt++) await sendUnsent();
    // 60 attempts cover ten minutes, so fewer than 12 refusals show that most attempts didn't send
    // the log because it wasn't due yet.
    expect(platform.refusedCount).toBeLessThan(12);
    expect(onPushFailed).not.toHaveBeenCalled();
    Object.assign(platform, { refusal: 400, refusedCount: 0 });
    for (let attempt = 0; attempt < 300; attempt++) await sendUnsent();
    // 300 attempts are 50 minutes. After the sixth refusal with 400 the log isn't sent again, and
    // only then is the user told.
    expect(platform.refusedCount).toBe(6);
    const party = { phoneNumber: '+4940555', contactName: 'Voss <b> & Tal' };
    // The detail leads to the call in the inbox, where its log can be edited. The name is the
    // plain one, as escaping belongs to the task's HTML.
    expect(onPushFailed).toHaveBeenCalledExactlyOnceWith('s1', eventDetail('s1'), party);
  });

  test('is requested alone once the log is through', async () => {
    platform.refuses = 'tasks';
    expect(await press('s1')).toBe(false);
    reload();
    platform.refuses = 'nothing';
    for (let attempt = 0; attempt < 15; attempt++) await sendUnsent();
    // The kept log remembers that its push got through, so the retries request the task alone.
    expect(platform.pushesOf('s1')).toHaveLength(1);
    expect(platform.tasks).toHaveLength(1);
  });

  test('outlasts a refusal and a push from the inbox, and is created once', async () => {
    reload();
    platform.refuses = 'tasks';
    await sendUnsent();
    expect(platform.pushesOf('s1')).toHaveLength(1);
    open(eventDetail('s1'));
    void store.dispatch(pushAndCloseCallLog('post_call', { callId: 's1', isDialog: false }));
    await settle();

    platform.refuses = 'nothing';
    for (let attempt = 0; attempt < 15; attempt++) await sendUnsent();
    // One push by `sendUnsent` and one from the inbox. The later attempts add a task but no third
    // push, and the task still has its title and its records.
    expect(platform.pushesOf('s1')).toHaveLength(2);
    expect(platform.tasks).toMatchObject([
      { data: { title: 'Quote', integrationEntities: [entity('7'), entity('7-open', 'deals')] } },
    ]);
  });

  test('is not requested again while its first request may still get through, or has unnoticed', async () => {
    const release = platform.holdsNext();
    void press('s1');
    await vi.advanceTimersByTimeAsync(1000);
    reload();
    await sendUnsent();
    release();
    // The document can't be read, so nobody knows whether the first request made the task. A
    // failed read mustn't be taken for a missing task, or a second one would be created.
    readTask.mockImplementation(() => {
      throw new Error('offline');
    });
    for (let attempt = 0; attempt < 15; attempt++) await sendUnsent();
    // The document is found at last, which settles the matter without another request.
    readTask.mockReturnValue({ owner: 'w1', id: 'task' });
    await sendUnsent();
    expect(platform.tasks).toHaveLength(1);
  });

  test('comes with a log that was refused before a sign-out, once its user signs in again on the same page', async () => {
    platform.refuses = 'drafts';
    void store.dispatch(pushAllCallLogs());
    await settle();
    // The page isn't reloaded here, so the log has to survive in the storage although its session
    // is given up.
    callLogSessionManager.endSessions();
    platform.refuses = 'nothing';
    await sendUnsent();
    expect(platform.pushesOf('s1')).toHaveLength(1);
    expect(platform.tasks).toHaveLength(1);
  });

  test('comes with records and summary also when the platform already has the note, and only its answer was lost', async () => {
    callLogSessionManager.getSession('s1')!.setNote('<p>Moss</p>');
    await vi.advanceTimersByTimeAsync(100);
    reload();
    // Makes the platform hold the same words that the kept log has. Equal notes don't prove that
    // the push arrived, as records and summary may still be missing.
    platform.notes.set('s1', '<p>Moss</p>');
    await sendUnsent();
    expect(platform.pushesOf('s1')).toMatchObject([
      { shouldIncludeSummary: true, integrationEntities: [entity('7'), entity('7-open', 'deals')] },
    ]);
  });

  test.each([
    ['s3', 'goes on', false],
    ['s4', 'has ended meanwhile', true],
  ])(
    'comes with the log (%s) of a caller who can be looked up only later, though the page %s',
    async (id, _case, hasEnded) => {
      platform.callers.push({ ...contactOf('7'), id: '7', relatesTo: [] });
      platform.refuses = 'contacts';
      startCall(id, null).setNote('<p>Moss</p>');
      store.dispatch(publishCallLog(id));
      if (hasEnded) {
        await vi.advanceTimersByTimeAsync(100);
        reload();
      }
      await sendUnsent();
      // While the look-up is refused, neither a push without the contact nor a message to the user
      // is right; the log just goes on waiting.
      expect([platform.pushesOf(id), onPushFailed.mock.calls]).toEqual([[], []]);
      platform.refuses = 'nothing';
      // Two attempts, because the log may not be due again at the first.
      await sendUnsent();
      await sendUnsent();
      expect(platform.pushesOf(id)).toMatchObject([
        { shouldIncludeSummary: true, integrationEntities: [entity('7'), entity('7-open', 'deals')] },
      ]);
      expect(platform.notes.get(id)).toBe('<p>Moss</p>');
    },
  );

  test('comes with the note that the inbox has saved while the caller couldn’t be looked up', async () => {
    platform.callers.push({ ...contactOf('7'), id: '7', relatesTo: [] });
    platform.refuses = 'contacts';
    startCall('s3', null).setNote('<p>Moss</p><p>Slate</p>');
    store.dispatch(publishCallLog('s3'));
    await vi.advanceTimersByTimeAsync(100);
    reload();
    open(eventDetail('s3'));
    store.dispatch(editNote({ note: '<p>Moss</p><p>Slate grey</p>' }));
    void store.dispatch(pushAndCloseCallLog('post_call', { callId: 's3', isDialog: false }));
    await settle();
    platform.refuses = 'nothing';
    for (let attempt = 0; attempt < 8; attempt++) await sendUnsent();
    for (let attempt = 0; attempt < 8; attempt++) await sendUnsent();
    // The kept log still says `Slate`, but the inbox has saved a newer note since. The late push
    // has to add the contact without putting the old words back.
    expect(platform.notes.get('s3')).toBe('<p>Moss</p><p>Slate grey</p>');
    expect(platform.draftOf('s3').integrationEntities).toContainEqual(entity('7'));
  });

  test('comes with the log, which is attached to the records that were known by then', async () => {
    // The deals never arrive, so the log is kept with the contact alone and must be sent that way.
    platform.holdsNext();
    startCall('s2').setNote('<p>Cut of</p>');
    store.dispatch(publishCallLog('s2'));
    await vi.advanceTimersByTimeAsync(100);
    reload();
    await sendUnsent();
    expect(platform.pushesOf('s2')).toHaveLength(1);
    expect(platform.draftOf('s2')).toMatchObject({ note: '<p>Cut of</p>' });
    expect(platform.draftOf('s2').integrationEntities).toContainEqual(entity('7'));
  });
});

describe('a past call', () => {
  // Writes the note in both places, the platform that is read before a push and the snapshot in
  // the store, so that they agree as they would after a listener's report.
  function storedNote(content: string) {
    platform.notes.set('s1', content);
    store.dispatch(
      loadCallLog({ sessionId: 's1', callLog: CallLogDocumentSchema.parse({ note: { content } }) }),
    );
  }
  const editOpenEvent = () => store.dispatch(editNote({ note: '<p>Call back</p>' }));

  test('gives way at once while nothing would be lost', () => {
    // Nothing has been edited, so each view replaces the one before it immediately, without the
    // clock being moved.
    for (const request of [
      eventDetail('s1'),
      eventDetail('s2'),
      contactForm,
      callLog('s3', false),
      contactForm,
    ]) {
      open(request);
      expect(shown()).toEqual(request);
    }
    expect(confirm()).toBeUndefined();
  });

  test('keeps edits when a snapshot arrives, and has none once they are taken back', () => {
    open(eventDetail('s1'));
    storedNote('<p>Old</p>');
    editOpenEvent();
    storedNote('<p>Newer</p>');
    expect(store.getState().callLogging).toMatchObject({
      note: { content: '<p>Call back</p>' },
      hasChanges: true,
    });
    // The same words as the latest snapshot, not as the one that the edit started from. Changes
    // are measured against what is stored now.
    store.dispatch(editNote({ note: '<p>Newer</p>' }));
    expect(store.getState().callLogging.hasChanges).toBe(false);
  });

  test('is asked for again without a question, discarded for the next, which has a fresh call log', () => {
    open(eventDetail('s1'));
    editOpenEvent();
    open(eventDetail('s1'));
    expect(confirm()).toBeUndefined();
    expect(store.getState().callLogging.note).toEqual({ content: '<p>Call back</p>' });
    open(eventDetail('s2'));
    expect(shown()).toEqual(eventDetail('s1'));
    // The cancel button discards here, so `onCancel` opens the next view instead of keeping this
    // one.
    expect(confirm()).toMatchObject({ cancelLabel: 'Discard' });

    confirm()!.onCancel!();
    expect(shown()).toEqual(eventDetail('s2'));
    expect(store.getState().callLogging).toMatchObject({
      callLogIdentifier: { sessionId: 's2', owner: 'w1' },
      note: null,
      hasChanges: false,
    });
    expect(platform.edits).toEqual([]);
  });

  test('is pushed with what the user wrote, then the next view opens', async () => {
    const logged = { ...entity('8'), logId: 'l8' };
    open(eventDetail('s1'));
    store.dispatch(loadCallLogEntities({ sessionId: 's1', entities: [logged] }));
    // Selects a new record and one that already has a log. The push lists them apart: `7` to be
    // logged, `8` with its `logId` as logged before.
    store.dispatch(selectEntities([entity('7'), logged]));
    editOpenEvent();
    open(contactForm);
    expect(confirm()!.text).toContain('HubSpot');

    await confirm()!.onAction(false);
    expect(platform.edits).toEqual([
      {
        correlationAttributes: { sessionId: 's1', channelId: 'c1' },
        note: '<p>Call back</p>',
        integrationEntities: [entity('7')],
        loggedIntegrationEntities: [logged],
        readyToSend: true,
      },
    ]);
    expect(shown()).toEqual(contactForm);
  });

  test('takes in what somebody else has written into its note meanwhile', async () => {
    open(eventDetail('s1'));
    storedNote('<p>Fault</p><p>Old</p>');
    store.dispatch(editNote({ note: '<p>Fault</p><p>Mine</p>' }));
    storedNote('<p>Fault</p><p>Old</p><p>Theirs</p>');
    await store.dispatch(pushAndCloseCallLog('post_call', { callId: 's1', isDialog: false }));
    // `Old` was before the user, who replaced it, so it stays out although it is still stored.
    // `Theirs` appeared later and was never seen here, so it is added at the end.
    expect(platform.draftOf('s1').note).toBe('<p>Fault</p><p>Mine</p><p>Theirs</p>');
  });

  test('is left as another window continues one of its lines right after the push', async () => {
    open(eventDetail('s1'));
    storedNote('<p>Ten lamps</p>');
    store.dispatch(editNote({ note: '<p>Ten lamps</p><p>Invoice</p>' }));
    await store.dispatch(pushAndCloseCallLog('post_call', { callId: 's1', isDialog: false }));
    const continued = '<p>Ten lamps, white</p><p>Invoice</p>';
    // Each pushed paragraph is still there, one of them with more words. Taking `Ten lamps` for
    // lost and writing it again would double the line.
    platform.notes.set('s1', continued);
    await settle();
    expect(platform.notes.get('s1')).toBe(continued);
  });

  test("keeps somebody else's line, though its listener reports an older note late", async () => {
    let report = (_content: string) => {};
    // Has to be in place before the view opens, so that the subscription made then hands its
    // callback to `report`.
    vi.spyOn(firestoreWorkerClient, 'onDocSnapshot').mockImplementation((_path, onUpdate) => {
      report = (content) => onUpdate({ id: 's1', data: { note: { content } } });
      return () => {};
    });
    open(eventDetail('s1'));
    storedNote('<p>Slate</p><p>Moss</p>');
    store.dispatch(editNote({ note: '<p>Slate</p><p>Moss green</p>' }));
    platform.notes.set('s1', '<p>Slate grey</p><p>Moss</p>');
    await store.dispatch(pushAndCloseCallLog('post_call', { callId: 's1', isDialog: false }));
    // Reports the note that the push has just replaced. No time has passed, so it is within
    // `LATE_REPORT_MS` and mustn't count as somebody undoing the edit.
    report('<p>Slate</p><p>Moss</p>');
    await settle();
    expect(platform.notes.get('s1')).toContain('<p>Moss green</p><p>Slate grey</p>');
  });

  test('leaves out of its note what another window has taken out again', async () => {
    const push = async (stored: string, note: string) => {
      open(eventDetail('s1'));
      storedNote(stored);
      store.dispatch(editNote({ note }));
      await store.dispatch(pushAndCloseCallLog('post_call', { callId: 's1', isDialog: false }));
      await settle();
    };
    await push('<p>Slate</p>', '<p>Slate</p><p>Moss</p>');
    // The stored note has lost `Moss` since the first push, so another window has removed it.
    // `settle` has used up the ten seconds in which the shorter note could pass for a late report,
    // and the second push mustn't bring the line back.
    await push('<p>Slate</p>', '<p>Slate, 2 boxes</p>');
    expect(platform.draftOf('s1').note).toBe('<p>Slate, 2 boxes</p>');
  });

  test("is pushed after the call's own push, which a retry can't repeat over it", async () => {
    platform.refuses = 'drafts';
    const session = startCall('s4');
    session.setNote('<p>Call</p>');
    session.setOutcome('BUSY');
    store.dispatch(publishCallLog('s4'));
    await settle();

    platform.refuses = 'nothing';
    open(eventDetail('s4'));
    editOpenEvent();
    await store.dispatch(pushAndCloseCallLog('post_call', { callId: 's4', isDialog: false }));
    // Repeats the push of the session, whose own note is still `Call`. The note from the inbox is
    // newer and has to win, while the outcome is known to the session alone and must arrive.
    await callLogSessionManager.publishSession('s4');
    expect(platform.draftOf('s4')).toMatchObject({ note: '<p>Call back</p>', outcome: 'BUSY' });
  });

  test.each([
    ['nothing', null, false],
    ['drafts', { content: '<p>Call back</p>' }, true],
  ] as const)(
    'gives way at once during its push, which keeps what is refused (%s)',
    async (refused, note, hasChanges) => {
      open(eventDetail('s1'));
      editOpenEvent();
      const release = platform.holdsNext();
      void store.dispatch(pushAndCloseCallLog('post_call', { callId: 's1', isDialog: false }));
      open(eventDetail('s2'));
      expect([shown(), confirm()]).toEqual([eventDetail('s2'), undefined]);

      store.dispatch(editNote({ note: '<p>Another</p>' }));
      // Set while the push of s1 is held, so it decides what happens to that push.
      platform.refuses = refused;
      release();
      await settle();
      expect(shown()).toEqual(eventDetail('s2'));
      // The result of s1 must not touch the note of s2, which is being edited when it arrives.
      expect(store.getState().callLogging.note).toEqual({ content: '<p>Another</p>' });
      open(eventDetail('s1'));
      confirm()!.onCancel!();
      // After a push that got through nothing is left to restore, and no snapshot has been loaded,
      // so the note is null. After a refusal the edit is back and can be pushed again.
      expect(store.getState().callLogging).toMatchObject({ note, hasChanges, isPushing: false });
    },
  );

  test('keeps slide-over and note when its push fails, and says so', async () => {
    open(eventDetail('s1'));
    editOpenEvent();
    open(contactForm);

    platform.refuses = 'drafts';
    await confirm()!.onAction(false);
    // The next view opens only after a successful push, so the user stays with the text that
    // didn't get through.
    expect(shown()).toEqual(eventDetail('s1'));
    expect(store.getState().callLogging).toMatchObject({
      hasChanges: true,
      isPushing: false,
      note: { content: '<p>Call back</p>' },
    });
    expect(onPushFailed).toHaveBeenCalledOnce();
  });
});
