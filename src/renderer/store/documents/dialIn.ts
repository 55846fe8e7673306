import { presenceApi } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { PendingValue } from '@/renderer/core/PendingValue';
import type { AppDispatch } from '../rootReducer';
import { setChannelSettingsDialedIn } from '../slices/accountSlice';
import { updateUser } from './users';

/** Header, sidebar and a CRM's frame all switch the same state, so their requests stand in one line. */
const changes = new Map<string, PendingValue<boolean>>();
const keyOf = (webuserId: string, channelId: string) => `${webuserId}/${channelId}`;

/** Shows the new state at once. Rejects when it can't be saved; the server's state is back then. */
export async function toggleChannelDialIn(
  isDialedIn: boolean,
  dispatch: AppDispatch,
  channelId: string,
  uid: string,
  webuserId: string,
): Promise<void> {
  const key = keyOf(webuserId, channelId);
  const show = () => {
    dispatch(setChannelSettingsDialedIn({ channelId, dialedIn: change.value }));
    if (!change.isSaving) changes.delete(key);
  };
  const change = changes.get(key) ?? new PendingValue(isDialedIn, show);
  changes.set(key, change);

  const dialedIn = !isDialedIn;
  appLogger.log(`Toggling dialed in for channel ${channelId} to ${dialedIn}`);
  try {
    await change.choose(dialedIn, async () => {
      // Whoever dials in is no longer to be left alone.
      if (dialedIn) await updateUser(uid, { isDnd: false });
      await presenceApi.setLoggedInStatus(webuserId, channelId, dialedIn);
    });
  } catch (error) {
    appLogger.error('Could not dial in/out of channel', error);
    throw error;
  }
}

/** The server's word. It waits behind a change that is still on its way, or that the listener hasn't reported yet. */
export function reportChannelDialIn(
  dispatch: AppDispatch,
  webuserId: string,
  channelId: string,
  dialedIn: boolean,
): void {
  const change = changes.get(keyOf(webuserId, channelId));
  if (change) change.report(dialedIn);
  else dispatch(setChannelSettingsDialedIn({ channelId, dialedIn }));
}
