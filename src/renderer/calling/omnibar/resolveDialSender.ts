import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { type Channel, channelSenderNumber, isPersonalChannel } from '@/renderer/store';
import type { ClassicSenderOption } from './senders/useSenderPhoneOptions';
import type { ZelSenderOption } from './senders/useZelSenderNumberChoice';

export type SenderOption = Pick<ClassicSenderOption, 'channelId' | 'phoneId'> | ZelSenderOption;

export type DialSender = {
  channelId: string;
  /** A phone id on the classic PBX, a sender number on the zel PBX. */
  senderPhoneNumber: string;
  autoSwitchedToPersonalChannel: boolean;
};

/** Colleagues are called from the personal channel, when the user has a number there. */
export function resolveDialSender(
  option: SenderOption,
  channels: readonly Channel[],
  hasZelPbx: boolean | null,
  webUserId: string,
  contact?: ContactRecord | null,
): DialSender {
  const { channelId } = option;
  const personal = channels.find(isPersonalChannel);
  const personalNumber = channelSenderNumber(personal?.id, channels, webUserId);
  if (hasZelPbx && contact?.isTeam && personal && personalNumber && channelId !== personal.id) {
    return { channelId: personal.id, senderPhoneNumber: personalNumber, autoSwitchedToPersonalChannel: true };
  }
  const senderPhoneNumber = 'phoneId' in option ? option.phoneId : option.phoneNumber || 'anonymous';
  return { channelId, senderPhoneNumber, autoSwitchedToPersonalChannel: false };
}
