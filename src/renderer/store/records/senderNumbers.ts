import { k, t } from '@/i18n';
import { localizePhoneNumber, normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { PhoneState } from '@/renderer/data';
import type { ChannelSettings } from '../slices/accountSlice';
import type { Phone } from '../slices/phonesSlice';
import type { Channel, ChannelIconInfo } from './channels';

/** The id of the option that hides the number. */
export const anonymousCallerId = 'anonymous';

/** Code-unit order; a missing id leaves the order as it is. */
function compareById(a: { id: string }, b: { id: string }): number {
  if (!a.id || !b.id || a.id === b.id) return 0;
  return a.id < b.id ? -1 : 1;
}

// ---------- The number that others see ----------

/** The number that the webuser chose for this channel on the zel PBX. */
export function channelSenderNumber(
  channelId: string | null | undefined,
  channels: readonly Channel[],
  webuserId: string,
): string | undefined {
  const number = channelId && channels.find(({ id }) => id === channelId)?.senderNumbers?.[webuserId];
  return number ? normalizeStoredPhoneNumber(number) : undefined;
}

/** The caller id of the phone that was chosen for a channel on the classic PBX. */
export const selectedPhoneCallerId = (
  settings: ChannelSettings | undefined,
  phones: readonly Phone[],
): string | undefined => phones.find(({ id }) => id === settings?.selectedPhoneId)?.callerId;

export function resolveSenderNumber(
  channelId: string | null | undefined,
  channels: readonly Channel[],
  webuserId: string,
  hasZelPbx: boolean | null,
  settings: ChannelSettings | undefined,
  phones: readonly Phone[],
): string | undefined {
  if (hasZelPbx) return channelSenderNumber(channelId, channels, webuserId);
  return channelId ? selectedPhoneCallerId(settings, phones) : undefined;
}

// ---------- Options of the caller-id and sender selectors ----------

export type CallerIdOption = {
  id: string;
  channelId: string;
  displayValue: string;
  phoneNumber?: string;
  groupId: 'personal' | 'default';
  isGroupOption: true;
};

/** Hidden number, own number, then every number of the channel. */
export function callerIdOptions({ id: channelId, phoneNumbers }: Channel, region: string): CallerIdOption[] {
  const common = { channelId, isGroupOption: true } as const;
  const numbers = phoneNumbers.map((phoneNumber) => ({
    ...common,
    id: `${phoneNumber}_${channelId}`,
    displayValue: localizePhoneNumber(phoneNumber, region),
    phoneNumber,
    groupId: 'default' as const,
  }));
  return [
    {
      ...common,
      id: anonymousCallerId,
      displayValue: t(k.global_description_anonymous),
      phoneNumber: 'suppressed',
      groupId: 'personal',
    },
    {
      ...common,
      id: 'custom',
      displayValue: t(k.settingsPhonesDetail_changeCallerIdManually_input_description),
      groupId: 'personal',
    },
    ...numbers.sort(compareById),
  ];
}

export type CallerIdOptionGroup = {
  id: CallerIdOption['groupId'];
  displayValue?: string;
  options: CallerIdOption[];
};

export function groupCallerIdOptions(
  options: readonly CallerIdOption[],
  channelName: string,
): CallerIdOptionGroup[] {
  const ofGroup = (groupId: CallerIdOption['groupId']) =>
    options.filter((option) => option.groupId === groupId);
  const groups: CallerIdOptionGroup[] = [
    { id: 'personal', options: ofGroup('personal') },
    {
      id: 'default',
      displayValue: t(k.channelSettings_select_groupedOption_header, channelName),
      options: ofGroup('default'),
    },
  ];
  return groups.filter((group) => group.options.length > 0);
}

export type SenderNumberOption = {
  id: string;
  channelId: string;
  displayValue: string;
  displayLabel: string;
  displayIcon: ChannelIconInfo;
  phoneNumber: string;
};

/** The channels in which the webuser has a number to call with, the personal channel first. */
export function senderNumberOptions(
  channels: readonly Channel[],
  region: string,
  webuserId: string,
): SenderNumberOption[] {
  const isOther = ({ channelType }: Channel) => Number(channelType !== 'personal');
  return channels
    .toSorted((a, b) => isOther(a) - isOther(b))
    .flatMap((channel) => {
      const phoneNumber = channelSenderNumber(channel.id, channels, webuserId);
      if (!phoneNumber) return [];
      return {
        id: channel.id,
        channelId: channel.id,
        displayValue: localizePhoneNumber(phoneNumber, region),
        displayLabel: channel.getName(),
        displayIcon: channel.getIcon(),
        phoneNumber,
      };
    });
}

/** Only a registered phone can place calls. */
export const isPhoneDisabled = (state?: PhoneState): boolean =>
  state !== 'REGISTER' && state !== 'REGISTER_SUCCESS';

/** Also true without a phone. One that is registering, or has failed to, shows that itself. */
export const areAllPhonesOffline = (phones: readonly Pick<Phone, 'state'>[]): boolean =>
  phones.every(({ state }) => state === 'UNREGISTER_SUCCESS' || state === 'UNKNOWN');

export type PhoneOption = { id: string; disabled: boolean; phoneNumber: string; phoneNumberLabel: string };

const phoneSelectOptions = (phones: readonly Phone[], region: string): PhoneOption[] =>
  phones
    .map(({ id, state, callerId, name }) => ({
      id,
      disabled: isPhoneDisabled(state),
      phoneNumber: callerId ? localizePhoneNumber(callerId, region) : t(k.global_description_anonymous),
      phoneNumberLabel: name,
    }))
    .sort(compareById);

export type ChannelPhoneOption = PhoneOption & { channelId: string; phoneId: string; channelName: string };

/** Every phone once below each channel. */
export function channelPhoneSelectOptions(
  phones: readonly Phone[],
  channels: readonly Channel[],
  region: string,
) {
  if (phones.length === 0) return [];
  const phoneOptions = phoneSelectOptions(phones, region);
  return channels.map(({ id: channelId, type, getName }) => ({
    id: channelId,
    displayValue: getName(),
    type,
    options: phoneOptions.map(
      (option): ChannelPhoneOption => ({
        ...option,
        id: `${channelId}-${option.id}`,
        channelId,
        phoneId: option.id,
        channelName: getName(),
      }),
    ),
  }));
}
