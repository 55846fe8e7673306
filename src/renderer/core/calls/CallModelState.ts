/** The state of one live call. The spelling of `WarmTransferIniated` is part of the shared vocabulary. */
export const CallModelState = {
  Initial: 'Initial',
  Ringing: 'Ringing',
  Establishing: 'Establishing',
  Established: 'Established',
  WarmTransferIniated: 'WarmTransferIniated',
  TransferConnecting: 'TransferConnecting',
  TransferConnected: 'TransferConnected',
  TransferFailed: 'TransferFailed',
  ConferenceConnecting: 'ConferenceConnecting',
  ConferenceConnected: 'ConferenceConnected',
  Terminating: 'Terminating',
  Terminated: 'Terminated',
  AcceptedElsewhere: 'AcceptedElsewhere',
  ContinuedElsewhere: 'ContinuedElsewhere',
} as const;
export type CallModelState = (typeof CallModelState)[keyof typeof CallModelState];

/** Which state may follow which; a state without successors is final. */
const allowedCallStateTransitions: Readonly<Record<CallModelState, readonly CallModelState[]>> = {
  Initial: ['Ringing', 'Established', 'Terminating', 'Terminated'],
  Ringing: ['Establishing', 'Established', 'Terminating', 'Terminated', 'AcceptedElsewhere'],
  // Another device can win the race after the user accepted here.
  Establishing: ['Established', 'WarmTransferIniated', 'Terminating', 'Terminated', 'AcceptedElsewhere'],
  Established: [
    'TransferConnecting',
    'ConferenceConnecting',
    'TransferConnected',
    'ConferenceConnected',
    'WarmTransferIniated',
    'Terminating',
    'Terminated',
    'ContinuedElsewhere',
  ],
  WarmTransferIniated: [
    'Established',
    'TransferConnecting',
    'TransferConnected',
    'TransferFailed',
    'Terminating',
    'Terminated',
    'ConferenceConnecting',
    'ConferenceConnected',
  ],
  // A call that ends while its transfer completes ends as connected or failed, never as plainly terminated.
  TransferConnecting: ['TransferConnected', 'TransferFailed'],
  ConferenceConnecting: [
    'ConferenceConnected',
    'TransferConnecting',
    'TransferConnected',
    'Terminating',
    'Terminated',
    'Established',
    'WarmTransferIniated',
  ],
  ConferenceConnected: [
    'TransferConnecting',
    'TransferConnected',
    'Terminating',
    'Terminated',
    'Established',
  ],
  Terminating: ['Terminated'],
  TransferConnected: [],
  TransferFailed: [],
  Terminated: [],
  AcceptedElsewhere: [],
  ContinuedElsewhere: [],
};

export const isInvalidStateChange = (current: CallModelState, next: CallModelState): boolean =>
  !allowedCallStateTransitions[current].includes(next);

export const isTerminalCallState = (state: CallModelState): boolean =>
  state === 'Terminating' || state === 'Terminated' || isCallElsewhereState(state);

export const isConferenceState = (state: CallModelState): boolean =>
  state === 'ConferenceConnecting' || state === 'ConferenceConnected';

export const isCallEndedState = (state: CallModelState): boolean =>
  state === 'Terminated' || state === 'TransferFailed' || state === 'Terminating';

export const isCallElsewhereState = (state: CallModelState): boolean =>
  state === 'AcceptedElsewhere' || state === 'ContinuedElsewhere';

export const isTransferConnectState = (state: CallModelState): boolean =>
  state === 'TransferConnecting' || state === 'TransferConnected';

/** The user is out of the call, whatever the others do. */
export const isOverForUser = (state: CallModelState): boolean =>
  isCallEndedState(state) || isCallElsewhereState(state) || isTransferConnectState(state);
