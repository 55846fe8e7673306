/*
 * Connects the commands of the embedding CRM to dialing, channel dial-in and do not disturb. One
 * effect attaches the handlers for as long as the component is mounted, and a second reports
 * readiness once there are channels. The handlers go through effect events, so they see the
 * current user, channels and settings without being attached anew.
 */
import { useEffect, useEffectEvent } from 'react';
import { setDoNotDisturb } from '@/renderer/channels/account/setDoNotDisturb';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { appLogger } from '@/renderer/core/logging';
import { crmFrameEvents, tellCrmFrameReady } from '@/renderer/core/platform';
import {
  toggleChannelDialIn,
  useAccountFeatureFlags,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { useClick2Dial } from './useClick2Dial';

/** Follows the commands of the CRM that the app is embedded in. */
export function useCrmFrameConnection(): void {
  const user = useCurrentUser();
  const { channels, channelSettings } = useAccountState();
  const { hasZelPbx } = useAccountFeatureFlags();
  const dispatch = useAppDispatch();
  const dial = useClick2Dial();

  const call = useEffectEvent((request: Parameters<typeof dial>[0]) => dial(request));
  const toggleDialIn = useEffectEvent(async (channelId: string, dialedIn: boolean) => {
    const channel = channels.find(({ id }) => id === channelId);
    // A channel without settings counts as not dialed in.
    const isDialedIn = channelSettings[channelId]?.dialedIn ?? false;
    // The command names the wanted state, but the function below toggles. Without the comparison,
    // a repeated command to dial in would dial the user out.
    if (!channel || channel.type === 'private' || isDialedIn === dialedIn) return;
    // Takes the state before the change. Tracking follows the await, so a failed toggle is logged
    // but not counted.
    await toggleChannelDialIn(isDialedIn, dispatch, channelId, user.id, user.webUserId);
    amplitudeTrack({
      name: 'Channel Dialin Toggled',
      properties: { dialed_in: dialedIn, channel_id: channelId, channel_type: channel.channelType },
    });
  });
  // The flag is turned round: isDnd true passes false as the second argument.
  const setDnd = useEffectEvent((isDnd: boolean) =>
    setDoNotDisturb(user.id, !isDnd, hasZelPbx ?? false, user.webUserId),
  );

  useEffect(() => {
    const logFailure = (error: unknown) => appLogger.error('Could not follow the command of the CRM', error);
    // Kept in one object because off must get the very functions that on got; new arrow functions
    // in the cleanup would remove nothing.
    const commands = {
      call: (request: Parameters<typeof dial>[0]) => call(request),
      toggleChannelDialin: ({ channelId, dialedIn }: { channelId: string; dialedIn: boolean }) =>
        void toggleDialIn(channelId, dialedIn).catch(logFailure),
      toggleDnd: ({ isDnd }: { isDnd: boolean }) => void setDnd(isDnd).catch(logFailure),
    };
    crmFrameEvents
      .on('call', commands.call)
      .on('toggleChannelDialin', commands.toggleChannelDialin)
      .on('toggleDnd', commands.toggleDnd);
    return () => {
      crmFrameEvents
        .off('call', commands.call)
        .off('toggleChannelDialin', commands.toggleChannelDialin)
        .off('toggleDnd', commands.toggleDnd);
    };
  }, []);

  // After the effect above, and not before the channels are known that the commands name.
  const hasChannels = channels.length > 0;
  // Depends on the boolean, not on the list, so it reports again only if the channels go from none
  // to some, not with each change to them.
  useEffect(() => {
    if (hasChannels) tellCrmFrameReady('main');
  }, [hasChannels]);
}
