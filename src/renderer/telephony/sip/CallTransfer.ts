/*
 * Keeps the list of a call's other parties in step with a warm transfer or conference. The user's
 * actions change the list and the call's state, often before the PBX has answered, and send the
 * request through the transfer session. The session's events then confirm, correct or end what is
 * shown. Most actions and events apply only while the user is the concierge; a user who is the
 * target gets the parties from the metadata. After shutdown the list can still be read, but new
 * metadata is ignored.
 */
import pLimit from 'p-limit';
import { callLogger } from '@/renderer/core/logging';
import type { KelmTerminationReason } from '@/renderer/data';
import { TransferSession } from '../transfer/TransferSession';
import type { TransferEventParticipant, TransferEvents } from '../transfer/transferEvents';
import {
  type CallActionId,
  CallError,
  CallErrorCode,
  CallModelState,
  type CallParticipant,
  type CallParticipantRole,
  type CallTransfer as CallTransferInfo,
  conciergeCallControls,
  conferenceCallControls,
  defaultCallControls,
  isConferenceState,
  isInvalidStateChange,
  transferCallControls,
  transferTargetCallControls,
} from '../vocabulary';
import { CallWebsocket } from './CallWebsocket';
import { fetchTransferState, type TransferMetadata } from './fetchTransferState';
import { ParticipantsModel } from './ParticipantsModel';
import { mapTransferReason } from './terminationReason';
import type { ZelCallSession } from './ZelCallSession';
import { zelTransferClient } from './zelTransferClient';

/** What the transfer asks of the call that it is part of. */
export interface TransferringCall {
  readonly callSession: ZelCallSession;
  getState(): CallModelState;
  getInitialParticipant(): CallParticipant;
  isInvalidState(next: CallModelState): boolean;
  setState(state: CallModelState): void;
  unhold(): Promise<void>;
  /** The PBX has taken the user off hold. */
  endHold(): void;
  /** Tells the screens. */
  notifyChange(): void;
  reportError(error: unknown): void;
}

/** The parties of a call, and the warm transfer or conference that the PBX runs for it. */
export class CallTransfer {
  /**
   * Holds the other parties, without an entry for the user.
   */
  readonly participants: ParticipantsModel;
  readonly #call: TransferringCall;
  /**
   * Undefined if the call isn't set up for several parties or if opening the channel failed. Only
   * the first party is shown then.
   */
  readonly #channel: CallWebsocket | undefined;
  readonly #session: TransferSession;
  #metadata: TransferMetadata | undefined;
  /** The lines that the PBX last agreed to; the screen goes back to them when it refuses a change. */
  #confirmedLines: readonly CallParticipantRole[] = [];
  readonly #lineRequests = pLimit(1);
  /**
   * Tells a refused request whether the user has asked for something newer since.
   */
  #latestLineRequest: Promise<void> | undefined;
  #isShutDown = false;

