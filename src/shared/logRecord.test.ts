import { expect, test } from 'vitest';
import { createLogRecord } from './logRecord';

const log = (...args: unknown[]) =>
  createLogRecord({ process: 'renderer', tag: 'app', level: 'info', args, context: { sessionId: 's1' } });

const SECRET = 'hunter2-Zx9';

test.each<[string, ...unknown[]]>([
  ['in a field', 'Extension', { username: 'x1', password: SECRET, nested: [{ accessToken: SECRET }] }],
  ['in a map', new Map([['refresh_token', SECRET]])],
  ['in an address', `GET https://x.example/?code=${SECRET}&scope=a`],
  ['in a user part', `connect wss://anna:${SECRET}@sip.example`],
  ['in a header', `Authorization: Digest username="x", response="${SECRET}"\r\nVia: y`],
  ['as a bearer', { headers: [`Bearer ${SECRET}`] }],
  ['in JSON text', `{"sipCredentials":{"username":"x1","password":"${SECRET}"}}`],
  ['in an error', new Error(`Refused token=${SECRET}`)],
  ['as a web token', `eyJhbGciOi.${SECRET}.c2ln`],
])('a secret %s never reaches the log', (_place, ...args) => {
  expect(JSON.stringify(log(...args))).not.toContain(SECRET);
});

test('what is no secret stays readable', () => {
  const error = Object.assign(new Error('Dial failed'), { name: 'CallError' });
  const circular: Record<string, unknown> = { code: 'DIAL_FAILED', state: 'Ringing' };
  circular.self = circular;
  expect(log('Refreshing the access token for api', circular, error)).toMatchObject({
    msg: 'Refreshing the access token for api',
    sessionId: 's1',
    data: [{ code: 'DIAL_FAILED', state: 'Ringing', self: '[circular]' }],
    error: { name: 'CallError', message: 'Dial failed' },
  });
});
