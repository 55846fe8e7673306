/**
 * Gives failures a fixed code, a log text and the original cause, so that callers can branch on
 * the code and `callErrorMessage` can pick a user text by it. `wrapError` turns any thrown value
 * into this form, and the device check looks back through it to the cause. Some values differ from
 * their keys, such as 'UNKNOWN' for `UNKNOWN_ERROR`, so compare with the constants.
 */
export const CallErrorCode = {
  ALREADY_IN_CALL: 'ALREADY_IN_CALL',
  DIAL_ERROR_ALREADY_IN_CALL: 'DIAL_ERROR_ALREADY_IN_CALL',
  AUDIO_CREATION_ERROR: 'AUDIO_CREATION_ERROR',
  INVALID_STATE_ERROR: 'INVALID_STATE_ERROR',
  ACCEPT_FAILED: 'CALL_ACCEPTING_ERROR',
  PLAY_AUDIO_FAILED: 'PLAY_AUDIO_FAILED',
  DIAL_FAILED: 'DIAL_FAILED',
  HOLD_FAILED: 'HOLD_FAILED',
  REJECT_FAILED: 'REJECT_FAILED',
  TERMINATE_FAILED: 'TERMINATE_FAILED',
  UNHOLD_FAILED: 'UNHOLD_FAILED',
  INVALID_PHONE_NUMBER: 'INVALID_PHONE_NUMBER',
  UNKNOWN_ERROR: 'UNKNOWN',
  SESSION_MANAGER_INITIALIZATION_ERROR: 'SESSION_MANAGER_INITIALIZATION_ERROR',
  MISSING_OUTPUT_STREAM: 'MISSING_OUTPUT_STREAM',
  MAX_CALLS_REACHED: 'MAX_CALLS_REACHED',
  RECORDING_START_FAILED: 'RECORDING_START_FAILED',
  PHONE_NOT_FOUND: 'PHONE_NOT_FOUND',
  RECORDING_STOP_FAILED: 'RECORDING_STOP_FAILED',
  MICROPHONE_NOT_FOUND: 'MICROPHONE_NOT_FOUND',
  MICROPHONE_ERROR: 'MICROPHONE_ERROR',
  INPUT_DEVICE_NOT_FOUND: 'INPUT_DEVICE_NOT_FOUND',
  OUTPUT_DEVICE_NOT_FOUND: 'OUTPUT_DEVICE_NOT_FOUND',
  TRANSFER_FAILED_MISSING_CALL_SESSION: 'TRANSFER_FAILED_MISSING_CALL_SESSION',
  TRANSFER_INTIATION_FAILED: 'TRANSFER_INTIATION_FAILED',
  TRANSFER_FAILED: 'TRANSFER_FAILED',
} as const;
export type CallErrorCode = (typeof CallErrorCode)[keyof typeof CallErrorCode];

/** Every failure that the telephony engine reports. `message` is for the log, never for users. */
export class CallError extends Error {
  override readonly name = 'CallError';

  constructor(
    readonly error: CallErrorCode,
    message: string,
    readonly originalError?: unknown,
    /** Values for the placeholders of the user text. */
    readonly translationReplacements: readonly string[] = [],
  ) {
    // Also sets the standard `cause`, next to `originalError`, which this code reads itself.
    super(message, { cause: originalError });
  }

  static wrapError(value: unknown): CallError {
    // Returned as it is, so a specific code isn't buried under `UNKNOWN_ERROR`.
    if (value instanceof CallError) return value;
    return new CallError(
      CallErrorCode.UNKNOWN_ERROR,
      value instanceof Error ? value.message : 'Unknown error',
      value,
    );
  }
}

/**
 * Without a name the replacements stay empty, which makes `callErrorMessage` put in a general one.
 */
export const createMicrophoneError = (cause: unknown, microphoneName?: string): CallError =>
  new CallError(
    CallErrorCode.MICROPHONE_ERROR,
    'Could not get microphone stream',
    cause,
    microphoneName ? [microphoneName] : [],
  );

const deviceBusyNames = ['NotReadableError', 'OverconstrainedError'];

/** Another program holds the microphone, or it can't be opened as asked. */
export function isDeviceBusyError(value: unknown): boolean {
  // A wrapped error is judged by its cause, through as many layers as there are.
  if (value instanceof CallError) return isDeviceBusyError(value.originalError);
  if (typeof value === 'string') return deviceBusyNames.some((name) => value.includes(name));
  // A DOMException isn't an Error in every runtime.
  const { name, message } = (value ?? {}) as { name?: unknown; message?: unknown };
  // The message counts too, for errors that carry the name only in their text. Null and undefined
  // give false.
  return deviceBusyNames.some(
    (busy) => name === busy || (typeof message === 'string' && message.includes(busy)),
  );
}
