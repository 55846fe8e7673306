import EventEmitter from 'eventemitter3';
import type { SlideOverRequest } from '../slices/slideoverSlice';

/** The screens tell the user about a call log that didn't get through; the store can't. */
export const callLogEvents = new EventEmitter<{
  onPushStarted: (sessionId: string) => void;
  /** `detail` is the view in which a past call's log was edited, or can be. */
  onPushFailed: (
    sessionId: string,
    detail?: SlideOverRequest | null,
    party?: { phoneNumber: string; contactName?: string },
  ) => void;
}>();
