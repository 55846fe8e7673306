import { presenceApi } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import type { AppDispatch } from '../rootReducer';
import { setChannelSettingsDialedIn } from '../slices/accountSlice';
import { updateUser } from './users';

type Change = {
  wanted: boolean;
  onServer: boolean;
  /** What the listener has reported since the running request was sent. */
  reports: boolean[];
};

/** Header, sidebar and a CRM's frame all switch the same state, so their requests stand in one line. */
const changes = new Map<string, Change>();
const keyOf = (webuserId: string, channelId: string) => `${webuserId}/${channelId}`;

/**
 * Shows the new state at once. Requests go one at a time until the server has what was last asked for;
 * if one fails, the server's state is back and the promise rejects.
 */
export async function toggleChannelDialIn(
  isDialedIn: boolean,
  dispatch: AppDispatch,
  channelId: string,
  uid: string,
  webuserId: string,
): Promise<void> {
  const key = keyOf(webuserId, channelId);
  const running = changes.get(key);
  const change: Change = running ?? { wanted: isDialedIn, onServer: isDialedIn, reports: [] };
  change.wanted = !isDialedIn;
  appLogger.log(`Toggling dialed in for channel ${channelId} to ${change.wanted}`);
  dispatch(setChannelSettingsDialedIn({ channelId, dialedIn: change.wanted }));
  if (running) return;

  changes.set(key, change);
  try {
    while (change.wanted !== change.onServer) {
      const dialedIn = change.wanted;
      // Whoever dials in is no longer to be left alone.
      if (dialedIn) await withWriteLimit(() => updateUser(uid, { isDnd: false }));
      change.reports = [];
      await withWriteLimit(() => presenceApi.setLoggedInStatus(webuserId, channelId, dialedIn));
      // A listener that has already seen the request's effect knows better than its late answer.
      if (!change.reports.includes(dialedIn)) change.onServer = dialedIn;
      if (change.wanted === dialedIn) break;
    }
  } catch (error) {
    appLogger.error('Could not dial in/out of channel', error);
    if (change.wanted !== change.onServer) throw error;
  } finally {
    changes.delete(key);
    dispatch(setChannelSettingsDialedIn({ channelId, dialedIn: change.onServer }));
  }
}

/** The server's word. It waits behind a change that is still on its way. */
export function reportChannelDialIn(
  dispatch: AppDispatch,
  webuserId: string,
  channelId: string,
  dialedIn: boolean,
): void {
  const change = changes.get(keyOf(webuserId, channelId));
  if (change) {
    change.onServer = dialedIn;
    change.reports.push(dialedIn);
  } else {
    dispatch(setChannelSettingsDialedIn({ channelId, dialedIn }));
  }
}
