/*
 * Places real calls from a browser phone against a local service and checks the quality reports
 * that reach it. Service and browser are started once for both kinds of PBX, and each case opens a
 * softphone of its own. A case first makes a call that fails and then one that is answered, so a
 * single report at the end covers both claims.
 */
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Service, startService } from '@/service';
import { TRIAL_NUMBERS } from '@/service/pbx';
import { servePage } from './servePage';
import { launchPhones, Softphone } from './sipCalls/Softphone';

let service: Service;
let browser: Browser;

beforeAll(async () => {
  service = await startService({
    port: 0,
    frontEnd: await servePage(new URL('sipCalls/page.ts', import.meta.url)),
  });
  browser = await launchPhones();
});

afterAll(async () => {
  // If the setup failed halfway, one of the two may be unset; the optional calls keep that from
  // hiding the first error.
  await browser?.close();
  await service?.close();
});

// The classic PBX is expected to report `null` as SIP call id, the other one some string.
test.each([
  { pbx: 'zel', webUserId: 'w101', sipCallId: expect.any(String) },
  { pbx: 'classic', webUserId: 'w201', sipCallId: null },
])(
  'the $pbx PBX gets one quality report for an answered call and none for a missed one',
  async ({ pbx, webUserId, sipCallId }) => {
    const { callQualityReports } = service.functions;
    // Empties the service's own array in place, which also removes the report of the case before.
    callQualityReports.length = 0;
    const phone = await Softphone.open(browser, service, webUserId);
    await phone.dial(TRIAL_NUMBERS.busy);
    await phone.waitForState('Terminated');
    await phone.waitForEndOfCall();
    await phone.callSomebody(TRIAL_NUMBERS.echo);
    await expect.poll(async () => (await phone.hears()).level).toBeGreaterThan(0.01);
    // Statistics come late on a busy machine, so the call goes on for a while.
    for (let times = 0; times < 4; times++) await phone.hears();
    await phone.hangUp();
    await expect.poll(() => callQualityReports.length).toBeGreaterThan(0);
    // The list is compared as a whole, so a report for the busy call would make it one too long.
    expect(callQualityReports).toEqual([
      expect.objectContaining({
        pbx_type: pbx,
        direction: 'outbound',
        sip_call_id: sipCallId,
        input_audio_device_name: expect.stringMatching(/./),
      }),
    ]);
    // The cast is only for the number fields read below; other fields hold strings.
    const report = callQualityReports[0] as Record<string, number>;
    expect(report.inbound_normal_audio_duration).toBeGreaterThan(0);
    expect(report.outbound_normal_audio_duration).toBeGreaterThan(0);
    expect(report.inbound_packets_sent).toBeGreaterThan(10);
  },
);
