/*
 * Turns a `CallError` into translated text for the user. The code selects an entry in a fixed
 * table, and the error's replacements fill its placeholders. The error's own message is never
 * shown.
 */
import { k, type TranslationEntry, t } from '@/i18n';
import { type CallError, CallErrorCode } from './CallError';

/**
 * Being partial, the table lets a code go without a text: `INVALID_STATE_ERROR` and
 * `PLAY_AUDIO_FAILED` have none and so stay silent. The compiler won't point out a new code that
 * is missing here.
 */
const textByCode: Partial<Record<CallErrorCode, TranslationEntry>> = {
  [CallErrorCode.ALREADY_IN_CALL]: k.call_notification_alreadyInCall,
  [CallErrorCode.DIAL_ERROR_ALREADY_IN_CALL]: k.call_notification_maxCallsReached,
  [CallErrorCode.AUDIO_CREATION_ERROR]: k.call_notification_audioCreationError,
  [CallErrorCode.ACCEPT_FAILED]: k.call_notification_acceptFailed,
  [CallErrorCode.DIAL_FAILED]: k.call_notification_dialFailed,
  [CallErrorCode.HOLD_FAILED]: k.call_notification_holdFailed,
  [CallErrorCode.REJECT_FAILED]: k.call_notification_unknownError,
  [CallErrorCode.TERMINATE_FAILED]: k.call_notification_unknownError,
  [CallErrorCode.UNHOLD_FAILED]: k.call_notification_unknownError,
  [CallErrorCode.INVALID_PHONE_NUMBER]: k.call_notification_invalidPhonenumber,
  [CallErrorCode.UNKNOWN_ERROR]: k.call_notification_unknownError,
  [CallErrorCode.SESSION_MANAGER_INITIALIZATION_ERROR]: k.call_notification_unknownError,
  [CallErrorCode.MISSING_OUTPUT_STREAM]: k.call_notification_unknownError,
  [CallErrorCode.MAX_CALLS_REACHED]: k.call_notification_maxCallsReached,
  [CallErrorCode.RECORDING_START_FAILED]: k.call_notification_recordingStartFailed,
  [CallErrorCode.PHONE_NOT_FOUND]: k.call_notification_phoneNotFound,
  [CallErrorCode.RECORDING_STOP_FAILED]: k.call_notification_recordingStopFailed,
  [CallErrorCode.MICROPHONE_NOT_FOUND]: k.call_notification_microphoneNotFound,
  [CallErrorCode.MICROPHONE_ERROR]: k.call_notification_microphoneErrorDetail,
  [CallErrorCode.INPUT_DEVICE_NOT_FOUND]: k.call_notification_inputDeviceNotFound,
  [CallErrorCode.OUTPUT_DEVICE_NOT_FOUND]: k.call_notification_outputDeviceNotFound,
  [CallErrorCode.TRANSFER_FAILED_MISSING_CALL_SESSION]: k.call_notification_transferFailed,
  [CallErrorCode.TRANSFER_INTIATION_FAILED]: k.call_notification_transferFailed,
  [CallErrorCode.TRANSFER_FAILED]: k.call_notification_transferFailed,
};

/** The text that tells the user about a failure, or null when they needn't hear of it. */
export function callErrorMessage({ error, translationReplacements }: CallError): string | null {
  const text = textByCode[error];
  // No entry means that the user isn't told, which differs from the general text that
  // `UNKNOWN_ERROR` gets.
  if (!text) return null;
  if (error !== CallErrorCode.MICROPHONE_ERROR) return t(text, ...translationReplacements);
  return t(text, translationReplacements[0] ?? t(k.call_notification_microphoneErrorDetail_nameFallback));
}
