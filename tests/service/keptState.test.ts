/*
 * Changes a service's data through signed-in clients, ends the service, and starts another on the
 * same folder or a copy to see what survived. Where the second service takes the port of the
 * first, the clients go on asking with their earlier sign-in. A service that a test closes midway
 * comes from startBareService, while start is for one that may run until the test finishes. Other
 * tests cover folders already in use, damaged or unwritable files, and what the development server
 * gives out.
 */
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { type ServiceOptions, StateError } from '@/service';
import { OWNER_FILE, STATE_FILE } from '@/service/state';
import { Client, startBareService } from './Client';
import { fillIn, idsOf, listRoutes } from './everyRoute';

/**
 * Vitest runs these hooks in reverse order, so a service started after its folder was created is
 * closed before the folder is removed.
 */
function createFolder(parent = tmpdir()) {
  const folder = mkdtempSync(join(parent, 'parlona-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

async function start(options: ServiceOptions) {
  const service = await startBareService(options);
  onTestFinished(() => service.close());
  return service;
}

test('whatever a route has changed is still there after a restart', async () => {
  const keepIn = createFolder();
  const service = await startBareService({ keepIn });
  const lena = await Client.signIn(service, 'lena-brandt');
  const ids = idsOf(service, 'lena-brandt');
  const requests = listRoutes(service).map((route) => fillIn(route, ids));
  const readAll = async () => {
    const answers = new Map<string, string>();
    for (const [address] of requests.filter(([each]) => each.startsWith('GET'))) {
      answers.set(address, await (await lena.ask(address)).text());
    }
    return answers;
  };

  const before = await readAll();
  // The caret belongs to GET alone: "delete" is matched anywhere and in any case, so both DELETE
  // requests and routes with the word in their name are skipped.
  for (const request of requests.filter(([address]) => !/^GET|delete/i.test(address)))
    await lena.ask(...request);
  await lena.upload('user-assets/lena-brandt/a', 'A picture');
  await lena.update('users/lena-brandt', { firstName: 'Magdalena' });
  await lena.ask('POST /pendrel/users.integrations.create', { integrationName: 'ZOHO', key: 'a key' });
  // Two readings in a row sort out answers that differ each time they are asked for. An address
  // that gave x before and then y, y counts as changed; one that gave x, then y, z is dropped,
  // since it couldn't be compared after the restart either.
  const [after, again] = [await readAll(), await readAll()];
  const changed = [...after].filter(
    ([address, text]) => text !== before.get(address) && text === again.get(address),
  );
  // With an empty list of changes, the comparison after the restart would pass without proving
  // anything.
  expect(changed.map(([address]) => address).join()).toMatch(
    /blacklist.*language.*ai-webhooks.*contacts\.list/,
  );
  await service.close();

  const { documents } = await start({ keepIn, port: service.port });
  expect(Object.fromEntries(await readAll())).toMatchObject(Object.fromEntries(changed));
  const file = await lena.ask('GET /v0/b/files/o/user-assets%2Flena-brandt%2Fa?alt=media');
  expect(await file.text()).toBe('A picture');
  expect(documents.get('users/lena-brandt')).toMatchObject({ firstName: 'Magdalena' });
  // Its first synchronisation was still running, and nobody would finish it after the restart.
  expect(documents.get('users/lena-brandt/integrations/ZOHO')).toMatchObject({
    syncInfo: { state: 'FINISHED' },
  });
});

test('an end in the middle of things costs neither the running recording nor the presence', async () => {
  const keepIn = createFolder();
  const service = await startBareService({ keepIn });
  const lena = await Client.signIn(service, 'lena-brandt');
  const emily = await Client.signIn(service, 'emily-carter');
  const soon = new Date(Date.now() + 3_600_000);
  await lena.ask('PUT /api/v3/users/w101/presence/activities/follow-up', { validUntil: soon });
  await emily.update('users/emily-carter', { isDnd: true });
  const member = 'Accounts/4498100/channels/office/member-infos/w201';
  await expect.poll(() => service.documents.get(member)).toMatchObject({ dialedIn: false });
  await emily.ask('PUT /api/v3/users/w201/presence/channels/office/loggedIn', { value: true });
  const numbers = { phoneNumber: '600', senderPhoneNumber: '441174960201' };
  const ids = { clientId: 'c', callId: 'c', sessionId: 's', channelId: 'office' };
  await emily.ask('PUT /gateway/call', { ...numbers, ...ids });
  await emily.ask('POST /gateway/call/c/recording/start');
  await expect.poll(() => service.classicPbx.partnersOf('w201')[0]?.isAnswered).toBe(true);
  // This folder gets a copy of the state file taken while the service still runs, which is what a
  // kill would leave. The folder that the service itself uses sees an orderly close instead.
  const afterKill = createFolder();
  service.documents.update('Accounts/4712300/webusers/w102', { zelPbxStatus: 'BUSY' });
  // The file lags behind the documents, so each change has to be seen in it before the copy is
  // made.
  await expect
    .poll(() => readFileSync(join(keepIn, STATE_FILE)).includes('ESTABLISHED'), { timeout: 5000 })
    .toBe(true);
  service.documents.update('Accounts/4712300/channels/own-w101/inbox-events/cut-off', {
    documentation: { summary: { status: 'waiting' } },
  });
  await lena.ask('POST /pendrel/call-log-drafts.edit', {
    correlationAttributes: { sessionId: 'cut-off', channelId: 'own-w101' },
    integrationEntities: [{ id: 'deal', type: 'deals', source: 'HUBSPOT' }],
    readyToSend: true,
  });
  await expect.poll(() => readFileSync(join(keepIn, STATE_FILE)).includes('call-logs/cut-off')).toBe(true);
  // Only the state is copied, not the owner file, so the copy doesn't name the running service as
  // its owner.
  cpSync(join(keepIn, STATE_FILE), join(afterKill, STATE_FILE), { preserveTimestamps: true });
  await service.close();

  const { documents } = await start({ keepIn, port: service.port });
  // The expected value is a Date, so the time has to come back from the file as a Date and not as
  // text.
  expect(documents.get('Accounts/4712300/webusers/w101')).toMatchObject({ followUp: { validUntil: soon } });
  expect(documents.get(member)).toMatchObject({ dialedIn: true });
  expect((await emily.ask('GET /gateway/recording/office/s')).status).toBe(200);

  // Nobody could end the call of a service that was killed.
  const { documents: rescued, pendrel } = await start({ keepIn: afterKill });
  // The same recording could be fetched after the orderly close; here it is marked as failed,
  // because its end was never saved.
  expect(rescued.get('Accounts/4498100/channels/office/inbox-events/s')).toMatchObject({
    call: { state: 'FINISHED', terminatedAt: expect.any(Date) },
    documentation: { recording: { status: 'error' } },
  });
  expect(rescued.get('Accounts/4712300/webusers/w102')).toMatchObject({ zelPbxStatus: 'ONLINE' });
  expect(rescued.get('Accounts/4712300/channels/own-w101/inbox-events/cut-off')).toMatchObject({
    documentation: { summary: { status: 'error' } },
  });
  // What was being logged when it was killed still reaches the CRM.
  await expect.poll(() => pendrel.crms.callEntries('cut-off')).toHaveLength(1);
});

test('otherwise the data starts afresh, and only the sign-ins stay', async () => {
  const keepSignInsIn = createFolder();
  const service = await startBareService({ keepSignInsIn });
  const lena = await Client.signIn(service, 'lena-brandt');
  const language = '/api/v3/users/w101/settings/language';
  await lena.ask(`PUT ${language}`, { language: 'de_DE' });
  await service.close();

  // The client still holds the sign-in from the first service, so this read also shows that the
  // new one accepts it.
  const { zelPbx } = await start({ keepSignInsIn, port: service.port });
  expect(await lena.read(`GET ${language}`)).toEqual({ language: null });
  expect(zelPbx.credentialsFor('w101')).toEqual(service.zelPbx.credentialsFor('w101'));
});

test("a folder that another service writes to isn't used", async () => {
  const keepIn = createFolder();
  const service = await startBareService({ keepIn });
  // The parent process is certain to be another one than this and is normally still running, so
  // its number stands for a foreign owner.
  writeFileSync(join(keepIn, OWNER_FILE), String(process.ppid));
  await expect(startBareService({ keepIn })).rejects.toThrow(StateError);
  await service.close();
  await start({ keepIn });

  // Nor one that another has just begun to start with.
  const fresh = createFolder();
  // Not awaited on purpose: the owner file has to be there before the start first gives up
  // control, or two starts could both find the folder free.
  const starting = start({ keepIn: fresh });
  expect(existsSync(join(fresh, OWNER_FILE))).toBe(true);
  // Only now is the close registered, so the test must not finish earlier.
  await starting;
});

test('a damaged file stops the start and is left alone', async () => {
  const keepIn = createFolder();
  await (await startBareService({ keepIn })).close();
  const file = join(keepIn, STATE_FILE);
  // The state has to be longer than 10,000 bytes for this to damage it; subarray would return a
  // shorter one whole.
  const half = readFileSync(file).subarray(0, 10_000);
  writeFileSync(file, half);
  await expect(startBareService({ keepIn })).rejects.toThrow(StateError);
  expect(readFileSync(file).equals(half)).toBe(true);
});

test("a file that can't be written is told of, and written as soon as it can be", async () => {
  const keepIn = createFolder();
  // A directory of this name gets in the way of saving. It has to exist before the start, whose
  // first attempt is the one reported.
  const obstacle = join(keepIn, `${STATE_FILE}.new`);
  mkdirSync(obstacle);
  const told: string[] = [];
  await start({ keepIn, log: (message) => told.push(message) });
  expect(told).toEqual([expect.stringContaining("can't be saved")]);
  rmSync(obstacle, { recursive: true });
  // Nothing is changed after the obstacle is gone, so the service has to try again by itself.
  await expect.poll(() => existsSync(join(keepIn, STATE_FILE))).toBe(true);
});

test('the development server keeps the file to itself, and its pages out of foreign frames', async () => {
  // Inside the project, the file has a path below the root of the development server, so a plain
  // request could reach it.
  const keepIn = createFolder('node_modules');
  const client = new Client((await start({ keepIn, frontEnd: 'live' })).url);
  const file = `${keepIn}/${STATE_FILE}`;
  // The same file is asked for by its path, as the source of a module, and by its absolute path
  // through Vite's own prefix.
  for (const path of [`/${file}`, `/${file}?raw&import`, `/@fs${resolve(file)}`]) {
    expect((await client.ask(`GET ${path}`)).status).toBe(403);
  }
  const page = await client.ask('GET /');
  expect(page.status).toBe(200);
  expect(page.headers.get('content-security-policy')).toBe(`frame-ancestors 'self' ${client.url}`);
});
