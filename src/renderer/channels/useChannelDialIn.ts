/*
 * Reads from the store whether a channel is dialed in and offers a function that switches it. A
 * private channel gets a fixed true and no function, by which callers can tell that there is
 * nothing to switch.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import {
  type Channel,
  isPrivateChannel,
  toggleChannelDialIn,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { NotificationTone, useSnackbar } from '@/renderer/ui';

/** Whether the channel's calls reach the user, unknown at first. A call list always does, and can't be switched. */
export function useChannelDialIn(channel: Channel): { isDialedIn?: boolean; toggleDialIn?: () => void } {
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const { showSnackbar } = useSnackbar();
  const isDialedIn = useAppSelector(({ account }) => account.channelSettings[channel.id]?.dialedIn);
  // This return has to stay below the hooks, which React needs in the same order on every render.
  if (isPrivateChannel(channel)) return { isDialedIn: true };

  function toggleDialIn() {
    toggleChannelDialIn(!!isDialedIn, dispatch, channel.id, user.id, user.webUserId).catch(() =>
      showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL),
    );
    // Tracked without waiting for the request, so a failed switch counts too. The property holds
    // the state aimed at: false when the user was dialed in.
    amplitudeTrack({
      name: 'Channel Dialin Toggled',
      properties: { dialed_in: !isDialedIn, channel_id: channel.id, channel_type: channel.channelType },
    });
  }
  return { isDialedIn, toggleDialIn };
}
