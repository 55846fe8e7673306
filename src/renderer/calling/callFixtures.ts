/*
 * Builds ready-made calls, participants and contacts whose actions do nothing, so that views can
 * be rendered without telephony. Each builder fills in defaults and spreads the caller's changes
 * over them, so a caller names only what differs. The participant builders feed the call builder,
 * and all times derive from one instant taken when the module loads.
 */
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { createPhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import type { CallParticipantView, CallView } from '@/renderer/telephony/react';
import { defaultCallControls, RecordingState } from '@/renderer/telephony/vocabulary';

/** Calls for tests and for the gallery. */

const createContact = (id: string, name: string, organization: string): ContactRecord => ({
  id: `PARLONA_${id}`,
  source: 'PARLONA',
  name,
  firstName: null,
  lastName: null,
  organization,
  email: null,
  avatarUrl: null,
  contactUrl: 'https://crm.example/contacts/1',
  phoneNumbers: [createPhoneNumberEntry('+492214710284', 'DE')],
  relatesTo: [],
});

export const marlene = createContact('1', 'Marlene Voss', 'Voss & Tal Architekten');
const benjamin = createContact('2', 'Dr. Benjamin Großkreutz-Hohenfels', 'Praxis am Stadtgarten Wuppertal');

/**
 * Read once, so times stay comparable between fixtures: the default party was established 492
 * seconds (8:12) before the call's own establishedAt, the target 37 seconds before it.
 */
const now = Date.now();

export const createParty = (changes: Partial<CallParticipantView> = {}): CallParticipantView => ({
  role: 'INITIAL',
  phoneNumber: '+492214710284',
  joinedAt: now,
  establishedAt: now - 492_000,
  leftAt: null,
  isActiveLine: true,
  contact: marlene,
  ...changes,
});

/**
 * The caller's changes come last, so they can still replace the role or contact set here.
 */
export const createTarget = (changes: Partial<CallParticipantView> = {}) =>
  createParty({ role: 'TARGET', contact: benjamin, establishedAt: now - 37_000, ...changes });

/**
 * Actions are partial in their own right, so overriding one of them keeps the defaults of the
 * rest.
 */
export type CallChanges = Partial<Omit<CallView, 'actions'>> & { actions?: Partial<CallView['actions']> };

/** A running call with Marlene, unless changed. */
export function createCall({
  participants = [createParty()],
  actions,
  ...changes
}: CallChanges = {}): CallView {
  // Stands in for the promise-returning members, which thus share one function. Pass your own
  // function to tell their calls apart or to let one fail.
  const succeed = async () => {};
  return {
    id: 'call',
    state: 'Established',
    direction: 'OUTGOING',
    onPhoneNumber: '+494066969100',
    channelId: 'service',
    inboxEventIdentifier: { accountId: '1', channelId: 'service', docId: 'session' },
    terminationReason: null,
    establishedAt: now,
    terminatedAt: null,
    createdAt: now,
    phoneId: 'phone',
    engine: 'zel',
    participants,
    initialParticipant: participants[0]!,
    allowedActions: defaultCallControls,
    aiProcessingPaused: false,
    accept: succeed,
    terminate: succeed,
    reject: succeed,
    ...changes,
    actions: {
      isMuted: false,
      recordingState: RecordingState.NoRecording,
      dtmf: '',
      hold: succeed,
      unhold: succeed,
      toggleMute: () => {},
      sendDTMF: () => {},
      startRecording: succeed,
      stopRecording: succeed,
      getStats: async () => null,
      startConference: succeed,
      switchParticipants: succeed,
      stopWarmTransfer: succeed,
      startWarmTransfer: succeed,
      toggleAiProcessing: succeed,
      ...actions,
    },
  };
}
