import { useEffect, useEffectEvent } from 'react';
import { k, t } from '@/i18n';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { PlatformBridge } from '@/renderer/core/platform';
import { type Channel, isPersonalChannel, useAppSelector } from '@/renderer/store';
import { RejectionReason } from '../vocabulary';
import { useMultiCall } from './MultiCallContext';
import type { CallView } from './MultiCallSnapshot';

/** Lets the user answer or refuse a ringing call from the operating system's notification. */
export function useIncomingCallNotification(): void {
  const { activeCall } = useMultiCall();
  const channels = useAppSelector((state) => state.account.channels);
  const ringingCall =
    activeCall?.direction === 'INCOMING' && activeCall.state === 'Ringing' ? activeCall : null;
  const channel = ringingCall && findNotifiedChannel(ringingCall, channels);
  const id = channel ? ringingCall.id : null;
  const title = channel && t(k.global_notification_incomingCallOnChannel_Title, getLabel(channel));
  const message = ringingCall && describeCaller(ringingCall);

  const answer = useEffectEvent((callId: string, button: 'accept' | 'reject') => {
    if (ringingCall?.id !== callId) return;
    // A failure is told by the call itself.
    const answered = button === 'accept' ? ringingCall.accept() : ringingCall.reject(RejectionReason.BUSY);
    answered.catch(() => {});
  });

  useEffect(() => {
    if (!id || !title || !message) return;
    const { notification } = PlatformBridge;
    notification.incomingCall({ id, title, message });
    const stopAccept = notification.onCallAccepted(() => answer(id, 'accept'));
    const stopReject = notification.onCallRejected(() => answer(id, 'reject'));
    return () => {
      stopAccept();
      stopReject();
      notification.clearIncomingCall(id);
    };
  }, [id, title, message]);
}

function findNotifiedChannel(
  { channelId, originalIncomingChannelId, inboxEventIdentifier }: CallView,
  channels: Channel[],
): Channel | undefined {
  const byId = (wanted?: string) => channels.find(({ id }) => id === wanted);
  const channel = byId(channelId);
  if (channel || !originalIncomingChannelId) return channel;
  return inboxEventIdentifier.isUserInOriginalIncomingChannel
    ? byId(originalIncomingChannelId)
    : channels.find(isPersonalChannel);
}

function getLabel(channel: Channel): string {
  const { icon } = channel.getIcon();
  return icon ? `${icon} ${channel.getName()}` : channel.getName();
}

function describeCaller({ initialParticipant: { contact, phoneNumber } }: CallView): string {
  const { title, subTitle } = contact ? getContactDisplayName(contact) : { title: '', subTitle: '' };
  return [title, subTitle].filter(Boolean).join('\n') || phoneNumber;
}