  constructor(call: TransferringCall) {
    this.#call = call;
    const { options, sessionId } = call.callSession;
    const { accountId, channelId } = options.inboxEventIdentifier;
    this.participants = new ParticipantsModel(call.getInitialParticipant());
    if (options.enableMultipleParticipants) {
      this.#channel = CallWebsocket.open(accountId, sessionId, () => {
        call.notifyChange();
        void this.#catchUp();
      });
    }
    this.#session = new TransferSession({
      sessionId,
      ownPhoneNumber: options.ownPhoneNumber,
      channelId,
      phoneNumberRegion: options.phoneNumberRegion,
      client: zelTransferClient,
      channel: this.#channel?.channel,
    });
    this.#session
      .on('TransferStarted', (event) => this.#onTransferStarted(event))
      .on('TransferTargetDialed', (event) => this.#onTransferTargetDialed(event))
      .on('TransferTargetAnswered', (event) => this.#onTransferTargetAnswered(event))
      .on('TransferActiveLinesChanged', (event) => this.#onTransferActiveLinesChanged(event))
      .on('TransferFinished', (event) => this.#onTransferFinished(event))
      .on('TransferFailed', (event) => this.#onTransferFailed(event))
      .on('TransferUpdate', () => call.notifyChange());
  }

  /**
   * Undefined while the session has no transfer id, which is also what isRunning goes by.
   */
  get info(): CallTransferInfo | undefined {
    const { transferId, transferType } = this.#session;
    return transferId ? { transferId, type: transferType } : undefined;
  }

  get isRunning(): boolean {
    return this.#session.transferId !== undefined;
  }

  /** The user runs the transfer: by hanging up they connect the others with each other. */
  get isHandingOver(): boolean {
    return this.isRunning && this.#session.isConcierge();
  }

  get hasBegun(): boolean {
    return this.#session.hasBegun;
  }

  whenSettled(): Promise<boolean> {
    return this.#session.whenSettled();
  }

  get note(): string | undefined {
    return this.#metadata?.note;
  }

  /** The channel of the colleague who handed the call to the user. */
  get conciergeChannelId(): string | undefined {
    return this.#metadata?.conciergeChannelId;
  }

  /** The parties to show; without the push channel nobody would tell about a second one. */
  getRelevantParticipants(): CallParticipant[] {
    // The channel counts while it is still connecting, so the list doesn't shrink to one party
    // during a reconnect.
    return this.#hasMultipleParticipantsEnabled()
      ? this.participants.getRelevant(this.#call.getState())
      : [this.#call.getInitialParticipant()];
  }

  getAllowedActions(): readonly CallActionId[] {
    // The order decides: a conference has its own controls whatever the user's role, and the role
    // matters only where several parties can be shown.
    if (isConferenceState(this.#call.getState())) return conferenceCallControls;
    if (!this.isRunning) return defaultCallControls;
    if (!this.#hasMultipleParticipantsEnabled()) return transferCallControls;
    const role = this.#session.getCurrentRole();
    if (role === 'TARGET') return transferTargetCallControls;
    return role === 'CONCIERGE' ? conciergeCallControls : transferCallControls;
  }

  /**
   * Takes the first party off hold, adds the target to the list and sends the request. If the
   * request fails, the target is marked as having left, the first party is active again and the
   * error goes to the caller.
   */
  async start(number: string, note?: string): Promise<void> {
    const { transferId, targetNumber } = this.#session.prepareTransfer(number);
    const { sessionId, options } = this.#call.callSession;
    callLogger
      .withContext({ transferId })
      .info(`Starting warm transfer for call ${options.id} with sessionId ${sessionId} to ${number}`);
    await this.#call.unhold();
    // Asked only after the wait for unhold, as the call may have changed in the meantime. The
    // target isn't in the list yet, so there is nothing to take back.
    if (this.#call.isInvalidState(CallModelState.WarmTransferIniated)) {
      throw new CallError(CallErrorCode.TRANSFER_FAILED, 'Another transfer runs, or the call has ended');
    }
    this.participants.join({
      role: 'TARGET',
      phoneNumber: targetNumber,
      joinedAt: Date.now(),
      establishedAt: null,
      leftAt: null,
      isActiveLine: true,
    });
    // The target counts as agreed from the start, so a first switch that is refused goes back to
    // it.
    this.#confirmLines(['TARGET']);
    // Not awaited here, because the state has to change while the request is still under way. The
    // try block below waits for the result.
    const started = this.#session.startTransfer(transferId, targetNumber, note);
    // Only now do the screens find the transfer, and with it its controls.
    this.#call.setState(CallModelState.WarmTransferIniated);
    try {
      await started;
    } catch (error) {
      this.#returnToFirstParty('HANGUP');
      throw error;
    }
  }

  /** The PBX keeps the transfer when it refuses to stop it, and so does the screen. */
  async stop(): Promise<void> {
    if (!this.#session.isConcierge()) return;
    const { sessionId, options } = this.#call.callSession;
    callLogger.info(
      `[${this.#session.transferId}] Stopping transfer for call ${options.id} with sessionId ${sessionId}`,
    );
    // Read before the request, as events that arrive meanwhile may change the lines. Held means
    // answered but not on the line; a target that still rings has no establishedAt and so isn't
    // held.
    const isTargetHeld = this.participants
      .getActive()
      .some(({ role, isActiveLine, establishedAt }) => role === 'TARGET' && !isActiveLine && establishedAt);
    // If this throws, neither branch below runs and the parties stay as they are.
    await this.#session.stopTransfer();
    // The PBX hangs up on whom the user hears. That the target stays instead, its event tells.
    if (isTargetHeld) this.#returnToCall();
    else this.#returnToFirstParty('HANGUP');
  }

  /**
   * Shows the other line at once and asks the PBX afterwards. A refusal puts the agreed lines back
   * and reaches the user through reportError, as the method itself doesn't wait.
   */
  switchParticipants(): void {
    const { transferId } = this.#session;
    if (!this.#session.isConcierge() || !transferId) return;
    const active = this.participants.getActive();
    if (active.length < 2) {
      throw new Error('Cannot switch active lines when there is only one participant');
    }
    if (isConferenceState(this.#call.getState())) {
      throw new Error('Cannot switch active lines after 3-way conference was initiated');
    }
    const { sessionId, options } = this.#call.callSession;
    callLogger.info(
      `[${transferId}] Switching active lines for call ${options.id} with sessionId ${sessionId}`,
    );
    // With INITIAL held and TARGET on the line this is true, and the new lines are ['INITIAL']. At
    // the next switch INITIAL is active, so it is false and they are ['TARGET'].
    const returnToInitial = active.some(({ role, isActiveLine }) => role === 'INITIAL' && !isActiveLine);
    const lines = [returnToInitial ? 'INITIAL' : 'TARGET'] as const;
    this.participants.setActiveLines(lines);
    this.#call.notifyChange();
    this.#requestLines(lines, () => this.#session.switchActiveLine(returnToInitial)).catch(
      (error: unknown) => {
        callLogger.error(`Could not switch active line for call ${sessionId}`, error);
        // The user may have left the two, or the PBX ended the transfer.
        if (this.isRunning) this.#call.reportError(error);
      },
    );
  }

  /** The PBX's event about the lines tells when everybody is connected. */
  startConference(): void {
    if (!this.#session.isConcierge()) return;
    const { sessionId } = this.#call.callSession;
    callLogger.info(`Starting conference for call ${sessionId}`);
    // Kept so that a refused conference can return the call to exactly this state.
    const state = this.#call.getState();
    if (isConferenceState(state)) {
      throw new Error('Cannot start conference after 3-way conference was initiated');
    }
    // Everybody still in the call is shown on the line before the PBX has agreed; if it refuses,
    // #requestLines restores the agreed lines.
    this.participants.updateActive({ isActiveLine: true });
    this.#call.endHold();
    this.#call.setState(CallModelState.ConferenceConnecting);
    this.#requestLines(['INITIAL', 'TARGET'], () => this.#session.startConference()).catch(
      (error: unknown) => {
        callLogger.error(`Could not start conference for call ${sessionId}`, error);
        // Any other state means that the call has moved on since, for example to
        // ConferenceConnected, and the old state must not overwrite it.
        if (this.#call.getState() !== CallModelState.ConferenceConnecting) return;
        this.#call.setState(state);
        this.#call.reportError(error);
      },
    );
  }

  /** Takes over that an incoming call is handed to the user. */
  applyTransferParticipantMetadata(metadata: TransferMetadata): void {
    const { transferId, ownRole } = metadata;
    // Metadata may arrive after the call is over, and then it must not bring the session to life
    // again.
    if (this.#isShutDown || ownRole === 'INITIAL') return;
    callLogger.info(`Incoming call has call metadata. Initializing transfer session (${transferId})…`);
    // The metadata, and with it note and conciergeChannelId, is kept only once the session runs
    // this callback.
    this.#session.initializeFromMetadata(transferId, ownRole, () => {
      this.#metadata = metadata;
      callLogger.info(`Initialized transfer session with transferId ${transferId} and ownRole ${ownRole}`);
      this.#applyParticipants(metadata);
    });
  }

  shutdown(): void {
    this.#isShutDown = true;
    this.#session.cleanup();
    this.#channel?.destroy();
  }

  #hasMultipleParticipantsEnabled(): boolean {
    const channel = this.#channel;
    if (!channel) return false;
    // A destroyed channel is neither connected nor connecting, so after shutdown it counts whether
    // it ever was connected. An ended call can thus still show several parties.
    return this.#isShutDown ? channel.wasConnectedBefore() : channel.isConnected() || channel.isConnecting();
  }

  #applyParticipants({ ownRole, participants }: TransferMetadata): void {
    if (ownRole !== 'TARGET') return;
    // The metadata lists the user as well, who has no place among the other parties. If nobody
    // else is left, the present list stays.
    const others = participants.filter(({ role }) => role !== ownRole);
    if (others.length === 0) return;
    callLogger.info('Replacing participants from call metadata.', others);
    // The new entries take establishedAt from the first party. While the call still rings that is
    // null, so they don't count as answered either.
    this.participants.replace(
      others.map(({ role, number, leftAt, isActiveLine }) => ({
        role,
        phoneNumber: number,
        joinedAt: Date.now(),
        establishedAt: this.#call.getInitialParticipant().establishedAt,
        leftAt,
        isActiveLine,
      })),
    );
  }

  /** A ringing call isn't answered just because the transfer that brought it changed. */
  #setStateOfAnsweredCall(state: CallModelState): void {
    const isAnswered = this.#call.getInitialParticipant().establishedAt !== null;
    // A change that the state rules forbid is dropped without an error, so events that come late
    // or twice do no harm here.
    if (isAnswered && !isInvalidStateChange(this.#call.getState(), state)) this.#call.setState(state);
  }

  /**
   * Of the parties still active, the target leaves with the given reason and INITIAL alone gets
   * the line.
   */
  #returnToFirstParty(reason: KelmTerminationReason): void {
    this.participants.updateActive(({ role }) =>
      role === 'TARGET'
        ? { leftAt: Date.now(), leftReason: reason, isActiveLine: false }
        : { isActiveLine: role === 'INITIAL' },
    );
    this.#returnToCall();
  }

  /**
   * The screens are told last, when hold and state are both settled.
   */
  #returnToCall(): void {
    this.#call.endHold();
    this.#setStateOfAnsweredCall(CallModelState.Established);
    this.#call.notifyChange();
  }

  /**
   * For lines that are certain. Calling setActiveLines alone shows a wish that can still be taken
   * back.
   */
  #confirmLines(lines: readonly CallParticipantRole[]): void {
    this.#confirmedLines = lines;
    this.participants.setActiveLines(lines);
  }

  /** One request at a time, so that the last one the PBX accepts is the last one the user asked for. */
  async #requestLines(lines: readonly CallParticipantRole[], send: () => Promise<void>): Promise<void> {
    // Waits in the queue until earlier requests are done, whether they succeed or fail.
    const request = this.#lineRequests(send);
    this.#latestLineRequest = request;
    try {
      await request;
      // The list isn't touched here, as it may already show a newer wish of the user.
      this.#confirmedLines = lines;
    } catch (error) {
      // Say TARGET is agreed and the user switches to INITIAL and quickly back to TARGET. If the
      // first request is refused, the screen stays on TARGET, since a newer one waits. If the
      // first is accepted and the second refused, it goes back to INITIAL.
      if (this.#latestLineRequest === request && this.isRunning) {
        this.participants.setActiveLines(this.#confirmedLines);
        this.#call.notifyChange();
      }
      // Passed on in each case, so that the caller decides whether the user hears of it.
      throw error;
    }
  }

  /** The push channel may come up only after a colleague has handed the call over and left. */
  async #catchUp(): Promise<void> {
    const { transferId } = this.#session;
    // This runs whenever the subscription succeeds or is refused, but only a target with a working
    // channel has something to catch up on.
    if (!transferId || this.#session.getCurrentRole() !== 'TARGET' || !this.#channel?.isConnected()) return;
    try {
      const state = await fetchTransferState(this.#call.callSession.sessionId);
      // A state means that the transfer still runs and its events will follow. A different
      // transfer id means that it ended or changed during the request.
      if (state || this.#session.transferId !== transferId) return;
      callLogger.info(`[${transferId}] Transfer finished before the push channel was up.`);
      // Needs the session's role and so comes before forgetTransfer. For the target, these lines
      // keep the first party, mark the colleague as gone and make the call Established.
      this.#finish(['INITIAL', 'TARGET']);
      this.#session.forgetTransfer();
    } catch (error) {
      // The call goes on with the parties it shows.
      callLogger.warn(`[${transferId}] Could not ask how far the transfer is`, error);
    }
  }

  #onTransferStarted({ transferId, heldParticipant }: TransferEvents['TransferStarted']): void {
    if (!this.#session.isConcierge()) return;
    callLogger.info(
      `[${transferId}] Transfer was successfully started. (Holding: ${describe([heldParticipant])})`,
    );
    // Confirms what start has already shown.
    this.#confirmLines(['TARGET']);
    this.#call.notifyChange();
  }

  #onTransferTargetDialed({ transferId, target }: TransferEvents['TransferTargetDialed']): void {
    if (!this.#session.isConcierge()) return;
    callLogger.info(`[${transferId}] Transfer target dialed: Currently dialing ${describe([target])}…`);
    this.#call.notifyChange();
  }

  /**
   * Sets establishedAt only where it is still null, so a party that was connected before keeps its
   * time.
   */
  #onTransferTargetAnswered({ transferId, target }: TransferEvents['TransferTargetAnswered']): void {
    if (!this.#session.isConcierge()) return;
    callLogger.info(`[${transferId}] Transfer answered: ${describe([target])} answered the transfer call.`);
    // The target may have become the only party, as the first one has given up.
    this.participants.updateActive(({ establishedAt }) => ({ establishedAt: establishedAt ?? Date.now() }));
    this.#call.notifyChange();
  }

  #onTransferActiveLinesChanged({
    transferId,
    activeLines,
  }: TransferEvents['TransferActiveLinesChanged']): void {
    const isConference = activeLines.length >= 2;
    const isConcierge = this.#session.isConcierge();
    // A target isn't concerned by whom the colleague talks to; only a conference puts the target
    // on the line with others.
    if (!isConcierge && !isConference) return;
    callLogger.info(
      `[${transferId}] Transfer active lines changed. Currently active lines: ${describe(activeLines)}`,
    );
    const roles = activeLines.map(({ role }) => role);
    // For a target, the colleague has an entry in the list and belongs to the conference too.
    // INITIAL and TARGET thus become INITIAL, TARGET and CONCIERGE.
    if (isConference && !isConcierge) roles.push('CONCIERGE');
    this.#confirmLines(roles);
    if (isConference) this.#setStateOfAnsweredCall(CallModelState.ConferenceConnected);
    this.#call.notifyChange();
  }

  #onTransferFinished(event: TransferEvents['TransferFinished']): void {
    const { transferId, reason, connectedParticipants } = event;
    callLogger.info(
      `[${transferId}] Transfer finished: ${reason} with ${describe(connectedParticipants)} connected.`,
    );
    // Without a role, the user counts as left out of an aborted transfer.
    const ownRole = this.#session.getCurrentRole();
    const connected = connectedParticipants.map(({ role }) => role);
    // Whoever an aborted transfer leaves out is hung up on, and only that ends the call.
    if (reason === 'ABORTED' && !(ownRole && connected.includes(ownRole))) return;
    this.#finish(connected);
  }

  /**
   * With INITIAL and TARGET connected, a concierge is out: both parties stay in the list and the
   * call becomes TransferConnected. For the target, the same lines give Established.
   */
  #finish(connected: readonly CallParticipantRole[]): void {
    const ownRole = this.#session.getCurrentRole();
    const isOwnConnected = ownRole !== undefined && connected.includes(ownRole);
    this.#call.endHold();
    this.participants.updateActive(this.#whoRemains(connected, ownRole, isOwnConnected));
    this.#setStateOfAnsweredCall(
      isOwnConnected ? CallModelState.Established : CallModelState.TransferConnected,
    );
    this.#call.notifyChange();
  }

  #whoRemains(
    connected: readonly CallParticipantRole[],
    ownRole: CallParticipantRole | undefined,
    isOwnConnected: boolean,
  ): (participant: CallParticipant) => Partial<CallParticipant> {
    // If the user's own role is the only one connected, it names no other party, so the one with
    // the role TARGET is kept.
    const isOnlyOwnConnected = connected.length === 1 && connected[0] === ownRole;
    return ({ role }) => {
      const stays = isOnlyOwnConnected ? role === 'TARGET' : connected.includes(role);
      if (!stays) return { leftAt: Date.now(), leftReason: 'HANGUP', isActiveLine: false };
      // If the user is still in the call, whoever remains becomes the first party, as in a call
      // without a transfer.
      return { isActiveLine: true, role: isOwnConnected ? 'INITIAL' : role };
    };
  }

  #onTransferFailed({ transferId, reason }: TransferEvents['TransferFailed']): void {
    callLogger.withContext({ transferId }).info(`Transfer failed: ${reason}.`);
    if (!this.#session.isConcierge()) return;
    // The call passes through TransferFailed here; #returnToFirstParty then sets Established if
    // the call was answered and the state rules allow it.
    if (this.#call.getState() === CallModelState.TransferConnecting) {
      this.#call.setState(CallModelState.TransferFailed);
    }
    this.#returnToFirstParty(mapTransferReason(reason));
    this.#call.reportError(new CallError(CallErrorCode.TRANSFER_FAILED, 'Transfer failed'));
  }
}

/**
 * For the log: an empty number gives way to the internal one, then to 'unknown', as in "unknown
 * (TARGET)".
 */
const describe = (participants: readonly TransferEventParticipant[]): string =>
  participants
    .map(({ number, internalNumber, role }) => `${number || internalNumber || 'unknown'} (${role})`)
    .join(' and ');
