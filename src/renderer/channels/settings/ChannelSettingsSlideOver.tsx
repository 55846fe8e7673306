import { useEffect } from 'react';
import { hideSlideover, useAccountFeatureFlags, useAppDispatch, useAppSelector } from '@/renderer/store';
import { useHotkey, useIsDialogOpen } from '@/renderer/ui';
import { ClassicChannelSettings } from './ClassicChannelSettings';
import { ZelChannelSettings } from './ZelChannelSettings';

/** The number that calls from a channel show, and the numbers by which it is reached. */
export function ChannelSettingsSlideOver({ channelId }: { channelId: string }) {
  const dispatch = useAppDispatch();
  const channel = useAppSelector(({ account }) => account.channels.find(({ id }) => id === channelId));
  const Settings = useAccountFeatureFlags().hasZelPbx ? ZelChannelSettings : ClassicChannelSettings;
  useHotkey('esc', () => void dispatch(hideSlideover()), {
    enableOnFormTags: ['input', 'radio'],
    enabled: !useIsDialogOpen(),
  });
  // The user may be taken out of the channel meanwhile.
  const isGone = !channel;
  useEffect(() => {
    if (isGone) dispatch(hideSlideover());
  }, [isGone, dispatch]);
  return channel && <Settings key={channelId} channel={channel} />;
}
