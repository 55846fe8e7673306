import EventEmitter from 'eventemitter3';
import { expect, test, vi } from 'vitest';
import type { ManagedCall } from '../manager/ManagedCalls';
import type { MultiCallModel } from '../manager/MultiCallModel';
import { MockCallModel } from '../mock/MockCallModel';
import { CallModelState } from '../vocabulary';
import { MultiCallViewModelHandler } from './MultiCallViewModelHandler';

const { Established, TransferConnecting, Terminating, Terminated } = CallModelState;

test.each([
  { name: 'that is hung up', states: [Terminating, Terminated], ends: [Terminating] },
  { name: 'that is gone at once', states: [], ends: [Established] },
  {
    name: 'whose transfer was refused',
    states: [TransferConnecting, Established, Terminated],
    ends: [TransferConnecting, Terminated],
  },
])('the end of a call $name is told once', async ({ states, ends }) => {
  const callModel = new MockCallModel(
    { callId: 'call', remotePhoneNumber: '110', onPhoneNumber: '110', direction: 'INCOMING' } as never,
    { accountId: 'a', channelId: 'c', docId: 'd' } as never,
  );
  const participantContactModel = Object.assign(new EventEmitter(), { getContactForParticipant: () => null });
  const calls = [{ callModel, participantContactModel } as unknown as ManagedCall];
  const manager = Object.assign(new EventEmitter(), {
    getManagedCalls: () => [...calls],
    canTransfer: () => false,
    getSessionConnectionStatus: () => 'CONNECTED',
  });
  const handler = new MultiCallViewModelHandler();
  handler.attach(manager as unknown as MultiCallModel);
  const told: string[] = [];
  handler.on('onCallEnded', ({ state }) => told.push(state));

  callModel.setState(Established);
  manager.emit('callsChanged');
  for (const state of states) {
    callModel.setState(state);
    await handler.getSnapshot();
  }
  calls.pop();
  manager.emit('callsChanged');
  await vi.waitFor(() => expect(told).toEqual(ends));
});
