import type EventEmitter from 'eventemitter3';
import type { Invitation } from 'sip.js';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { Direction, KelmTerminationReason } from '@/renderer/data';
import type { RootState } from '@/renderer/store';
import type {
  CallActionsInfo,
  CallEngineId,
  CallEngineKind,
  CallError,
  CallEventIdentifier,
  CallInfo,
  CallModelState,
  CallParticipant,
  RejectionReason,
} from './vocabulary';

/** What the engine needs of the signed-in user. */
export interface CallUser {
  id: string;
  /** The account id. */
  masterSipId: string;
  webUserId?: string | null;
  getPhoneNumberRegion(): string;
}

/** The store as the engine reads it: no screen, no hooks. */
export interface CallStore {
  getState(): RootState;
  subscribe(listener: () => void): () => void;
}

/** Whether the current engine can place and take calls. */
export const SessionConnectionStatus = {
  CONNECTING: 'CONNECTING',
  CONNECTED: 'CONNECTED',
  DISCONNECTED: 'DISCONNECTED',
} as const;
export type SessionConnectionStatus = (typeof SessionConnectionStatus)[keyof typeof SessionConnectionStatus];

/** What a session manager, or dialling, says about one call. */
export interface CallEvent {
  callId: string;
  /** Also the `docId` of the call's `CallEventIdentifier`. */
  sessionId: string;
  remotePhoneNumber: string;
  onPhoneNumber: string;
  direction: Direction;
  /** The device that placed or answered the call; empty when the service names none. */
  deviceId: string;
  phoneId: string;
  targetChannelId?: string;
  preferredContact?: ContactRecord | null;
  sipCallId?: string;
  /** Only on a terminated event. */
  reason?: KelmTerminationReason;
}

export interface SessionManagerCallbacks {
  onCallReceived(callEvent: CallEvent, sipSession?: Invitation): Promise<void>;
  onCallAccepted(callEvent: CallEvent): void;
  onCallTerminated(callEvent: CallEvent): void;
  /** Throws when no call has that session id. */
  getAudioMedia(sessionId: string): HTMLAudioElement | null;
  onConnectionStatus(status: SessionConnectionStatus): void;
}

/** Starts its connection by itself and reports through the callbacks it was made with. */
export interface SessionManager {
  /** Lets go of connection and listeners; the manager is never used again afterwards. */
  cleanup(): Promise<void>;
  forceReconnect(): Promise<void>;
  /** Refuses an incoming call that the app won't take. */
  rejectCall(callId: string, sipSession?: Invitation, statusCode?: number): Promise<void>;
}

export interface NoiseSuppressionSwitches {
  aiNoiseSuppression: boolean;
  noiseSuppression: boolean;
  echoCancellation: boolean;
  autoGainControl: boolean;
}

export interface AudioSettings {
  noiseSuppression: NoiseSuppressionSwitches;
  iceServers: RTCIceServer[];
}

/** The sound and device choices of the settings at the moment a call is made. */
export interface CallAudioChoice {
  audioSettings: AudioSettings;
  /** Address of the ringtone's sound. */
  ringtone: string;
  isRingtoneMuted: boolean;
  inputDevice: AudioDevice | null;
  outputDevice: AudioDevice | null;
  additionalOutputDevice: AudioDevice | null;
}

export interface CallModelEvents {
  /** After every change that a screen may show. */
  onStateChange: () => void;
  /** Exactly once, also when a step of the shut-down fails. */
  onShutdown: () => void;
  /** Failures of operations that nobody awaits. */
  onCallError: (error: CallError) => void;
}

/** One live call. It runs in the engine; screens only look at it and press its buttons. */
export interface CallModel
  extends EventEmitter<CallModelEvents>,
    Omit<CallActionsInfo, 'isMuted' | 'recordingState' | 'dtmf' | 'getStats'> {
  readonly id: string;
  readonly inboxEventIdentifier: CallEventIdentifier;
  getState(): CallModelState;
  getCallInfo(): CallInfo;
  getInitialParticipant(): CallParticipant;
  getActionsInfo(): CallActionsInfo;
  getEngine(): CallEngineId;
  getDeviceId(): string;
  getAudioMedia(): HTMLAudioElement | null;
  /** Makes an incoming call ring. */
  prepareIncomingCall(): Promise<void>;
  accept(): Promise<void>;
  reject(reason: RejectionReason): Promise<void>;
  /** Never fails. */
  terminate(): Promise<void>;
  onAcceptedEvent(acceptedElsewhere: boolean): Promise<void>;
  onTerminatedEvent(event: { timestamp: number; reason?: KelmTerminationReason }): Promise<void>;
  /** An empty id means that no device is chosen. */
  changeInputDevice(deviceId: string): Promise<void>;
  changeOutputDevice(deviceId: string): Promise<void>;
  isInvalidState(next: CallModelState): boolean;
  setState(state: CallModelState): void;
  startIdleTimeout(): void;
  /** May be called again; releases everything once. */
  shutdown(): Promise<void>;
  sendReport(): Promise<void>;
}

export interface CreateCallModelOptions {
  callEvent: CallEvent;
  inboxEventIdentifier: CallEventIdentifier;
  user: CallUser;
  flags: RootState['featureFlags'];
  audio: CallAudioChoice;
  sessionManager: SessionManager;
  /** The pending invitation of an incoming SIP call. */
  sipSession?: Invitation;
}

/** The capture request for a microphone; the noise switches ride along in its audio part. */
export interface AudioCaptureConstraints {
  audio: MediaTrackConstraints & Partial<NoiseSuppressionSwitches>;
  video: false;
}

export interface CallEngine {
  readonly kind: CallEngineKind;
  createSessionManager(callbacks: SessionManagerCallbacks): SessionManager;
  createCallModel(options: CreateCallModelOptions): CallModel;
  /** Resolves once the call is placed; fails with a `CallError`. */
  dial(
    sessionManager: SessionManager,
    callModel: CallModel,
    callEvent: CallEvent,
    constraints: AudioCaptureConstraints,
  ): Promise<void>;
  resolvePhone(preferredPhoneId?: string): { callerId: string; phoneId: string };
  /** What the PBX calls this app, in the given call if there is one. */
  resolveDeviceId(sessionManager: SessionManager, callModel?: CallModel): string;
  createCallId(): string;
  createSessionId(): string;
}

export interface DialParams {
  toNumber: string;
  targetContact?: ContactRecord | null;
  /** A phone of the server-side engine, or the sender number on the SIP engine. */
  preferredPhoneId?: string;
  channelId?: string;
  callStartingPoint?: string;
  callTrigger?: string;
}

/** An incoming call that still rings after this time ends by itself. */
export const IDLE_TIMEOUT_MS = 180_000;
