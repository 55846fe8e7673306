export * from '@/renderer/core/calls/CallInfo';
export * from '@/renderer/core/calls/CallModelState';
export * from '@/renderer/core/calls/CallRecord';
export * from '@/renderer/core/calls/callControls';
export * from './CallActionsInfo';
export { CallError, CallErrorCode, createMicrophoneError, isDeviceBusyError } from './CallError';
export { callErrorMessage } from './callErrorMessage';
