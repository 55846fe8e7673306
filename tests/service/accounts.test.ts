/*
 * Runs the service with several signed-in users and checks that none of them reaches what belongs
 * to another. One service and the clients of Lena and Emily are shared by most tests, so a test
 * that would disturb them starts its own service or signs in as Mats. Access is tried through the
 * HTTP routes, through document streams and writes, through file links, and through the Teams
 * connection. The sweep over the routes takes its requests from `everyRoute`, while the other
 * cases name their paths by hand.
 */
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import type { Service } from '@/service';
import { Client, DOCUMENTS, queryOf, startBareService } from './Client';
import { fillIn, idsOf, listRoutes } from './everyRoute';

let service: Service;
let lena: Client;
let emily: Client;
beforeAll(async () => {
  service = await startBareService();
  lena = await Client.signIn(service, 'lena-brandt');
  emily = await Client.signIn(service, 'emily-carter');
  // Lena's `assistantIds` is what opens `AssistantConfigs/agent` to her. Without this entry the
  // query for the agent further down would be denied to her as it is to Emily.
  service.documents.update('users/lena-brandt', { assistantIds: ['agent'] });
  service.documents.set('AssistantConfigs/agent', { name: 'Reception' });
  service.documents.set('AssistantConfigs/agent/Results/1', { state: 'OPEN' });
});
afterAll(() => service.close());

test.each([
  ['emily-carter', 'lena-brandt'],
  ['lena-brandt', 'emily-carter'],
])('no route lets %s change or read what belongs to %s', async (intruder, owner) => {
  // The sweep sends requests to every route that needs a login, writing ones included, so it gets
  // a service of its own. On the shared one it would change the data that the other tests rely on.
  const own = await startBareService();
  onTestFinished(() => own.close());
  // Both sign in before the watch on the documents starts, so that nothing a login may write
  // counts as a change made by the intruder.
  const [intruding, owning] = [await Client.signIn(own, intruder), await Client.signIn(own, owner)];
  const ids = idsOf(own, owner);
  const changed = new Set<string>();
  own.documents.onChange((collections) => {
    for (const collection of collections) changed.add(collection);
  });
  const routes = listRoutes(own).filter(({ needsLogin }) => needsLogin);
  // The owner reads the contacts before and after the sweep, which finds changes to them without
  // relying on the watch on the documents. The two lists must be equal in the end.
  const readContacts = () => owning.read('GET /pendrel/contacts.list?limit=5000');
  const contacts = await readContacts();

  const leaks: string[] = [];
  for (const route of routes) {
    const request = fillIn(route, ids);
    const response = await intruding.ask(...request);
    // Writing requests need no look at their answer, because what they do shows up in `changed` or
    // in the contacts. A refused reading request has given nothing away.
    if (!response.ok || !route.address.startsWith('GET')) continue;
    // What the owner's ids bring must be no more than what invented ones bring.
    const invented = await intruding.ask(...fillIn(route, {}));
    // An answer counts as a leak if the intruder gets exactly what the owner gets and invented ids
    // bring something else. A route that tells everybody the same, whatever the ids, gives three
    // equal texts and passes.
    const [answer, ownersAnswer] = [await response.text(), await (await owning.ask(...request)).text()];
    if (answer === ownersAnswer && answer !== (await invented.text())) leaks.push(request[0]);
  }

  expect(leaks).toEqual([]);
  const owners = [ids.accountId, owner, ids.assistantId];
  // The second part of a collection's path names whose it is: `Accounts/4712300/channels` gives
  // `4712300`. A top-level collection such as `users` has no second part, gives an empty text and
  // is left out.
  expect([...changed].filter((path) => owners.includes(path.split('/')[1] ?? ''))).toEqual([]);
  expect(await readContacts()).toEqual(contacts);
});

test.each([
  'Accounts/4712300/channels',
  'AccountSettings/4712300/webhooks',
  'users/lena-brandt/favorites',
  'users',
  'SmartAnswersConfigs/lena-brandt/sets',
  'AssistantConfigs/agent/Results',
])('the documents in %s are closed to the other account', async (collection) => {
  // `listen` hands back a function that reads what has arrived so far, so `expect.poll` can call
  // it again until the refusal is there.
  const heard = await emily.listen(queryOf(collection));
  await expect.poll(heard).toContain('PERMISSION_DENIED');
  expect(await (await emily.update(`${collection}/new`, { a: 1 })).text()).toContain('PERMISSION_DENIED');
});

test('agents can be asked for by their ids, but only by their user', async () => {
  // The agents are asked for by document name, as the app can't query the whole collection. The
  // same query must succeed for Lena and fail for Emily, so the refusal depends on who asks and
  // not on its form.
  const value = { arrayValue: { values: [{ referenceValue: `${DOCUMENTS}/AssistantConfigs/agent` }] } };
  const query = queryOf('AssistantConfigs', {
    where: { fieldFilter: { op: 'IN', field: { fieldPath: '__name__' }, value } },
  });
  await expect.poll(await lena.listen(query)).toContain('Reception');
  await expect.poll(await emily.listen(query)).toContain('PERMISSION_DENIED');
});

