import EventEmitter from 'eventemitter3';
import type { ManagedCall } from '../manager/ManagedCalls';
import type { MultiCallModel } from '../manager/MultiCallModel';
import { isOverForUser } from '../vocabulary';
import { createCallView } from './createCallView';
import {
  type CallView,
  defaultMultiCallSnapshot,
  type MultiCallEvents,
  type MultiCallSnapshot,
} from './MultiCallSnapshot';

type CallViewEvent = 'newOutgoingCall' | 'newIncomingCall' | 'onCallAccepted';

/** Turns the manager's calls into the records that screens show, and tells of every change. */
export class MultiCallViewModelHandler extends EventEmitter<MultiCallEvents> {
  #manager: MultiCallModel | undefined;
  #operations: Pick<MultiCallSnapshot, '_dial' | '_transfer' | 'reconnectSession' | 'canDial' | 'getEngine'> =
    defaultMultiCallSnapshot;
  readonly #watchedCalls = new Set<ManagedCall>();
  readonly #endedCalls = new WeakSet<ManagedCall>();
  #latestComputation = 0;

  attach(manager: MultiCallModel): void {
    this.destroy();
    this.#manager = manager;
    this.#operations = {
      _dial: (params) => manager.dial(params),
      _transfer: (params) => manager.transfer(params),
      reconnectSession: () => manager.reconnectSession(),
      canDial: (numbers) => manager.canDial(numbers),
      getEngine: () => (manager.getEngineKind() === 'zel' ? 'zel' : 'corvex'),
    };
    manager.on('callsChanged', this.#recompute);
    manager.on('newOutgoingCall', (callId) => this.#announce('newOutgoingCall', callId));
    manager.on('newIncomingCall', (callId) => this.#announce('newIncomingCall', callId));
    manager.on('onCallAccepted', (callId) => this.#announce('onCallAccepted', callId));
    manager.on('onCallError', (error) => this.emit('onCallError', error));
    manager.on('sessionConnectionChanged', () =>
      this.emit('statusChanged', manager.getSessionConnectionStatus()),
    );
  }

  destroy(): void {
    this.#latestComputation++;
    this.#manager?.removeAllListeners();
    this.#manager = undefined;
    this.#operations = defaultMultiCallSnapshot;
    for (const call of this.#watchedCalls) this.#unwatch(call);
    this.removeAllListeners();
  }

  async getSnapshot(): Promise<MultiCallSnapshot> {
    const manager = this.#manager;
    if (!manager) return defaultMultiCallSnapshot;
    const calls = manager.getManagedCalls();
    for (const call of this.#watchedCalls) if (!calls.includes(call)) this.#unwatch(call);
    for (const call of calls) this.#watch(call);
    const views = (await Promise.all(calls.map(createCallView))).filter(isPrepared);
    return {
      ...this.#operations,
      eventEmitter: this,
      activeCall: views.find(({ initialParticipant }) => initialParticipant.isActiveLine) ?? views[0] ?? null,
      isInCall: calls.some(({ callModel }) => !isOverForUser(callModel.getState())),
      canTransfer: manager.canTransfer(),
      sessionConnectionStatus: manager.getSessionConnectionStatus(),
    };
  }

  /** Contact look-ups finish out of order, so only the newest snapshot counts. */
  readonly #recompute = async (): Promise<void> => {
    this.#announceEnds();
    const computation = ++this.#latestComputation;
    const snapshot = await this.getSnapshot();
    if (computation === this.#latestComputation) this.emit('callsChanged', snapshot);
  };

  /** Not left to the snapshots: a call may be gone before one shows its end. */
  #announceEnds(): void {
    const calls = this.#manager?.getManagedCalls();
    for (const call of this.#watchedCalls) {
      const isOver = isOverForUser(call.callModel.getState()) || !calls?.includes(call);
      if (!isOver) this.#endedCalls.delete(call);
      if (!isOver || this.#endedCalls.has(call)) continue;
      this.#endedCalls.add(call);
      void createCallView(call).then((view) => this.emit('onCallEnded', view));
    }
  }

  async #announce(event: CallViewEvent, callId: string): Promise<void> {
    const { activeCall } = await this.getSnapshot();
    if (activeCall?.id === callId) this.emit(event, activeCall);
  }

  #watch(call: ManagedCall): void {
    if (this.#watchedCalls.has(call)) return;
    this.#watchedCalls.add(call);
    call.callModel.on('onStateChange', this.#recompute);
    call.participantContactModel.on('onContactChanged', this.#recompute);
  }

  #unwatch(call: ManagedCall): void {
    this.#watchedCalls.delete(call);
    call.callModel.off('onStateChange', this.#recompute);
    call.participantContactModel.off('onContactChanged', this.#recompute);
  }
}

const isPrepared = ({ direction, state }: CallView) => direction !== 'INCOMING' || state !== 'Initial';
