/*
 * Checks how typed values become credentials, when a consent page may still be opened, and which
 * refusal a disconnect forgives. The first test needs no set-up; the other two configure the
 * client and stub fetch, so that a request runs through the platform service before its outcome is
 * judged. Both take their global stubs back when they finish.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  configureDorixClient,
  type IntegrationConfigValue,
  type SupportedIntegration,
} from '@/renderer/data';
import {
  buildIntegrationCredentials,
  type ConfigValues,
  connectIntegration,
  disconnectIntegration,
} from './integrationConnection';

// A string as the outcome is the expected error message, an object the exact result. The first row
// lists the key before the user name and still expects 'u:k', so the order in the configuration
// must not matter.
test.each<[IntegrationConfigValue[], ConfigValues, object | string]>([
  [['key', 'username'], { username: 'u', key: 'k' }, { key: 'u:k', url: '' }],
  [['url', 'key'], { url: 'crm.example', key: 'k' }, { key: 'k', url: 'crm.example' }],
  [['url'], { url: 'https://crm.example' }, { key: '', url: 'https://crm.example' }],
  [['url', 'key'], { url: 'http://crm.example', key: 'k' }, 'Please enter a valid URL'],
  [['key', 'username'], { key: 'k' }, 'Missing Input'],
])('asked for %j and given %j', (configurationValues, values, outcome) => {
  // Left uncalled, because toThrow has to make the call itself to catch the error.
  const build = () => buildIntegrationCredentials({ configurationValues }, values);
  if (typeof outcome === 'string') expect(build).toThrow(outcome);
  else expect(build()).toEqual(outcome);
});

test('a consent page that comes too late for the browser to open it is told as a failure', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const open = vi.fn();
  const userActivation = { isActive: true };
  vi.stubGlobal('open', open);
  vi.stubGlobal('navigator', { userActivation });
  vi.stubGlobal('fetch', async () => Response.json({ url: 'https://crm.example/consent' }));
  configureDorixClient({ baseUrl: 'https://platform.test', headers: async () => ({}) });
  const crm = { name: 'ZOHO', displayName: 'Zoho', isOAuth: true, configurationValues: [] as string[] };
  const connect = () => connectIntegration(crm as SupportedIntegration, {}, 'DE');

  await connect();
  expect(open).toHaveBeenCalledOnce();
  // The second attempt still gets its address, but the click's activation is over by then, so the
  // count of opened windows has to stay at one.
  userActivation.isActive = false;
  await expect(connect()).rejects.toThrow('Could not connect to Zoho. Please try again.');
  expect(open).toHaveBeenCalledOnce();
});

test('a CRM that another window has just disconnected counts as disconnected', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  const answerWith = (translationKey: string) => {
    const problem = { type: 'about:blank', title: 'Refused', detail: 'Refused', translationKey };
    vi.stubGlobal('fetch', async () => Response.json(problem, { status: 400 }));
  };
  configureDorixClient({
    baseUrl: 'https://platform.test',
    headers: async () => ({}),
    // Both refusals reach the code under test with the message 'Refused', so only the cause can
    // tell them apart.
    onError: (cause) => Promise.reject(new Error('Refused', { cause })),
  });
  answerWith('INTEGRATION_NOT_CONNECTED');
  await disconnectIntegration('ZOHO');
  answerWith('BRIDGE_ERROR');
  await expect(disconnectIntegration('ZOHO')).rejects.toThrow('Refused');
});
