/*
 * Sends broken, oversized and unauthorised input over raw sockets, HTTP, WebSockets and document
 * writes, and checks that each is refused without harm to the service. Lena's client and one
 * without a login share a service, while the tests about starting and ending run their own.
 * `sendRaw` is there for requests that a normal client wouldn't send, `openSocket` for the SIP and
 * push connections. Many cases check more than the refusal, for example that nothing was stored or
 * that the service still answers.
 */
import { createHash, randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import WebSocket from 'ws';
import type { Service } from '@/service';
import { Client, DOCUMENTS, LISTEN, loginAddress, queryOf, startBareService } from './Client';
import { fillIn, idsOf, listRoutes } from './everyRoute';

// An error that would end the service is an unhandled one here, which fails the run.
let service: Service;
let lena: Client;
let stranger: Client;
beforeAll(async () => {
  service = await startBareService();
  lena = await Client.signIn(service, 'lena-brandt');
  stranger = new Client(service.url);
});
afterAll(() => service.close());

/**
 * Valid JSON of 120,001 characters, so what gets it refused is its depth, 20,000 objects within
 * each other, and neither its syntax nor the limit on size.
 */
const DEEP = `${'{"a":'.repeat(20_000)}1${'}'.repeat(20_000)}`;

/**
 * Writes the text as it is, because an HTTP client would tidy up or reject such addresses and
 * headers itself. The status is the second word of the first line, so `HTTP/1.1 404 Not Found`
 * gives 404.
 */
async function sendRaw(port: number, text: string, { staysOpen = false } = {}): Promise<number> {
  const socket = connect(port, '127.0.0.1');
  socket.write(text);
  const [answer] = await once(socket, 'data');
  if (!staysOpen) socket.destroy();
  return Number(String(answer).split(' ')[1]);
}

/**
 * Ends with an empty line, which completes the head. The service can answer without waiting for
 * more.
 */
const head = (line: string, ...headers: string[]) =>
  `${[`${line} HTTP/1.1`, ...headers].join('\r\n')}\r\n\r\n`;
const HOST = 'Host: localhost';
const UPGRADE = [
  'Connection: Upgrade',
  'Upgrade: websocket',
  'Sec-WebSocket-Version: 13',
  'Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==',
];

test.each([
  ['a socket to //', head('GET //', HOST, ...UPGRADE), 404],
  ['a request to //', head('GET //', HOST), 404],
  ['an address that is no path', head('GET http://[', HOST), 400],
  ['a broken escape', head('GET /content/portraits/%E0%A4%A', HOST), 404],
  ['a foreign host', head('GET /gateway/health', 'Host: evil.example'), 403],
  ['a socket to a foreign host', head('GET /sip', 'Host: localhost.evil.example', ...UPGRADE), 403],
  [
    'a SIP socket from a foreign page',
    head('GET /sip', HOST, 'Origin: https://evil.example', ...UPGRADE),
    403,
  ],
  [
    'a push socket from another local page',
    head('GET /app/key', HOST, 'Origin: http://localhost:1', ...UPGRADE),
    403,
  ],
  ['a large body, before it is sent', head('POST /gateway/feedback', HOST, 'Content-Length: 30000000'), 401],
])('%s is refused', async (_, text, status) => {
  // The large body is only announced and never sent. If the service waited for it before checking
  // the login, no answer would come and the test would time out.
  expect(await sendRaw(service.port, text)).toBe(status);
});

test.each([
  ['count=Infinity', `POST ${LISTEN}`, 'count=Infinity', 400, 'Not a count'],
  ['a huge count', `POST ${LISTEN}`, 'count=1e15', 400, 'Not a count'],
  ['a body over the limit', 'POST /gateway/feedback', 'x'.repeat(2e6), 413, 'More than'],
  ['half a JSON text', 'POST /gateway/feedback', '{"a":', 400, 'Not valid JSON'],
  ['endless nesting', 'POST /gateway/feedback', DEEP, 400, 'Nested too deeply'],
  [
    'a field of the wrong kind',
    'PUT /api/v3/users/w101/presence/activities/dnd',
    { value: 1 },
    400,
    'at value',
  ],
  ['a query of the wrong kind', 'GET /pendrel/contacts.list?limit=many', undefined, 400, 'at limit'],
  ['an endless row of keys', 'POST /gateway/call/c/dtmf', { sequence: '*4'.repeat(100) }, 400, 'at sequence'],
  ['a path as an id', 'GET /api/v3/callwise-settings/a%2Fb', undefined, 400, 'Not an id'],
])('%s is refused with the reason', async (_, address, body, status, reason) => {
  const response = await lena.ask(address, body);
  // Status and text are compared together, so a failure shows the reason that came instead of a
  // bare number.
  expect([response.status, await response.text()]).toEqual([status, expect.stringContaining(reason)]);
});

test('no route answers without the login it needs, and none fails over what it is sent', async () => {
  const ids = idsOf(service, 'lena-brandt');
  // Gives the same odd text for whatever name is asked. As only reading is trapped, `key in
  // values` stays false, and `fillIn` leaves optional fields out with these values.
  const oddIds = ['%00', '__proto__', '%25'].map((odd) => new Proxy({}, { get: () => odd }));
  const wrong: string[] = [];
  for (const route of listRoutes(service)) {
    const [address, body] = fillIn(route, ids);
    if (route.needsLogin && (await stranger.ask(address, body)).status !== 401)
      wrong.push(`${address} is open`);
    // Covers an empty body, JSON that isn't an object, JSON that breaks off, and a key that could
    // reach an object's prototype. Reading requests take no body and skip these.
    const bodies = address.startsWith('GET') ? [] : ['', 'null', '[]', '"x"', '{', '{"__proto__":{"a":1}}'];
    const requests = [
      ...bodies.map((text) => [address, text] as const),
      ...oddIds.map((values) => fillIn(route, values)),
      [address.split('?')[0]!, body] as const,
    ];
    for (const [each, text] of requests) {
      // Any refusal in the 400s is fine here; only an error of the service itself counts. The
      // failures are collected, so that one run names every route concerned.
      if ((await lena.ask(each, text)).status >= 500)
        wrong.push(`${each} fails over ${JSON.stringify(text)}`);
    }
  }
  expect(wrong).toEqual([]);
});

async function openSocket(path: string) {
  // The origin is the service's own, as a foreign one would be refused before any message could be
  // sent.
  const socket = new WebSocket(service.url.replace('http', 'ws') + path, { origin: service.url });
  let heard = '';
  // Listens before the socket is open, so that no early message is lost. The messages are strung
  // together, which is enough to search them.
  socket.on('message', (text) => {
    heard += text;
  });
  await once(socket, 'open');
  onTestFinished(() => socket.terminate());
  return { socket, heard: () => heard };
}

/**
 * Every request gets a new branch and Call-ID, so none is taken for a repetition of an earlier
 * one. `more` holds whole header lines with their line ends; what is appended to the result
 * becomes the body.
 */
const sip = (method: string, more = '') =>
  `${method} sip:600@zel.parlona.test SIP/2.0\r\nVia: SIP/2.0/WS a.invalid;branch=z9hG4bK${randomUUID()}\r\nFrom: <sip:w101e0@a>;tag=1\r\n` +
  `To: <sip:w101e0@a>\r\nCall-ID: ${randomUUID()}\r\nCSeq: 1 ${method}\r\n${more}\r\n`;

test.each([
  ['/app/key', 'x', 'pusher:error'],
  ['/app/key', 'null', 'pusher:error'],
  ['/app/key', '{"event":"pusher:subscribe","data":{"channel":7}}', 'pusher:error'],
  ['/app/key', '{"event":"pusher:subscribe","data":{"channel":"private-beratung"}}', 'subscription_error'],
  ['/sip', sip('INVITE', 'Contact: <sip:a@a>\r\n'), '403'],
  ['/sip', sip('REGISTER', 'Authorization: Digest\r\n'), '401'],
  ['/sip', sip('DANCE'), '405'],
  ['/sip', `${sip('INVITE', 'Contact: <sip:a@a>\r\n')}m=audio without a type`, '415'],
])('%s answers message %$', async (path, message, answer) => {
  const { socket, heard } = await openSocket(path);
  socket.send(message);
  await expect.poll(heard).toContain(answer);
});

test.each([
  ['/sip', 'invalid UTF-8', Buffer.from([0xff, 0xfe])],
  ['/app/key', 'invalid UTF-8', Buffer.from([0xff, 0xfe])],
  ['/sip', 'a megabyte', Buffer.alloc(1e6, 'x')],
  ['/app/key', 'a megabyte', Buffer.alloc(1e6, 'x')],
])('%s ends the one socket that sends %s', async (path, _, bytes) => {
  const { socket } = await openSocket(path);
  // `binary: false` sends the bytes as a text message, which is what makes invalid UTF-8 an
  // offence. The empty listener is needed because Node throws an `error` event that nobody listens
  // to.
  socket.on('error', () => {}).send(bytes, { binary: false });
  await new Promise((resolve) => socket.on('close', resolve));
  // Another client gets its answer, so the damage ended with the one socket.
  expect((await stranger.ask('GET /gateway/health')).status).toBe(200);
});

test('a challenged INVITE needs the password, and one without usable audio is refused', async () => {
  const { socket, heard } = await openSocket('/sip');
  const md5 = (text: string) => createHash('md5').update(text).digest('hex');
  const ask = async (
    method: string,
    header = '',
    password = service.zelPbx.credentialsFor('w101').password,
  ) => {
    // Takes the latest nonce heard, as each challenge may bring a new one. Before the first
    // challenge there is none, which doesn't matter for requests sent without a digest.
    const nonce = [...heard().matchAll(/nonce="(\w+)"/g)].at(-1)?.[1];
    // The digest for `qop=auth`: the hash of user, realm and password, then nonce, count, client
    // nonce and qop, then the hash of method and address. The values must match those in the
    // header below, or the right password would fail too.
    const response = md5(
      `${md5(`w101e0:zel.parlona.test:${password}`)}:${nonce}:1:c:auth:${md5(`${method}:u`)}`,
    );
    const digest = `${header}: Digest username="w101e0", nonce="${nonce}", uri="u", nc=1, cnonce="c", qop=auth, response="${response}"\r\n`;
    // Only what arrives from here on is searched, otherwise the answer to the previous request
    // would be found again. The pattern passes over provisional answers such as 100.
    const before = heard().length;
    const readStatus = () => /SIP\/2.0 ([2-6]\d\d)/.exec(heard().slice(before))?.[1];
    socket.send(
      `${sip(method, `Contact: <sip:a@a>\r\nContent-Type: application/sdp\r\n${header && digest}`)}m=x`,
    );
    await expect.poll(readStatus).toBeDefined();
    return readStatus();
  };
  service.zelPbx.challengesInvites = 407;
  // The requests run one after another, and each builds on the answers before it. The 401 brings
  // the nonce for the second REGISTER and the 407 the one for the INVITEs. The last INVITE passes
  // the login and fails only over its body `m=x`, hence 488.
  expect([
    await ask('REGISTER'),
    await ask('REGISTER', 'Authorization'),
    await ask('INVITE'),
    await ask('INVITE', 'Proxy-Authorization', 'guessed'),
    await ask('INVITE', 'Proxy-Authorization'),
  ]).toEqual(['401', '200', '407', '403', '488']);
});

const name = `${DOCUMENTS}/users/lena-brandt/things/one`;

test.each([
  ['a field that is no value', { update: { name, fields: { a: 7 } } }],
  ['a value of two kinds', { update: { name, fields: { a: { stringValue: '', booleanValue: true } } } }],
  ['a time that is none', { update: { name, fields: { a: { timestampValue: 'soon' } } } }],
  ['a list with a hole', { update: { name, fields: { a: { arrayValue: { values: [null] } } } } }],
  ['an endless field path', { update: { name }, updateMask: { fieldPaths: ['`'.padEnd(2000, '\\`')] } }],
  [
    'a crowd of new elements',
    {
      update: { name },
      updateTransforms: [
        { fieldPath: 'a', appendMissingElements: { values: Array(2000).fill({ nullValue: null }) } },
      ],
    },
  ],
  ['an empty field path', { update: { name }, updateMask: { fieldPaths: [''] } }],
  ['the name of a collection', { update: { name: `${DOCUMENTS}/users/lena-brandt/things` } }],
  ['nothing to do', {}],
])('a write with %s is refused', async (_, write) => {
  expect((await lena.commit(write)).status).toBe(400);
  // A refused write must leave nothing behind, not even an empty document.
  expect(service.documents.list('users/lena-brandt/things')).toEqual([]);
});

test('a voicemail that claims to be years long is cut', async () => {
  const { channelId, eventId } = idsOf(service, 'lena-brandt');
  // At even one byte for each of the 1e9 units of duration, the file would be twenty times as
  // large as the 5e7 bytes allowed below.
  const visual = { status: 'processed', waveform: [], duration: 1e9 };
  const event = `Accounts/4712300/channels/${channelId}/inbox-events/${eventId}`;
  await lena.update(event, { documentation: { voicemail: { visual } } });
  const file = await lena.ask(`GET /api/v3/channel-files/recording/voicemail/${channelId}/${eventId}`);
  expect((await file.arrayBuffer()).byteLength).toBeLessThan(5e7);
});

test('a listener that fails ends alone, at its start or later', async () => {
  const { documents } = service;
  documents.update('users/lena-brandt', { assistantIds: ['agent'] });
  const where = { fieldFilter: { op: 'NEAR', field: { fieldPath: 'a' }, value: { nullValue: null } } };
  // The queries become targets 1 to 3 in this order. The first has an operator that doesn't exist
  // and fails at the start, the second loses its permission later, and the third has to outlive
  // both.
  const heard = await lena.listen(
    queryOf('users/lena-brandt/notes', { where }),
    queryOf('AssistantConfigs/agent/Results'),
    queryOf('users/lena-brandt/notes'),
  );
  // Waits until the third target is up to date, so that the changes below meet a running stream.
  await expect.poll(heard).toContain('"CURRENT","targetIds":[3]');
  // The permission goes before the new result is written, so the text must not reach her any more.
  documents.update('users/lena-brandt', { assistantIds: [] });
  documents.set('AssistantConfigs/agent/Results/1', { text: 'No longer hers' });
  documents.set('users/lena-brandt/notes/1', { a: 'Still hers' });

  await expect.poll(heard).toContain('Still hers');
  // `[^}]*` keeps the match within one `cause`, so the error can't be borrowed from another
  // target.
  expect(heard()).toMatch(/"targetIds":\[1\],"cause":[^}]*INVALID_ARGUMENT/);
  expect(heard()).toMatch(/"targetIds":\[2\],"cause":[^}]*PERMISSION_DENIED/);
  expect(heard()).not.toContain('No longer hers');
});

