/*
 * Mirrors the ringing incoming call into a system notification and feeds its buttons back into the
 * call. Channel, title and message are derived on each render. One effect posts them whenever they
 * change, and another holds the button listeners for as long as the same call rings. Both depend
 * on an id that is null unless a call rings on a channel that can be named.
 */
import { useEffect, useEffectEvent } from 'react';
import { k, t } from '@/i18n';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { isStrayKey } from '@/renderer/core/guardStrayPresses';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import { PlatformBridge } from '@/renderer/core/platform';
import { type Channel, isPersonalChannel, useAppSelector } from '@/renderer/store';
import { useMultiCall } from './MultiCallContext';
import type { CallView } from './MultiCallSnapshot';
import { useAnswerCall } from './useAnswerCall';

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

  // The listeners are set up once for each id, but the effect event lets them answer with the
  // latest call and its current state.
  const answer = useEffectEvent(useAnswerCall(activeCall));

  useEffect(() => {
    // The message is empty when nothing is known of the caller. It may change, as the notification stays.
    if (id && title && message !== null) PlatformBridge.notification.incomingCall({ id, title, message });
  }, [id, title, message]);

  // Only the id is a dependency, so a contact found later updates the text without clearing the
  // notification. It is cleared when the ringing ends, another call takes over or the component
  // unmounts.
  useEffect(() => {
    if (!id) return;
    const { notification } = PlatformBridge;
    // The id is passed along so that a late press for an earlier call is dropped instead of
    // answering the present one.
    const stopAccept = notification.onCallAccepted(() => answer('accept', id));
    // The desktop app's key for it also hangs up, and may have been meant for the call before this one.
    const stopReject = notification.onCallRejected(() => isStrayKey() || answer('decline', id));
    return () => {
      stopAccept();
      stopReject();
      notification.clearIncomingCall(id);
    };
  }, [id]);
}

function findNotifiedChannel(
  { channelId, originalIncomingChannelId, inboxEventIdentifier }: CallView,
  channels: Channel[],
): Channel | undefined {
  const byId = (wanted?: string) => channels.find(({ id }) => id === wanted);
  const channel = byId(channelId);
  // The call's own channel wins. Only a call with an original incoming channel goes further: to
  // that channel if the user belongs to it, otherwise to the personal one.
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
  const number = isAnonymousNumber(phoneNumber) ? t(k.global_description_anonymous) : phoneNumber;
  // Empty parts are dropped before joining, so a title without a subtitle leaves no blank second
  // line. With neither, the number or the text for anonymous callers is shown.
  return [title, subTitle].filter(Boolean).join('\n') || number;
}
