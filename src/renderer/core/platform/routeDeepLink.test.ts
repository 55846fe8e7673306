/*
 * Checks `routeDeepLink` from the outside: a link goes in, and the handler calls it causes are
 * compared as a list. The first table holds links that are followed, with the calls expected for
 * each, and the second holds links that must cause no call at all. Both run against the login
 * address of the build settings, so they hold for whichever server is configured.
 */
import { expect, test } from 'vitest';
import { getBuildSettings } from '@/renderer/data';
import { routeDeepLink } from './routeDeepLink';

const login = getBuildSettings().VITE_LOGIN_BASE_URL;
const magicLink = (address: string) => `parlona:magicLink/${encodeURIComponent(address)}`;

/**
 * Records each handler call as its name and arguments, in order, so a `showWindow` that came after
 * its dialog would fail the test. `onIntegrationConnected` is left out, which also shows that a
 * handler may be missing.
 */
function follow(address: string) {
  const followed: unknown[] = [];
  const note =
    (name: string) =>
    (...args: unknown[]) =>
      followed.push([name, ...args]);
  routeDeepLink(address, {
    onCall: note('call'),
    onAcceptCall: note('accept'),
    onRejectCall: note('reject'),
    onDialog: note('dialog'),
    onMagicLink: note('magicLink'),
    showWindow: note('showWindow'),
  });
  return followed;
}

test.each<[string, ...unknown[]]>([
  ['tel:+494066969100', ['call', '+494066969100']],
  ['tel:+49-40-66969100;ext=5', ['call', '+49-40-66969100']],
  ['parlona:call/%2B49%2040%2066969100', ['call', '+49 40 66969100']],
  ['tavix://call/040123/', ['call', '040123']],
  ['parlona:acceptCall/a1-b2@pbx', ['accept', 'a1-b2@pbx']],
  ['parlona:rejectCall/a1', ['reject', 'a1']],
  ['parlona:open/settings', ['showWindow'], ['dialog', { type: 'settings' }]],
  ['parlona:open/settings/audio', ['showWindow'], ['dialog', { type: 'settings', subPath: 'audio' }]],
  ['parlona:open/intro', ['showWindow'], ['dialog', { type: 'intro', params: { announcements: 'new' } }]],
  [
    'parlona:integrationConnected/HUBSPOT',
    ['dialog', { type: 'settings', subPath: 'integrations/HUBSPOT/detail' }],
  ],
  [magicLink(`${login}/auth?login_token=1`), ['magicLink', `${login}/auth?login_token=1`]],
])('%s is followed', (address, ...expected) => {
  expect(follow(address)).toEqual(expected);
});

// The code encoded twice is decoded once by the router, to `%2A21%2A0123%23`, and again by
// `parseOutsideNumber`, to `*21*0123#`, which the number pattern refuses.
test.each([
  ['a service code', 'tel:**21*0123%23'],
  ['a service code encoded twice', 'tel:%252A21%252A0123%2523'],
  ['a line break', 'tel:1%0D%0A2'],
  ['no number', 'parlona:call/hello'],
  ['a script', 'parlona:open/settings/..%2F..%2Fx'],
  ['another scheme', 'http://example.com/call/123'],
  ['a sign-in link to another server', magicLink('https://login.example.com/auth')],
  ['a sign-in link to a server with a like name', magicLink(`${login}.example.com/auth`)],
  ['a sign-in link that leaves the login server', magicLink(`${login}/../auth`)],
  ['a sign-in link with a script', magicLink('javascript:alert(1)')],
  ['a broken encoding', 'parlona:call/%E0%A4%A'],
])('%s is refused', (_name, address) => {
  expect(follow(address)).toEqual([]);
});
