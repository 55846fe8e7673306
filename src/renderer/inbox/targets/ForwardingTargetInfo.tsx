/*
 * Shows where a forwarded call went, as an icon with a name. The type of the forwarding info picks
 * the view: a channel or a phone number is looked up by a small component with its own hooks,
 * while an AI agent and an extension need only the data at hand. Without forwarding info, or with
 * a type not listed, nothing is rendered.
 */
import { k, t } from '@/i18n';
import type { InboxEvent } from '@/renderer/data';
import { useAppSelector, useCurrentUser } from '@/renderer/store';
import { avatarTarget, channelTarget, contactTarget, numberTarget, TargetNameWithIcon } from './targetViews';
import { useContactByNumber } from './useContactByNumber';

type ForwardingTargetInfoProps = {
  forwardingInfo: InboxEvent['call']['forwardingInfo'];
  onPhoneNumber: string;
  phoneNumberRegion: string;
};

export function ForwardingTargetInfo({
  forwardingInfo,
  onPhoneNumber,
  phoneNumberRegion,
}: ForwardingTargetInfoProps) {
  switch (forwardingInfo?.type) {
    case 'CHANNEL':
      return (
        <ForwardedToChannel
          id={forwardingInfo.target}
          onPhoneNumber={onPhoneNumber}
          region={phoneNumberRegion}
        />
      );
    case 'PHONENUMBER':
      return <ForwardedToNumber number={forwardingInfo.target} region={phoneNumberRegion} />;
    case 'AI_AGENT':
      return <TargetNameWithIcon {...avatarTarget('aiAgent', t(k.global_call_forwardedInfo_aiAgent))} />;
    case 'EXTENSION':
      return <TargetNameWithIcon {...avatarTarget('number', forwardingInfo.target)} />;
    default:
      return null;
  }
}

type ForwardedToChannelProps = { id: string; onPhoneNumber: string; region: string };

function ForwardedToChannel({ id, onPhoneNumber, region }: ForwardedToChannelProps) {
  const user = useCurrentUser();
  // Undefined when the account's list doesn't hold the id; `channelTarget` then gives the locked
  // view.
  const channel = useAppSelector(({ account }) => account.channels.find((each) => each.id === id));
  const { contact } = useContactByNumber(onPhoneNumber, region);
  const { icon, targetName } = channelTarget(channel, user);
  // The contact lends only its icon, and the name stays the channel's. A channel that isn't in the
  // list counts as not personal, so it can take the contact's icon too.
  const showsContact = contact && channel?.channelType !== 'personal';
  return (
    <TargetNameWithIcon icon={showsContact ? contactTarget(contact).icon : icon} targetName={targetName} />
  );
}

function ForwardedToNumber({ number, region }: { number: string; region: string }) {
  const { contact, formattedNumber } = useContactByNumber(number, region);
  return <TargetNameWithIcon {...numberTarget(contact, formattedNumber.localized)} />;
}
