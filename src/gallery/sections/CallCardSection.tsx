/*
 * Renders one call card for each stage a call can be in, from ringing through transfer and
 * conference to its end. The calls are built once, when the module loads, from shared fixtures
 * plus the small overrides below. While rendering, each call is passed to the card together with
 * the overlay state computed from it, so the two agree. The component also puts a channel into the
 * store, which the forwarded call refers to by id.
 */
import { useEffect } from 'react';
import { createCall, createParty, marlene, createTarget as target } from '@/renderer/calling/callFixtures';
import { CallCard } from '@/renderer/calling/overlay/CallCard';
import { getCallOverlayState } from '@/renderer/calling/overlay/callOverlayState';
import { type CurrentUser, CurrentUserContext, loadChannels, useAppDispatch } from '@/renderer/store';
import type { CallParticipantView, CallView } from '@/renderer/telephony/react';
import {
  conciergeCallControls,
  conferenceCallControls,
  RecordingState,
  transferCallControls,
} from '@/renderer/telephony/vocabulary';
import { Section } from '../Section';
import styles from './CallCardSection.module.css';
import portrait from './portrait.svg';

/**
 * Applies to the cards alone, since the nearest provider wins over the user set further up. It is
 * a partial object behind a cast, so whatever a card reads from the user beyond these members is
 * undefined.
 */
const user = {
  id: 'gallery',
  webUserId: 'w1',
  hasCallSummary: true,
  getPhoneNumberRegion: () => 'DE',
  getPlan: () => ({ id: 'TEST' }),
} as CurrentUser;

/**
 * The first ringing call names this channel through channel.id, so the two stay linked if the id
 * changes.
 */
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

/**
 * Changes are spread last and replace whole fields. Passing contact: null therefore removes the
 * contact along with its portrait, while party() keeps both.
 */
const party = (changes: Partial<CallParticipantView> = {}) =>
  createParty({ contact: { ...marlene, avatarUrl: portrait }, ...changes });
const transfer = { transferId: '1', type: 'zel' } as const;
const ringing = { state: 'Ringing', direction: 'INCOMING' } as const;
const unanswered = { establishedAt: null };
/**
 * Builds on unanswered: party({ ...unknown, phoneNumber: 'anonymous' }) has no time of answer, no
 * contact, and 'anonymous' as its number.
 */
const unknown = { ...unanswered, contact: null };

/**
 * Titles double as React keys and must be unique. In the transfer entries, isActiveLine tells who
 * is being spoken to: it is false for the first party while talking to the target, and false for
 * the target once back with the first party. The leaving time of the ended call is the moment the
 * module loaded, not that of a render.
 */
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
  ['Ended', createCall({ state: 'Terminated', participants: [party({ leftAt: Date.now() })] })],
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
  // Effects run after the first render, so the cards are drawn once before the channel is in the
  // store. With dispatch as the only dependency, re-renders don't load it again.
  useEffect(() => {
    dispatch(loadChannels({ channels: [channel], hasContactCenterAnalytics: false }));
  }, [dispatch]);
  return (
    <CurrentUserContext value={user}>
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
    </CurrentUserContext>
  );
}
