import { matchPath } from 'react-router';
import { isAnonymousNumber } from '../numbers/phoneNumbers';

/** Stands in a route for the id of the user's personal channel. */
export const PERSONAL_CHANNEL_ROUTE_ID = 'private';

/** A "+" is legal in a path and keeps phone numbers readable there. */
const segment = (value: string) => encodeURIComponent(value).replaceAll('%2B', '+');

const main = '/main';
const channel = (channelId: string) => `${main}/channels/${segment(channelId)}`;
const inbox = (channelId: string) => `${channel(channelId)}/inbox`;

/** The routes of the signed-in app. */
export const routePaths = {
  setup: '/setup',
  setupStart: '/setup/start',
  setupAudio: '/setup/audio-settings',
  setupIntegrations: '/setup/integrations',
  audioSetup: '/audio-setup',
  main,
  contacts: `${main}/contacts`,
  statistics: `${main}/statistics`,
  aiAssistant: `${main}/ai-assistant`,
  personalChannel: channel(PERSONAL_CHANNEL_ROUTE_ID),
  channel,
  channelTab: (channelId: string, tab: string) => `${channel(channelId)}/${tab}`,
  inbox,
  contactThread: (channelId: string, contactId: string) =>
    `${inbox(channelId)}/contact/${segment(contactId)}`,
  numberThread: (channelId: string, number: string) => `${inbox(channelId)}/number/${segment(number)}`,
  anonymousThread: (channelId: string, eventId: string) =>
    `${inbox(channelId)}/anonymous/${segment(eventId)}`,
};

/** The route of the thread that a call belongs to. Anonymous calls have a thread each. */
export function inboxEventPath(
  channelId: string,
  eventId: string,
  number: string,
  contactId?: string | null,
  query?: URLSearchParams,
): string {
  const thread =
    !number || isAnonymousNumber(number)
      ? routePaths.anonymousThread(channelId, eventId)
      : contactId
        ? routePaths.contactThread(channelId, contactId)
        : routePaths.numberThread(channelId, number);
  return query ? `${thread}?${query}` : thread;
}

function decodeSegment(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    // A link from outside may hold a stray "%".
    return text;
  }
}

/** The channel that a path lies in: its id, or `PERSONAL_CHANNEL_ROUTE_ID`. */
export function getRouteChannelId(path: string): string | undefined {
  const id = matchPath(`${main}/channels/:id/*`, path)?.params.id;
  return id && decodeSegment(id);
}

const THREAD_KINDS = ['contact', 'number', 'anonymous'] as const;

/** `id` is the contact's id, the number, or the id of the anonymous call's event. */
export type RouteThread = { kind: (typeof THREAD_KINDS)[number]; id: string };

/** The inbox thread that a path opens. */
export function getRouteThread(path: string): RouteThread | undefined {
  const params = matchPath(`${main}/channels/:channelId/inbox/:kind/:id/*`, path)?.params;
  const kind = THREAD_KINDS.find((each) => each === params?.kind);
  return kind && params?.id ? { kind, id: decodeSegment(params.id) } : undefined;
}

const CONTACT_WRITING_PATH = new RegExp(`${routePaths.contacts}/(create|\\d+/edit|add-to/\\d+)`);

export const isContactWritingPath = (path: string): boolean => CONTACT_WRITING_PATH.test(path);
