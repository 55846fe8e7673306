/*
 * Blocks one number for Lena's account and checks that both PBXs turn its calls away as long as
 * the list in question holds it. The tests share one service: the first relies on Lena's entry
 * from the setup, and the second adds and removes an entry of Emily's.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Service } from '@/service';
import { Client, startBareService } from './Client';

const BLOCKLIST = '/api/v2/blacklist/incoming';
const CALLER = '+4940555123';

let service: Service;
beforeAll(async () => {
  service = await startBareService();
  const lena = await Client.signIn(service, 'lena-brandt');
  await lena.ask(`POST ${BLOCKLIST}`, { phoneNumber: CALLER });
});
afterAll(() => service.close());

test('the SIP PBX turns a blocked caller away, whomever of the account they call', async () => {
  const caller = await service.zelPbx.ring({ to: 'w102', from: CALLER });
  expect(await caller.ended).toBe('busy');

  // The second number differs in its last digit only, so the refusal must come from the caller's
  // number and not from the one dialled.
  const dialledBy = (from: string) => service.zelPbx.findCallee('+494066969201', { user: 'w201', from });
  expect(dialledBy(CALLER)).toMatchObject({ behaviour: { refuses: 'busy' } });
  expect(dialledBy('+4940555124')).not.toMatchObject({ behaviour: { refuses: 'busy' } });
});

test("the classic PBX turns a caller away only while the number is on its own account's list", async () => {
  const emily = await Client.signIn(service, 'emily-carter');
  // `hasEnded` is read right after the ringing starts, so a blocked call has to be over at once.
  // The first check shows that Lena's entry doesn't count for Emily's account.
  const isTurnedAway = () => service.classicPbx.ring({ to: 'w201', from: CALLER }).hasEnded;
  expect(isTurnedAway()).toBe(false);
  await emily.ask(`POST ${BLOCKLIST}`, { phoneNumber: CALLER });
  expect(isTurnedAway()).toBe(true);
  // The plus sign of the number is escaped for the path, which makes it `%2B4940555123`.
  await emily.ask(`DELETE ${BLOCKLIST}/${encodeURIComponent(CALLER)}`);
  expect(isTurnedAway()).toBe(false);
});
