import { type CallRecord, getLoggedParty } from '@/renderer/core/calls/CallRecord';
import type { CallLogCallInfo } from '@/renderer/core/crm/callLogDraft';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { type IntegrationEntity, toEntityReference } from '@/renderer/core/crm/entities';
import { callLogLogger } from '@/renderer/core/logging';
import { wait } from '@/renderer/core/waiting';
import { TaskDocumentSchema } from '@/renderer/data';
import { type CallLogSessionTask, readCallInfo, writeTaskDocument } from '../documents/callLogs';
import { subscribeToInboxEvent } from '../listeners/subscribeToInboxEvents';
import { type CallLogIdentifier, EMPTY_NOTE } from '../slices/callLoggingSlice';
import { buildCrmTask, buildTaskFooter } from './buildCrmTask';
import { callLogEvents } from './callLogEvents';
import { contactFormClosed } from './contactFormClosed';
import { type DraftWriter, draftOf } from './DraftWriter';
import { markEditedInThisWindow } from './editingWindow';
import { mergeNotes } from './mergeNotes';
import { type FoundRecords, type GetCrmProfile, RecordSearch } from './RecordSearch';
import { markOpenedOnThisComputer, readStoredCallLog, wasOpenedOnThisComputer } from './readStoredCallLog';
import { TaskRequest } from './TaskRequest';
import { findUnsentCallLog, setUnsentCallLog, type UnsentCallLog } from './unsentCallLogs';

export type { CallLogSessionTask };

const NOTE_DELAY_MS = 500;
const OUTCOME_DELAY_MS = 400;
const TASK_DELAY_MS = 300;
const TYPING_PAUSE_MS = 3000;
/** Whoever saves a review waits no longer for a CRM to list a contact's records. */
const RECORDS_LIMIT_MS = 2000;

export type PublishOptions = {
  isReviewed?: boolean;
  isByHand?: boolean;
  /** The log is on screen without a review: whoever is writing in it may finish before it closes. */
  waitsForTyping?: boolean;
};

/** The found records, of which the user may choose others. */
export type CallLogSessionViewState = FoundRecords & {
  /** Of whom the log is about. */
  phoneNumber: string;
  /** Nothing may be edited while what was stored earlier is being read. */
  noteLoading: boolean;
  note: string;
  outcome: string;
  task: CallLogSessionTask;
  isTaskCreated: boolean;
  isPushing: boolean;
  hasPushFailed: boolean;
  isCallDeleted: boolean;
};

/**
 * The log of one call, from its first ring until the platform has taken it. It gets every keystroke at once and is the
 * only holder of what the user entered, so no view has anything to flush, and a view may close at any moment.
 */
