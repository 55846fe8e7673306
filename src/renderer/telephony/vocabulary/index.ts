export { CallError, CallErrorCode, createMicrophoneError, isDeviceBusyError } from './CallError';
export * from './CallInfo';
export * from './CallModelState';
export * from './callControls';
export { callErrorMessage } from './callErrorMessage';
