/*
 * Writes finished calls into the service and leads a page to them, so that tests can look at a
 * call's details. A test passes its service to addCall, which stores one inbox event and returns
 * its id; threadEvent and openDetail then find that call in the page by the same id. The calls
 * come from CALLER, which is why they belong to the thread whose route CALLER_THREAD holds and
 * goTo can open.
 */
import type { Page } from 'playwright-core';
import type { Service } from '@/service';
import { getContacts } from '@/service/demo/contacts';

const ACCOUNT_ID = '4712300';
const CHANNEL_ID = 'beratung';
const CHANNEL_PATH = `Accounts/${ACCOUNT_ID}/channels/${CHANNEL_ID}`;

export const eventPath = (id: string) => `${CHANNEL_PATH}/inbox-events/${id}`;
export const callLogPath = (id: string) => `${CHANNEL_PATH}/call-logs/${id}`;

/** Somebody from a CRM that takes call logs. */
export const CALLER = getContacts(ACCOUNT_ID).find(
  ({ isTeam, phoneNumbers }) => !isTeam && phoneNumbers.length,
)!;

/**
 * Takes seconds and stores milliseconds: from 65 and to 75 become startTime 65000 and endTime
 * 75000.
 */
const talk = (speaker: number, from: number, to: number, text: string) => ({
  speaker,
  startTime: from * 1000,
  endTime: to * 1000,
  text,
});
const starter = (id: string, topic: string, description: string) => ({
  id,
  topic,
  description,
  pinned: false,
  dismissed: false,
});

/**
 * The ampersand, the unclosed angle bracket and the image tag are there on purpose: a view that
 * took these texts for HTML would show something other than the strings a test looks for.
 */
export const AI_RESULTS = {
  summary: {
    status: 'success',
    topics: ['Sample wall', 'Delivery'],
    text: 'One sample wall first & then the rest.',
    keyPoints: ['One sample wall first', 'Panels of <60 cm <img src="/tracker.png">'],
  },
  transcription: {
    status: 'success',
    items: [talk(1, 4, 34, 'Can we see one wall first?'), talk(0, 65, 75, 'Of course. Which colour?')],
  },
  actionItem: {
    status: 'success',
    items: [
      { id: 'a', text: 'Send two samples', checked: false },
      { id: 'b', text: 'Draw the wall', checked: false },
    ],
  },
  smallTalk: {
    status: 'success',
    items: [
      starter('a', 'Garden', 'Is building a greenhouse.'),
      starter('b', 'Holiday', 'Goes sailing in June.'),
    ],
  },
};

export const VOICEMAIL = {
  voicemail: {
    visual: { status: 'processed', waveform: [], duration: 40 },
    transcription: { status: 'processed', text: 'Please call me back.' },
  },
};

/**
 * Goes on counting across the tests of a file, so two calls in one service don't overwrite each
 * other.
 */
let callCount = 0;

/** Writes an answered call of 80 seconds that Lena took, newer than all before it. */
export function addCall(service: Service, documentation: object, fields: object = {}): string {
  const sessionId = `call-${++callCount}`;
  // The call starts 100 seconds ago, is answered 5 seconds later and ends after 85, which leaves
  // 80 seconds of talk and an end 15 seconds in the past.
  const startedAt = Date.now() - 100_000;
  // The extra fields are spread last and not merged in depth: a call object among them replaces
  // the whole call above, including its times and numbers.
  service.documents.set(eventPath(sessionId), {
    call: {
      sessionId,
      onPhoneNumber: '494066969100',
      remotePhoneNumber: CALLER.phoneNumbers[0]!.e164.replace('+', ''),
      startedAt: new Date(startedAt),
      establishedAt: new Date(startedAt + 5000),
      terminatedAt: new Date(startedAt + 85_000),
      terminatedReason: 'HANGUP',
      direction: 'INCOMING',
      state: 'FINISHED',
    },
    documentation,
    unresolved: false,
    owner: 'w101',
    ...fields,
  });
  return sessionId;
}

export const CALLER_THREAD = `channels/${CHANNEL_ID}/inbox/contact/${CALLER.source}_${CALLER.id}`;

/**
 * Only the hash changes, so the document stays loaded and the app has to follow by its own
 * routing.
 */
export const goTo = (page: Page, path: string) =>
  page.evaluate((hash) => location.assign(hash), `#/main/${path}`);

export const threadEvent = (page: Page, id: string) => page.locator(`[data-thread-event="${id}"]`);

/**
 * A click goes to the centre of an element by default; this one lands 12 pixels from the left and
 * top edges instead.
 */
export const openDetail = (page: Page, id: string) =>
  threadEvent(page, id)
    .locator('[role=button]')
    .first()
    .click({ position: { x: 12, y: 12 } });
