/*
 * Translates two kinds of failure, SIP status codes and transfer failures, into the one set of
 * termination reasons that the app's data uses.
 */
import type { KelmTerminationReason } from '@/renderer/data';
import type { TransferEvents } from '../transfer/transferEvents';

/**
 * Codes without an entry, such as 500, give null; a missing code is looked up as 0 and gives null
 * too.
 */
const byStatusCode: Record<number, KelmTerminationReason> = {
  404: 'NOT_FOUND',
  408: 'REQUEST_TIMOUT',
  480: 'TEMPORARILY_UNAVAILABLE',
  486: 'BUSY_HERE',
  487: 'CANCELLED',
  580: 'PRECONDITION_FAILURE',
  600: 'BUSY_EVERYWHERE',
  603: 'DECLINED',
};

/** Why a call that was never answered ended, by the final response to its INVITE. */
export const mapStatusCodeToTerminationReason = (
  statusCode: number | undefined,
): KelmTerminationReason | null => byStatusCode[statusCode ?? 0] ?? null;

/**
 * Keyed by the event's own reason type, so a reason added there doesn't compile until it is mapped
 * here.
 */
const byTransferFailure: Record<TransferEvents['TransferFailed']['reason'], KelmTerminationReason> = {
  TARGET_BUSY: 'BUSY_HERE',
  TARGET_UNAVAILABLE: 'TEMPORARILY_UNAVAILABLE',
  TIMEOUT: 'REQUEST_TIMOUT',
  UNKNOWN: 'HANGUP',
};

export const mapTransferReason = (reason: TransferEvents['TransferFailed']['reason']) =>
  byTransferFailure[reason];