test.each([
  ['users/emily-carter', { assistantIds: ['agent'] }, false],
  ['users/emily-carter', { masterSipId: '4712300', webUserId: 'w101' }, false],
  ['users/emily-carter', { plan: 'BUSINESS' }, false],
  ['users/emily-carter', { isDnd: true }, true],
  ['FeatureFlags/emily-carter', { isTestAccount: true }, false],
  ['FeatureFlags/emily-carter', { hasCallHeadline: false }, true],
  ['AccountFeatureFlags/4498100', { hasZelPbx: true }, false],
  ['Accounts/4498100/webusers/w202', { admin: true }, false],
  ['Accounts/4498100/webusers/w201', { statusNote: 'Lunch' }, true],
  // Its id would open the push channel of that name, and a number would draw its calls.
  ['Accounts/4498100/channels/beratung', { name: 'Mine' }, false],
  ['Accounts/4498100/channels/office', { phoneNumbers: ['4940123456'] }, false],
  ['Accounts/4498100/channels/office', { senderNumbers: {} }, true],
])('nobody gives themselves rights: %s with %j', async (path, fields, isAllowed) => {
  // Emily writes to documents of her own account here. The pairs on the same document, such as
  // `plan` and `isDnd`, show that the decision falls on the fields and not only on the path.
  expect((await emily.update(path, fields)).ok).toBe(isAllowed);
});

test("a file is its owner's, its link only reads it, and it can't run as a page of the app", async () => {
  const { downloadTokens } = await (
    await lena.upload('user-assets/lena-brandt/a', '<script>', 'text/html')
  ).json();
  // The slashes within the file's name are escaped as %2F, so that the name stays a single part of
  // the path.
  const file = '/v0/b/files/o/user-assets%2Flena-brandt%2Fa';
  const link = `${file}?alt=media&token=${downloadTokens}`;
  const stranger = new Client(service.url);
  // The first four come from a signed-in user without the right to the file and get 403, the last
  // two from a client without a login and get 401. The token in the link helps neither of them to
  // delete.
  const refused = [
    await emily.ask(`GET ${file}?alt=media`),
    await emily.ask(`DELETE ${link}`),
    await emily.upload('user-assets/lena-brandt/a', 'Replaced'),
    await emily.ask('GET /v0/b/files/o/transcripts%2Fagent%2F1.txt'),
    await stranger.ask(`GET ${file}`),
    await stranger.ask(`DELETE ${link}`),
  ];
  expect(refused.map(({ status }) => status)).toEqual([403, 403, 403, 403, 401, 401]);

  const response = await stranger.ask(`GET ${link}`);
  expect(await response.text()).toBe('<script>');
  // The file is HTML with a script tag. The `sandbox` policy keeps a browser from running it with
  // the rights of the app's origin, and `nosniff` from guessing another type.
  expect(Object.fromEntries(response.headers)).toMatchObject({
    'content-security-policy': 'sandbox',
    'x-content-type-options': 'nosniff',
  });
});

test('Teams is connected only by the user who is signed in in that browser', async () => {
  const page = '/web-app/external-presence/microsoft/redirect?targetWebuserId=4712300w102';
  const mats = await Client.signIn(service, 'mats-olsen');
  // Gives true for a redirect to the consent page, false for a redirect to anywhere else, and the
  // status if there is no `location` at all. `??` leaves the false alone, so being sent to the
  // login isn't mistaken for a refusal.
  const hasConsent = async (client: Client) => {
    const response = await client.ask(`GET ${page}`);
    return response.headers.get('location')?.startsWith(`${service.url}/consent/`) ?? response.status;
  };
  expect([await hasConsent(mats), await hasConsent(emily)]).toEqual([true, 403]);

  // Without cookies the page leads to the login, and passing it must lead back to the very page
  // that was asked for, with its query.
  mats.loseCookies();
  const login = (await mats.ask(`GET ${page}`)).headers.get('location')!;
  const back = await mats.passLoginPage(login, 'mats-olsen');
  expect(back.href).toContain(page);
  expect(await hasConsent(mats)).toBe(true);

  // After signing out, the same page must lead to the login again, although the browser went
  // through it a moment ago.
  await mats.signOut();
  expect((await mats.ask(`GET ${page}`)).headers.get('location')).toBe(login);
});

test("a SIP password can't be worked out from another run of the service", async () => {
  // Both services run at once and know the same user `w101`, so a password derived from fixed data
  // alone would come out equal.
  const other = await startBareService();
  onTestFinished(() => other.close());
  expect(other.zelPbx.credentialsFor('w101').password).not.toBe(
    service.zelPbx.credentialsFor('w101').password,
  );
});

test('an open stream of documents ends with its login, and no other one', async () => {
  const mats = await Client.signIn(service, 'mats-olsen');
  const query = queryOf('Accounts/4712300/news');
  const [heardByMats, heardByLena] = [await mats.listen(query), await lena.listen(query)];
  // Mats's stream has to be running before his sessions end. Otherwise the test could pass because
  // he never listened.
  await expect.poll(heardByMats).toContain('CURRENT');
  service.login.endSessions('mats-olsen');
  service.documents.set('Accounts/4712300/news/1', { text: 'After the logout' });
  // Once Lena has heard the text, the change has been sent out. Only then does its absence from
  // Mats's stream say something.
  await expect.poll(heardByLena).toContain('After the logout');
  await expect.poll(heardByMats).toContain('UNAUTHENTICATED');
  expect(heardByMats()).not.toContain('After the logout');
});
