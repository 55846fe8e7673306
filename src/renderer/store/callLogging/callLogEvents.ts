import EventEmitter from 'eventemitter3';

/** The screens tell the user about a call log that didn't get through; the store can't. */
export const callLogEvents = new EventEmitter<{
  onPushStarted: (sessionId: string) => void;
  onPushFailed: (sessionId: string) => void;
}>();