// `OWN` stands for the address of the service. A file is refused although it has the same origin,
// and so is a blob address, whose origin is that of the page inside it. The last row begins like
// the permitted address but goes on, so comparing only the beginning wouldn't do.
test.each([
  ['OWN/', 303],
  ['parlona://login-redirect', 303],
  ['OWN/v0/b/files/o/page.html', 400],
  ['blob:OWN/1', 400],
  ['parlona://login-redirect.evil/', 400],
])('a login that leads back to %s is answered with %i', async (target, status) => {
  const response = await stranger.ask(`GET ${loginAddress(target.replace('OWN', service.url))}`);
  expect(response.status).toBe(status);
});

test('only the own pages may read what is answered', async () => {
  const readAllowed = async (origin: string) =>
    (await lena.ask('GET /api/v2/numbers', undefined, { origin })).headers.get('access-control-allow-origin');
  // Both names of the local machine count as the service's own as long as the port is the same.
  // `localhost` with port 1 is another page and gets no header.
  const own = service.url.replace('localhost', '127.0.0.1');
  expect([await readAllowed(own), await readAllowed('http://localhost:1')]).toEqual([own, null]);
});

test('a push socket that has fallen silent keeps nobody waiting at the end', async () => {
  const ending = await startBareService();
  // The socket stays open but never answers anything, not even a request to close. `close` must
  // finish all the same, within the 25 seconds given to this test.
  const status = await sendRaw(ending.port, head('GET /app/key', HOST, ...UPGRADE), { staysOpen: true });
  expect(status).toBe(101);
  await ending.close();
}, 25_000);

test('a request that comes while the service starts is answered', async () => {
  // Listens on port 0 to be given a free port and lets go of it again, as the port must be known
  // before the service is up.
  const probe = createServer().listen(0);
  const { port } = probe.address() as AddressInfo;
  await once(probe.close(), 'close');
  // Deliberately not awaited, so that the requests below arrive during the start. The cleanup
  // waits for the start first, since only then is there something to close.
  const starting = startBareService({ port, frontEnd: 'live' });
  onTestFinished(async () => (await starting).close());
  // Tries again after a millisecond. As long as nobody listens on the port the connection is
  // refused, which counts as a failed try and not as the end of the test.
  await expect.poll(() => sendRaw(port, head('GET /gateway/health', HOST)), { interval: 1 }).toBe(200);
});
