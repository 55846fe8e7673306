/*
 * Shows where a transferred call went: a channel, an outside number, a SIM of a mobile or a
 * registered phone. The target's type picks a component, which finds the name in the store, the
 * contacts or the user's device list. The two device views share one cached query, whose answer
 * counts as fresh for five minutes.
 */
import { useQuery } from '@tanstack/react-query';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { fetchUserDevices } from '@/renderer/core/api';
import type { TransferTarget } from '@/renderer/data';
import { useAppSelector, useCurrentUser } from '@/renderer/store';
import { channelTarget, contactTarget, numberTarget, TargetNameWithIcon } from './targetViews';
import { useContactByNumber } from './useContactByNumber';

const DEVICES_FRESH_MS = 300_000;

export function TransferTargetInfo({ transferTarget }: { transferTarget: TransferTarget }) {
  switch (transferTarget.type) {
    case 'channel':
      return (
        <ChannelTargetInfo channelId={transferTarget.channelId} number={transferTarget.remotePhoneNumber} />
      );
    case 'external':
      return <ExternalTargetInfo number={transferTarget.remotePhoneNumber} />;
    case 'mobile':
      return <MobileTargetInfo extensionId={transferTarget.extensionId} />;
    case 'register':
      return <RegisteredPhoneTargetInfo extensionId={transferTarget.extensionId} />;
  }
}

function ChannelTargetInfo({ channelId, number }: { channelId: string; number: string }) {
  const user = useCurrentUser();
  const channel = useAppSelector(({ account }) => account.channels.find(({ id }) => id === channelId));
  // A contact is sought only if the channel isn't in the account's list, and its view then
  // replaces the locked one. For a visible channel no number is passed, so the channel's own view
  // is shown.
  const { contact } = useContactByNumber(channel ? undefined : number, user.getPhoneNumberRegion());
  return <TargetNameWithIcon {...(contact ? contactTarget(contact) : channelTarget(channel, user))} />;
}

function ExternalTargetInfo({ number }: { number: string }) {
  const { contact, formattedNumber } = useContactByNumber(number, useCurrentUser().getPhoneNumberRegion());
  return <TargetNameWithIcon {...numberTarget(contact, formattedNumber.localized)} />;
}

function MobileTargetInfo({ extensionId }: { extensionId: string }) {
  // With a `masterSipId` of `77`, the extension `77x4` gives the device id `x4`.
  const deviceId = useDeviceId(extensionId);
  // Other device types give no SIMs, and a mobile without `sims` counts as having none. The id is
  // compared with that of the SIM, not of the mobile.
  const sims = useUserDevices().flatMap(({ type, sims = [] }) => (type === 'MOBILE' ? sims : []));
  // An empty alias falls back to the label as well, which `??` would not do.
  const name = sims.find(({ id }) => id === deviceId)?.alias || t(k.transferTarget_sim_unknown);
  return <TargetNameWithIcon icon={<Icons.SimCard size={12} />} targetName={name} />;
}

function RegisteredPhoneTargetInfo({ extensionId }: { extensionId: string }) {
  const deviceId = useDeviceId(extensionId);
  const phone = useUserDevices().find(({ type, id }) => type === 'REGISTER' && id === deviceId);
  const name = phone?.alias || t(k.handover_description_deviceUnknown);
  return <TargetNameWithIcon icon={<Icons.VoipPhone size={12} />} targetName={name} />;
}

/** An extension's id is the account's id followed by the device's. */
const useDeviceId = (extensionId: string) => extensionId.replace(useCurrentUser().masterSipId, '');

function useUserDevices() {
  const { webUserId } = useCurrentUser();
  // Without a `webUserId` the query stays off. As long as there is no data the list is empty, so
  // the device views show their labels for an unknown device or SIM.
  const { data } = useQuery({
    queryKey: ['devices', webUserId],
    enabled: !!webUserId,
    staleTime: DEVICES_FRESH_MS,
    retry: 3,
    retryDelay: 1000,
    queryFn: () => fetchUserDevices(webUserId),
  });
  return data?.items ?? [];
}
