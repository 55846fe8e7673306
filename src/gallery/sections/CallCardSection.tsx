import { useEffect } from 'react';
import { CallCard } from '@/renderer/calling/overlay/CallCard';
import { getCallOverlayState } from '@/renderer/calling/overlay/callOverlayState';
import type { ContactRecord } from '@/renderer/contacts/contactRecord';
import { createPhoneNumberEntry } from '@/renderer/contacts/phoneNumbers';
import { type CurrentUser, CurrentUserContext } from '@/renderer/core/session';
import { loadChannels, useAppDispatch } from '@/renderer/store';
import type { CallParticipantView, CallView } from '@/renderer/telephony/react';
import {
  conciergeCallControls,
  conferenceCallControls,
  defaultCallControls,
  RecordingState,
  transferCallControls,
} from '@/renderer/telephony/vocabulary';
import { Section } from '../Section';
import styles from './CallCardSection.module.css';
import portrait from './portrait.svg';

const user = {
  id: 'gallery',
  webUserId: 'w1',
  hasCallSummary: true,
  getPhoneNumberRegion: () => 'DE',
  getPlan: () => ({ id: 'TEST' }),
} as CurrentUser;

const channel = {
  id: 'service',
  type: 'acd' as const,
  channelType: 'shared' as const,
  name: 'Kundenservice',
  icon: '🛎️',
  phoneNumbers: ['+494066969100'],
  members: [],
  unresolvedCalls: 0,
  followUpTime: 0,
};

const createContact = (id: string, name: string, organization: string, avatarUrl: string | null = null) =>
  ({
    id: `PARLONA_${id}`,
    source: 'PARLONA',
    name,
    organization,
    avatarUrl,
    contactUrl: 'https://crm.example/contacts/1',
    phoneNumbers: [createPhoneNumberEntry('+492214710284', 'DE')],
  }) as unknown as ContactRecord;
const marlene = createContact('1', 'Marlene Voss', 'Voss & Tal Architekten', portrait);
const benjamin = createContact('2', 'Dr. Benjamin Großkreutz-Hohenfels', 'Praxis am Stadtgarten Wuppertal');

const now = Date.now();
const party = (changes: Partial<CallParticipantView> = {}): CallParticipantView => ({
  role: 'INITIAL',
  phoneNumber: '+492214710284',
  joinedAt: now,
  establishedAt: now - 492_000,
  leftAt: null,
  isActiveLine: true,
  contact: marlene,
  ...changes,
});
const target = (changes: Partial<CallParticipantView> = {}) =>
  party({ role: 'TARGET', contact: benjamin, establishedAt: now - 37_000, ...changes });

type Changes = Partial<Omit<CallView, 'actions'>> & { actions?: Partial<CallView['actions']> };

function createCall({ participants = [party()], actions, ...changes }: Changes = {}): CallView {
  const finish = async () => {};
  return {
    id: 'call',
    state: 'Established',
    direction: 'OUTGOING',
    onPhoneNumber: '+494066969100',
    channelId: channel.id,
    inboxEventIdentifier: { accountId: '1', channelId: channel.id, docId: 'session' },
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
    accept: finish,
    terminate: finish,
    reject: finish,
    ...changes,
    actions: {
      isMuted: false,
      recordingState: RecordingState.NoRecording,
      dtmf: '',
      hold: finish,
      unhold: finish,
      toggleMute: () => {},
      sendDTMF: () => {},
      startRecording: finish,
      stopRecording: finish,
      getStats: async () => null,
      startConference: finish,
      switchParticipants: finish,
      stopWarmTransfer: finish,
      startWarmTransfer: finish,
      toggleAiProcessing: finish,
      ...actions,
    },
  };
}

const transfer = { transferId: '1', type: 'zel' } as const;
const ringing = { state: 'Ringing', direction: 'INCOMING' } as const;
const unanswered = { establishedAt: null };
const unknown = { ...unanswered, contact: null };

const calls: [title: string, call: CallView][] = [
  [
    'Ringing, forwarded',
    createCall({
      ...ringing,
      participants: [party(unanswered)],
      incomingCallSource: { type: 'forwarding', channelId: channel.id },
    }),
  ],
  [
    'Ringing, handed over from a private channel',
    createCall({
      ...ringing,
      participants: [party(unanswered), target({ ...unanswered, role: 'CONCIERGE' })],
      incomingCallSource: { type: 'transfer' },
    }),
  ],
  [
    'Ringing, anonymous',
    createCall({ ...ringing, participants: [party({ ...unknown, phoneNumber: 'anonymous' })] }),
  ],
  ['Dialling a number', createCall({ state: 'Initial', participants: [party(unknown)] })],
  ['Dialling a contact', createCall({ state: 'Ringing', participants: [party(unanswered)] })],
  ['Talking', createCall()],
  [
    'Muted, recording',
    createCall({ actions: { isMuted: true, recordingState: RecordingState.Recording }, engine: 'classic' }),
  ],
  [
    'On hold, recording stopped',
    createCall({
      participants: [party({ isActiveLine: false })],
      actions: { recordingState: RecordingState.StoppedRecording },
    }),
  ],
  [
    'Reaching the target of a transfer',
    createCall({
      state: 'WarmTransferIniated',
      transfer,
      participants: [party({ isActiveLine: false }), target({ ...unknown, phoneNumber: '+4915112345678' })],
      allowedActions: transferCallControls,
    }),
  ],
  [
    'Talking to the target',
    createCall({
      state: 'WarmTransferIniated',
      transfer,
      participants: [party({ isActiveLine: false }), target()],
      allowedActions: conciergeCallControls,
      aiProcessingPaused: true,
    }),
  ],
  [
    'Back with the first party',
    createCall({
      state: 'WarmTransferIniated',
      transfer,
      participants: [party(), target({ isActiveLine: false })],
      allowedActions: conciergeCallControls,
    }),
  ],
  [
    'Conference',
    createCall({
      state: 'ConferenceConnected',
      transfer,
      participants: [party(), target()],
      allowedActions: conferenceCallControls,
    }),
  ],
  ['Ended', createCall({ state: 'Terminated', participants: [party({ leftAt: now })] })],
  [
    'Not reached',
    createCall({ state: 'Terminated', terminationReason: 'BUSY_HERE', participants: [party(unknown)] }),
  ],
  ['Continued elsewhere', createCall({ state: 'ContinuedElsewhere' })],
  ['Handed over', createCall({ state: 'TransferConnected', participants: [party(), target()] })],
];

/** The call card in every situation. */
export function CallCardSection() {
  const dispatch = useAppDispatch();
  useEffect(() => {
    dispatch(loadChannels({ channels: [channel], hasContactCenterAnalytics: false }));
  }, [dispatch]);
  return (
    <CurrentUserContext value={user}>
      <div className={styles.all}>
        <Section title="Call card">
          <div className={styles.calls}>
            {calls.map(([title, call]) => (
              <figure key={title}>
                <figcaption className={styles.title}>{title}</figcaption>
                <CallCard call={call} overlayState={getCallOverlayState(call)} />
              </figure>
            ))}
          </div>
        </Section>
      </div>
    </CurrentUserContext>
  );
}
