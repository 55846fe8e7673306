import { presenceApi } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { ECHO_LIMIT_MS, withoutReported } from '@/renderer/core/unreportedWrites';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import type { AppDispatch } from '../rootReducer';
import { setChannelSettingsDialedIn } from '../slices/accountSlice';
import { updateUser } from './users';

type Change = {
  wanted: boolean;
  /** As last answered or reported. */
  known: boolean;
  /** Sent, but not reported by the listener yet. */
  sent: boolean[];
  isRunning: boolean;
  echoTimer?: ReturnType<typeof setTimeout>;
};

/** Header, sidebar and a CRM's frame all switch the same state, so their requests stand in one line. */
const changes = new Map<string, Change>();
const keyOf = (webuserId: string, channelId: string) => `${webuserId}/${channelId}`;

/** A report that comes before that of the last request tells of an earlier one. */
const getServerState = ({ sent, known }: Change): boolean => sent.at(-1) ?? known;

/** The change is over once the listener has reported all of it. */
function showServerState(dispatch: AppDispatch, webuserId: string, channelId: string, change: Change): void {
  dispatch(setChannelSettingsDialedIn({ channelId, dialedIn: getServerState(change) }));
  if (change.sent.length > 0) return;
  clearTimeout(change.echoTimer);
  changes.delete(keyOf(webuserId, channelId));
}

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
  const wanted = !isDialedIn;
  const change: Change = changes.get(key) ?? { wanted, known: isDialedIn, sent: [], isRunning: false };
  change.wanted = wanted;
  appLogger.log(`Toggling dialed in for channel ${channelId} to ${wanted}`);
  dispatch(setChannelSettingsDialedIn({ channelId, dialedIn: wanted }));
  if (change.isRunning) return;

  clearTimeout(change.echoTimer);
  change.isRunning = true;
  changes.set(key, change);
  try {
    while (change.wanted !== getServerState(change)) {
      const dialedIn = change.wanted;
      // Whoever dials in is no longer to be left alone.
      if (dialedIn) await withWriteLimit(() => updateUser(uid, { isDnd: false }));
      change.sent.push(dialedIn);
      await withWriteLimit(() => presenceApi.setLoggedInStatus(webuserId, channelId, dialedIn)).catch(
        (error) => {
          change.sent.pop();
          throw error;
        },
      );
      // A listener that has already reported the request's effect knows better than its late answer.
      if (change.sent.length > 0) change.known = dialedIn;
      if (change.wanted === dialedIn) break;
    }
  } catch (error) {
    appLogger.error('Could not dial in/out of channel', error);
    if (change.wanted !== getServerState(change)) throw error;
  } finally {
    change.isRunning = false;
    const show = () => showServerState(dispatch, webuserId, channelId, change);
    change.echoTimer = setTimeout(() => {
      change.sent = [];
      show();
    }, ECHO_LIMIT_MS);
    show();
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
  if (!change) {
    dispatch(setChannelSettingsDialedIn({ channelId, dialedIn }));
    return;
  }
  change.known = dialedIn;
  change.sent = withoutReported(change.sent, dialedIn);
  if (!change.isRunning) showServerState(dispatch, webuserId, channelId, change);
}
