import type { FrameLocator, Page } from 'playwright-core';
import type { Service } from '@/service';
import { HARPER, NORDHAUS } from '@/service/demo/people';
import type { PlayedLeg } from '@/service/pbx';
import type { IncomingDesktopCall } from '@/service/pbx/classic/ClassicPbx';
import type { IncomingCall } from '@/service/pbx/zel/ZelPbx';
import { EMILY, LENA } from '../harness';

/** What the card shows once a call is answered, however long that has been. */
export const RUNNING_TIMER = /\d\d:\d\d/;

/**
 * The end of a window's start. A call on the classic PBX has to have its audio within ten seconds before it rings,
 * and a busy machine would need them for the start.
 */
export const seeInbox = (window: Page) =>
  window.locator('section[aria-busy=false]').waitFor({ state: 'attached' });

/** The card of the user's call, from its ringing to its end. */
export const cardOf = (window: Page | FrameLocator) => window.locator('#content');

const lena = {
  user: LENA,
  uid: 'lena-brandt',
  accountId: NORDHAUS.accountId,
  webUserId: 'w101',
  ownNumber: '+494066969201',
  channelId: 'own-w101',
  crm: 'PIPEDRIVE',
};
const emily = {
  user: EMILY,
  uid: 'emily-carter',
  accountId: HARPER.accountId,
  webUserId: 'w201',
  ownNumber: '+441174960201',
  channelId: 'own-w201',
  crm: 'ZOHO',
};

const callTo = ({ webUserId: to, ownNumber, channelId }: typeof lena) => ({ to, ownNumber, channelId });

/** The same steps on both kinds of PBX, each with one of its users. */
export const zel = {
  ...lena,
  target: '040 1234567',
  countWindows: (service: Service) => service.zelPbx.countPhones(lena.webUserId),
  isReady: (service: Service) => service.zelPbx.isRegistered(lena.webUserId),
  ring: (service: Service, call?: Partial<IncomingCall>): Promise<PlayedLeg> =>
    service.zelPbx.ring({ ...callTo(lena), from: '+4940555123', ...call }),
  getCall(service: Service) {
    const found = service.zelPbx.findLeg(({ user }) => user === lena.webUserId);
    return found && { ...found, keys: found.leg.keys, isRecorded: found.leg.recordings.size > 0 };
  },
};
export const classic = {
  ...emily,
  target: '01632 960125',
  countWindows: (service: Service) =>
    service.push.members().filter(({ channels }) => channels.includes(`private-encrypted-${emily.uid}`))
      .length,
  isReady: (service: Service): boolean => classic.countWindows(service) > 0,
  ring: async (service: Service, call?: Partial<IncomingDesktopCall>): Promise<PlayedLeg> =>
    service.classicPbx.ring({ ...callTo(emily), from: '+441632960110', ...call }),
  getCall(service: Service) {
    const found = service.classicPbx.findLeg(({ person }) => person.webUserId === emily.webUserId);
    return found && { ...found, keys: found.leg.keys.pressed, isRecorded: found.leg.isRecorded };
  },
};
export type Pbx = typeof zel | typeof classic;
