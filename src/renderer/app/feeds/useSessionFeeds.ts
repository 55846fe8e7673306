/*
 * Opens the user's subscriptions in two waves. In each useFeed call the list of inputs is both
 * gate and restart key: a null or undefined entry keeps the feed shut, and a changed one closes it
 * and opens it anew. The non-null assertions in the callbacks rely on this, so a value asserted
 * there must also stand in the list.
 */
import type { PlanDocument } from '@/renderer/data';
import type { User } from '@/renderer/store';
import {
  loadPhoneNumberLabels,
  subscribeToAccount,
  subscribeToAccountFeatureFlags,
  subscribeToAccountSettings,
  subscribeToChannels,
  subscribeToDevices,
  subscribeToExperimentalFlags,
  subscribeToFavorites,
  subscribeToFeatureFlags,
  subscribeToIntegrations,
  subscribeToMicrosoftPresenceConnector,
  subscribeToMigrationStatus,
  subscribeToPhones,
  subscribeToProviders,
  subscribeToSmartAnswersQuestions,
  subscribeToSmartAnswersSets,
  subscribeToSurveys,
  subscribeToWebusers,
  useAccountFeatureFlags,
  useAppDispatch,
  useAppSelector,
  useFeatureFlags,
} from '@/renderer/store';
import { getCallEngineKind } from '@/renderer/telephony/manager/callEngineKind';
import { useFeed } from './useFeed';
import { useHaveChannelsCome } from './useHaveChannelsCome';

/** Keeps the store current for the signed-in user: first with what dialling needs, then with the rest. */
export function useSessionFeeds(
  userId: string,
  user: User | undefined,
  plan: PlanDocument | undefined,
): void {
  useFirstFeeds(userId, user, plan);
  const haveChannelsCome = useHaveChannelsCome();
  // Withholding the user id keeps the whole second wave shut, as each of its feeds lists it. Once
  // the id is let through it stays, even if the channels never came and only the time limit ran
  // out.
  useLaterFeeds(haveChannelsCome ? userId : undefined, user);
}

function useFirstFeeds(userId: string, user: User | undefined, plan: PlanDocument | undefined) {
  const dispatch = useAppDispatch();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { isTestAccount } = useFeatureFlags();
  // The phones feed turns a false condition into null, because false alone would count as a known
  // input and open it.
  const isClassic = useAppSelector(getCallEngineKind) === 'classic';
  const accountId = user?.masterSipId;
  const webUserId = user?.webUserId;
  // Undefined until the plan is there, which holds the channels back; false is an answer and lets
  // them start.
  const hasContactCenterAnalytics = plan?.grants.includes('CONTACT_CENTER_ANALYTICS');

  useFeed(() => subscribeToFeatureFlags(dispatch, userId), [userId]);
  // Before the account's flags: a change of PBX removes the connector, and has to know of it by then.
  useFeed(() => subscribeToMicrosoftPresenceConnector(dispatch, userId), [userId]);
  useFeed(() => subscribeToAccountFeatureFlags(dispatch, accountId!, userId), [accountId, userId]);
  useFeed(() => subscribeToAccount(accountId!, dispatch), [accountId]);
  useFeed(() => subscribeToWebusers(accountId!, dispatch), [accountId]);
  useFeed(() => subscribeToMigrationStatus(accountId!, dispatch), [accountId]);
  // An unknown test flag counts as false and so doesn't delay the channels. Should it turn out
  // true, the key changes and the feed starts again with the right value; an unknown flag that
  // turns out false changes nothing.
  useFeed(
    () =>
      subscribeToChannels(
        accountId!,
        webUserId!,
        hasZelPbx!,
        isTestAccount ?? false,
        hasContactCenterAnalytics!,
        dispatch,
      ),
    [accountId, webUserId, hasZelPbx, isTestAccount ?? false, hasContactCenterAnalytics],
  );
  // The zel PBX has no phones of its own, but calls go out from them until the account has moved there.
  useFeed(() => subscribeToPhones(dispatch, userId), [userId, (hasZelPbx !== null && isClassic) || null]);
}

function useLaterFeeds(userId: string | undefined, user: User | undefined) {
  const dispatch = useAppDispatch();
  const accountId = user?.masterSipId;
  // Not passed to the subscription: a new value only changes the key, which closes the feed and
  // opens it again.
  const setsRetries = useAppSelector((state) => state.smartAnswersSets.setsRetries);
  const settingsRetries = useAppSelector((state) => state.accountSettings.retries);

  // The webuser id is listed without being passed on, so the feed waits for it and restarts when
  // it changes.
  useFeed(() => subscribeToIntegrations(dispatch, userId!, accountId!), [userId, accountId, user?.webUserId]);
  useFeed(() => subscribeToProviders(dispatch), [userId]);
  useFeed(() => subscribeToExperimentalFlags(dispatch, userId!), [userId]);
  useFeed(() => subscribeToSmartAnswersSets(dispatch, userId!), [userId, setsRetries]);
  useFeed(() => subscribeToSmartAnswersQuestions(dispatch, userId!), [userId]);
  useFeed(() => subscribeToSurveys(dispatch), [userId]);
  useFeed(() => subscribeToDevices(dispatch, userId!), [userId]);
  useFeed(() => subscribeToFavorites(dispatch, userId!), [userId]);
  // The user id is here for the gate alone. The account id may be known long before, and without
  // the user id this feed would start in the first wave.
  useFeed(() => subscribeToAccountSettings(dispatch, accountId!), [userId, accountId, settingsRetries]);
  useFeed(() => loadPhoneNumberLabels(dispatch), [userId, accountId]);
}
