/*
 * Connects the events of the CRM's frame to dialling, channel dial-in and do not disturb. The
 * handlers are attached first, and the frame is told that the app is ready once channels are
 * there. Failures of the two switches are logged here, while dialling is left to useClick2Dial.
 */
import { useEffect } from 'react';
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
import { useEmitterEvent } from '@/renderer/ui';
import { useClick2Dial } from './useClick2Dial';

/**
 * The event's sender gets no result, so a rejection must end here and not go unhandled.
 */
const logFailure = (error: unknown) => appLogger.error('Could not follow the command of the CRM', error);

/** Follows the commands of the CRM that the app is embedded in. */
export function useCrmFrameConnection(): void {
  const user = useCurrentUser();
  const { channels, channelSettings } = useAccountState();
  const { hasZelPbx } = useAccountFeatureFlags();
  const dispatch = useAppDispatch();

  // The CRM names the state it wants, but the store's function toggles. So a command for the
  // present state is dropped, as are those for unknown or private channels.
  const toggleDialIn = async (channelId: string, dialedIn: boolean) => {
    const channel = channels.find(({ id }) => id === channelId);
    // A channel without settings counts as not dialled in.
    const isDialedIn = channelSettings[channelId]?.dialedIn ?? false;
    if (!channel || channel.type === 'private' || isDialedIn === dialedIn) return;
    // This takes the present state, not the wanted one: to dial in, it gets false. Tracking
    // follows after success and reports the wanted state, here true.
    await toggleChannelDialIn(isDialedIn, dispatch, channelId, user.id, user.webUserId);
    amplitudeTrack({
      name: 'Channel Dialin Toggled',
      properties: { dialed_in: dialedIn, channel_id: channelId, channel_type: channel.channelType },
    });
  };

  useEmitterEvent(crmFrameEvents, 'call', useClick2Dial());
  useEmitterEvent(crmFrameEvents, 'toggleChannelDialin', ({ channelId, dialedIn }) =>
    toggleDialIn(channelId, dialedIn).catch(logFailure),
  );
  // The flag is passed on inverted: isDnd true arrives as false. An unknown hasZelPbx counts as
  // false.
  useEmitterEvent(crmFrameEvents, 'toggleDnd', ({ isDnd }) =>
    setDoNotDisturb(user.id, !isDnd, hasZelPbx ?? false, user.webUserId).catch(logFailure),
  );

  // After those above, and not before the channels are known that the commands name.
  const hasChannels = channels.length > 0;
  // As a boolean it changes when the first channel arrives, not with every update of the list, so
  // the frame isn't told again each time.
  useEffect(() => {
    if (hasChannels) tellCrmFrameReady('main');
  }, [hasChannels]);
}
