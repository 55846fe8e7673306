import type { Page } from 'playwright-core';
import type { Service } from '@/service';
import type { PlayedLeg } from '@/service/pbx';
import { EMILY, LENA } from '../harness';

/** What the card shows once a call is answered, however long that has been. */
export const RUNNING_TIMER = /\d\d:\d\d/;

/**
 * The end of a window's start. A call on the classic PBX has to have its audio within ten seconds before it rings,
 * and a busy machine would need them for the start.
 */
export const seeInbox = (window: Page) =>
  window.locator('section[aria-busy=false]').waitFor({ state: 'attached' });

/** The same steps on both kinds of PBX. */
export const zel = {
  user: LENA,
  target: '040 1234567',
  countWindows: (service: Service) => service.zelPbx.countPhones('w101'),
  isReady: (service: Service) => service.zelPbx.isRegistered('w101'),
  ring: (service: Service): Promise<PlayedLeg> =>
    service.zelPbx.ring({
      to: 'w101',
      from: '+4940555123',
      ownNumber: '+494066969201',
      channelId: 'own-w101',
    }),
  getCall(service: Service) {
    const found = service.zelPbx.findLeg(({ user }) => user === 'w101');
    return found && { ...found, keys: found.leg.keys, isRecorded: found.leg.recordings.size > 0 };
  },
};
export const classic = {
  user: EMILY,
  target: '01632 960125',
  countWindows: (service: Service) =>
    service.push.members().filter(({ channels }) => channels.includes('private-encrypted-emily-carter'))
      .length,
  isReady: (service: Service): boolean => classic.countWindows(service) > 0,
  ring: async (service: Service): Promise<PlayedLeg> =>
    service.classicPbx.ring({
      to: 'w201',
      from: '+441632960110',
      ownNumber: '+441174960201',
      channelId: 'own-w201',
    }),
  getCall(service: Service) {
    const found = service.classicPbx.findLeg(({ person }) => person.webUserId === 'w201');
    return found && { ...found, keys: found.leg.keys.pressed, isRecorded: found.leg.isRecorded };
  },
};