export class CallLogSession {
  readonly identifier: CallLogIdentifier;
  #call: CallRecord;
  readonly #getCrmProfile: GetCrmProfile;
  readonly #draft: DraftWriter;
  readonly #logger;
  readonly #listeners = new Set<() => void>();
  readonly #search: RecordSearch;
  #opening: Promise<void> | undefined;
  #publishing: Promise<void> | undefined;
  #isReviewed = false;
  #isByHand = false;
  /** The platform has the log. At most its task is still on its way. */
  #isDraftPushed = false;
  /** What is kept of the log is sent once the caller can be looked up. */
  #waitsForCaller = false;
  #editedAt = 0;
  readonly #taskRequest: TaskRequest;
  #isOver = false;
  /** Whether what is kept of the call comes from here, and not from an earlier page. */
  #isKeptHere = false;
  #releaseWindow: (() => void) | undefined;
  #stopFollowingEvent: (() => void) | undefined;
  #taskTimer: ReturnType<typeof setTimeout> | undefined;
  #state: CallLogSessionViewState = {
    phoneNumber: '',
    allEntities: [],
    selectedEntities: [],
    areEntitiesLoading: false,
    noteLoading: true,
    note: '',
    outcome: '',
    task: TaskDocumentSchema.pick({ title: true, content: true, due: true }).parse({}),
    isTaskCreated: false,
    isPushing: false,
    hasPushFailed: false,
    isCallDeleted: false,
  };

  constructor(identifier: CallLogIdentifier, call: CallRecord, getCrmProfile: GetCrmProfile) {
    this.identifier = identifier;
    this.#call = call;
    this.#getCrmProfile = getCrmProfile;
    this.#draft = draftOf(identifier);
    this.#taskRequest = new TaskRequest(identifier, (isTaskCreated) => {
      this.#update({ isTaskCreated });
      if (isTaskCreated) this.#logger.log('Task created for CallLog Session');
    });
    this.#logger = callLogLogger.withContext({ sessionId: identifier.sessionId });
    this.#logger.log('CallLog Session created');
    this.#search = new RecordSearch(identifier, getCrmProfile, this.#takeRecords);
    this.follow(call);
  }

  get call(): CallRecord {
    return this.#call;
  }

  /** So far the call may still be missed, or taken elsewhere. */
  get isRinging(): boolean {
    return this.#call.direction === 'INCOMING' && !this.#call.establishedAt;
  }

  get isPublishing(): boolean {
    return !!this.#publishing;
  }

  /** Not once its call has been deleted, unless a CRM gets it. */
  get canBeSaved(): boolean {
    const { isCallDeleted, crm, selectedEntities } = this.#state;
    return !isCallDeleted || (!!crm?.userCanCallLog && selectedEntities.length > 0);
  }

  get hasText(): boolean {
    const { note, task } = this.#state;
    return [note, task.title, task.content].some((text) => text && text !== EMPTY_NOTE);
  }

  /** The push then says when the call was. Without that, the platform leaves out a call that was too short. */
  get #isAskedFor(): boolean {
    const { outcome, task } = this.#state;
    return this.#isPushedByHand || this.hasText || !!outcome || !!task.type;
  }

  /** Another window leaves the push to this one, and says so in what is kept of the call. */
  get #isPushedByHand(): boolean {
    return this.#isByHand || !!findUnsentCallLog(this.identifier)?.push?.isByHand;
  }

  readonly getViewState = (): CallLogSessionViewState => this.#state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };

  /** Another contact brings its own records; note, outcome and task stay. */
  follow(call: CallRecord): void {
    this.#call = call;
    queueMicrotask(this.#keepUnsent);
    if (this.#publishing) return;
    const party = getLoggedParty(call);
    if (party.phoneNumber !== this.#state.phoneNumber) this.#update({ phoneNumber: party.phoneNumber });
    this.#search.follow(party, this.#state.selectedEntities.length > 0);
  }

  catchUpWithCrm(): void {
    this.#search.catchUp(this.#state.selectedEntities.length > 0);
  }

  findMissingContact(): Promise<void> {
    return this.#search.findMissingContact();
  }

  /** Only a call whose end was in the inbox can have been deleted: its event may come late, or not at all. */
  #followEvent(): () => void {
    const { accountId, channelId, sessionId } = this.identifier;
    let wasInInbox = false;
    return subscribeToInboxEvent(accountId, channelId, sessionId, (event) => {
      wasInInbox ||= !!event?.call.terminatedAt;
      if (wasInInbox) this.setCallDeleted(!event);
    });
  }

  /** For the first view that shows the log: takes over what is stored, and from then on the draft has the selection. */
  open(): Promise<void> {
    this.#releaseWindow ??= markEditedInThisWindow(this.identifier.sessionId);
    this.#stopFollowingEvent ??= this.#followEvent();
    this.#opening ??= this.#restore();
    return this.#opening;
  }

  /** Leaves the log to whoever finds what has been kept of it. */
  abandon(): void {
    this.#isOver = true;
    this.#releaseWindow?.();
    this.#stopFollowingEvent?.();
    this.#draft.discardChanges();
  }

  dispose(): void {
    // Another window may have taken the call, and keeps its log.
    if (this.#isKeptHere && !this.#waitsForCaller) setUnsentCallLog(this.identifier, null);
    this.abandon();
  }

  /**
   * Puts aside what the platform doesn't have yet, as it changes: a crash or an empty battery tells nobody. While this
   * page works, no other window sends it.
   */
  readonly #keepUnsent = (): void => {
    if (this.#isOver || this.isRinging) return;
    const log = this.canBeSaved ? this.#describeUnsent() : null;
    const earlierLog = this.#findEarlierLog();
    if (log || earlierLog) this.#releaseWindow ??= markEditedInThisWindow(this.identifier.sessionId);
    if (earlierLog) return;
    this.#isKeptHere ||= !!log;
    if (this.#isKeptHere) setUnsentCallLog(this.identifier, log);
  };

  /** What an earlier page has left of this call, until it is taken over. */
  #findEarlierLog() {
    return this.#isKeptHere ? undefined : findUnsentCallLog(this.identifier);
  }

  /** The next page won't know the call, so its log is due to be pushed as it stands. */
  #describeUnsent(): UnsentCallLog | null {
    const { phoneNumber, contact, crm, selectedEntities, hasPushFailed, isCallDeleted } = this.#state;
    const callInfo = isCallDeleted ? this.#getCallInfo() : undefined;
    const { isCallerUnclear } = this.#search;
    const push =
      (isCallerUnclear || crm?.userCanCallLog) && !this.#isDraftPushed
        ? {
            shouldIncludeSummary: this.#shouldIncludeSummary(),
            callInfo,
            isByHand: this.#isPushedByHand,
            isAskedFor: this.#isAskedFor,
            isCallerUnclear,
          }
        : undefined;
    const isInReview = !!this.#call.terminatedAt && !this.isPublishing && !hasPushFailed;
    const built = this.#buildTask(this.#isReviewed || isInReview);
    const task = built && { ...built, requestedAt: this.#taskRequest.sentAt };
    const { unconfirmed, knownText } = this.#draft;
    const changes = { ...unconfirmed, ...(push && { integrationEntities: selectedEntities }) };
    if (!task && Object.keys(changes).length === 0) return null;
    const { sessionId, channelId } = this.identifier;
    const contactName = contact && getContactDisplayName(contact).title;
    const party = { phoneNumber, contactName };
    return { sessionId, channelId, ...party, leftAt: Date.now(), knownText, changes, push, task };
  }

  /** The call's stored texts go with it. A CRM that gets its log needs them once more, and only with the push. */
  setCallDeleted(isCallDeleted: boolean): void {
    this.#update({ isCallDeleted });
    if (!isCallDeleted) return;
    clearTimeout(this.#taskTimer);
    this.#draft.cancelSave();
    const { note, outcome } = this.#state;
    if (note) this.#draft.keep({ note: this.#noteToSend() });
    if (outcome) this.#draft.keep({ callOutcome: outcome });
  }

  setNote(note: string): void {
    this.#edit({ note });
    this.#draft.keep({ note: this.#noteToSend() });
    this.#saveAfter(NOTE_DELAY_MS);
  }

  setOutcome(outcome: string): void {
    this.#edit({ outcome });
    this.#draft.keep({ callOutcome: outcome });
    this.#saveAfter(OUTCOME_DELAY_MS);
  }

  /** Reaches the draft with the next save, or with the push. */
  selectEntities(selectedEntities: IntegrationEntity[]): void {
    this.#edit({ selectedEntities });
    this.#draft.keep({ integrationEntities: selectedEntities });
  }

  save(): void {
    this.#saveAfter(0);
  }

  #saveAfter(delayMs: number): void {
    if (!this.#state.isCallDeleted) this.#draft.saveAfter(delayMs, this.#keepUnsent);
  }

  setTask(changes: Partial<CallLogSessionTask>): void {
    this.#edit({ task: { ...this.#state.task, ...changes } });
    clearTimeout(this.#taskTimer);
    if (this.#state.isCallDeleted) return;
    this.#taskTimer = setTimeout(() => writeTaskDocument(this.identifier, this.#state.task), TASK_DELAY_MS);
  }

  /**
   * Marks the draft ready to send and creates the task. A second call joins the running push. After a failure
   * everything is still here and it can be called again.
   */
  publish({
    isReviewed = false,
    isByHand = false,
    waitsForTyping = false,
  }: PublishOptions = {}): Promise<void> {
    this.#isReviewed ||= isReviewed;
    this.#isByHand ||= isByHand;
    this.#publishing ??= this.#publish(waitsForTyping);
    return this.#publishing;
  }

  /** For a sign-out in mid-call. Should the user stay signed in after all, the call's end pushes the log once more. */
  async publishInMidCall(): Promise<void> {
    await this.publish();
    this.#publishing = undefined;
    this.#update({ isPushing: false });
  }

  readonly #takeRecords = (found: FoundRecords): void => {
    // The draft may still have the former contact's.
    const isOtherContact = found.contact !== this.#state.contact;
    if (isOtherContact && this.#opening && this.#state.selectedEntities.length > 0)
      this.#draft.keep({ integrationEntities: [] });
    this.#update(found);
    if (!found.areEntitiesLoading && !this.#state.noteLoading) this.#saveSelection(found.selectedEntities);
  };

  async #restore(): Promise<void> {
    const { changes: unsent = {}, knownText = '' } = this.#findEarlierLog() ?? {};
    this.#draft.keep(unsent);
    const { callLog, task, ...stored } = await readStoredCallLog(this.identifier);
    const owner = this.identifier.owner ?? undefined;
    const entities = unsent.integrationEntities?.map((entity) => ({ ...entity, owner })) ?? stored.entities;
    if (task) {
      const { title, content, type, due, id } = task;
      this.#update({ task: { title, content, type, due }, isTaskCreated: !!id });
    }
    const storedNote = callLog?.note.content ?? '';
    const note = unsent.note ? mergeNotes(unsent.note, storedNote, knownText) : storedNote;
    this.#draft.continueFrom(storedNote);
    if (unsent.note) this.#draft.keep({ note });
    // The default selection must not land after the stored one.
    if (entities) await this.#search.listing;
    const outcome = unsent.callOutcome ?? callLog?.selectedOutcome?.id ?? '';
    this.#isKeptHere = true;
    this.#update({ note, outcome, noteLoading: false });
    if (entities) this.#update({ selectedEntities: entities });
    else if (!this.#state.areEntitiesLoading) this.#saveSelection(this.#state.selectedEntities);
  }

  #saveSelection(entities: IntegrationEntity[]): void {
    if (!this.#state.crm?.userCanCallLog) return;
    this.selectEntities(entities);
    this.save();
    markOpenedOnThisComputer(this.identifier);
  }

  /** An empty text would be left out of the edit, and the draft would keep the old one. */
  #noteToSend(): string {
    const { note, crm } = this.#state;
    return (crm?.userCanCallLog ? note.replaceAll(EMPTY_NOTE, '') : note) || EMPTY_NOTE;
  }

  async #publish(waitsForTyping: boolean): Promise<void> {
    const untilPauseMs = () => this.#editedAt + TYPING_PAUSE_MS - Date.now();
    while (waitsForTyping && untilPauseMs() > 0) await wait(untilPauseMs());
    this.#update({ isPushing: true });
    callLogEvents.emit('onPushStarted', this.identifier.sessionId);
    if (this.#isReviewed) this.#search.stopListingAfter(RECORDS_LIMIT_MS);
    this.catchUpWithCrm();
    // What was picked before a reload counts, also when the log wasn't opened again.
    const needsStoredLog =
      this.#isReviewed || !!this.#findEarlierLog() || wasOpenedOnThisComputer(this.identifier);
    await Promise.all([this.#search.listing, needsStoredLog ? this.open() : this.#opening]);
    await this.findMissingContact();
    // Without a contact the log reaches no CRM, and somebody may just be saving the caller as one.
    if (!this.#state.contact && (await contactFormClosed())) await this.#search.lookAgain();
    if (!this.canBeSaved && !this.hasText) return;
    this.#waitsForCaller = this.canBeSaved && this.#search.isCallerUnclear;
    if (this.#waitsForCaller) return;
    const results = await Promise.allSettled([this.#publishDraft(), this.#publishTask()]);
    const failure = results.find((result) => result.status === 'rejected');
    if (!failure) return this.#keepUnsent();
    this.#logger.error('Could not push the call log', failure.reason);
    this.#publishing = undefined;
    this.#update({ isPushing: false, hasPushFailed: true });
    callLogEvents.emit('onPushFailed', this.identifier.sessionId);
    throw failure.reason;
  }

  async #publishDraft(): Promise<void> {
    if (!this.canBeSaved) throw new Error('The call has been deleted');
    const { crm, selectedEntities, isCallDeleted } = this.#state;
    const shouldIncludeSummary = this.#shouldIncludeSummary();
    let callInfo = isCallDeleted ? this.#getCallInfo() : undefined;
    if (this.#isAskedFor) callInfo ??= await readCallInfo(this.identifier);
    if (this.#isReviewed) {
      // The same user may have logged the call with its default records on another computer meanwhile.
      if (crm?.userCanCallLog) this.#draft.keep({ integrationEntities: selectedEntities });
      await this.#draft.send({ callInfo, shouldIncludeSummary, readyToSend: true });
    } else if (crm?.userCanCallLog) {
      await this.#draft.send({
        integrationEntities: selectedEntities,
        callInfo,
        shouldIncludeSummary,
        readyToSend: true,
      });
    } else {
      return this.#draft.save();
    }
    this.#isDraftPushed = !!crm?.userCanCallLog;
    this.#keepUnsent();
    this.#logger.log('CallLog Session published');
  }

  /** Without its inbox event the platform would guess the call's direction and times. */
  #getCallInfo(): CallLogCallInfo {
    const { direction, terminationReason, terminatedAt, establishedAt, onPhoneNumber } = this.#call;
    const remotePhoneNumber = this.#state.phoneNumber;
    return { direction, terminationReason, terminatedAt, establishedAt, onPhoneNumber, remotePhoneNumber };
  }

  /** The log's own menu leads to this setting, so by the end of a review it may have changed. */
  #shouldIncludeSummary(): boolean {
    const { crm, selectedEntities } = this.#state;
    const source = selectedEntities[0]?.source;
    const profile = this.#isReviewed ? source && this.#getCrmProfile(source) : crm;
    return !!profile && profile.shouldIncludeSummary;
  }

  /** None when there is no task to create. */
  #buildTask(isReviewed: boolean) {
    const { phoneNumber, contact, crm, selectedEntities, task, isTaskCreated } = this.#state;
    if (!contact || !crm?.userCanCreateTask || isTaskCreated) return undefined;
    const { sessionId, channelId } = this.identifier;
    const links = {
      callReference: { sessionId, channelId },
      integrationEntities: selectedEntities.map(toEntityReference),
    };
    const fields = buildCrmTask(
      task,
      isReviewed ? buildTaskFooter(this.#call, phoneNumber, contact) : undefined,
    );
    return fields && { source: contact.source, input: { ...fields, ...links } };
  }

  async #publishTask(): Promise<void> {
    const task = this.#buildTask(this.#isReviewed);
    if (task) await this.#taskRequest.send(task);
    else this.#logger.info('No task to create for CallLog Session');
  }

  #edit(changes: Partial<CallLogSessionViewState>): void {
    this.#editedAt = Date.now();
    this.#isDraftPushed = false;
    this.#update(changes);
  }

  #update(changes: Partial<CallLogSessionViewState>): void {
    this.#state = { ...this.#state, ...changes };
    for (const listener of this.#listeners) listener();
    // The draft gets the change only now.
    queueMicrotask(this.#keepUnsent);
  }
}
