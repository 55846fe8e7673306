import { useState } from 'react';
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
  subscribeToPlans,
  subscribeToProviders,
  subscribeToSmartAnswersQuestions,
  subscribeToSmartAnswersSets,
  subscribeToSurveys,
  subscribeToUser,
  subscribeToWebusers,
  useAccountFeatureFlags,
  useAppDispatch,
  useAppSelector,
  useFeatureFlags,
} from '@/renderer/store';
import { useFeed, useIdleFeed } from './useFeed';

export type SessionData = { user?: User; plans?: PlanDocument[] };

/** Keeps the store current for the signed-in user, and gives the user's document and the plans. */
export function useSessionFeeds(userId: string): SessionData {
  const dispatch = useAppDispatch();
  const [user, setUser] = useState<User>();
  const [plans, setPlans] = useState<PlanDocument[]>();

  useFeed(() => subscribeToUser(setUser, userId), [userId]);
  useFeed(() => subscribeToPlans(setPlans), [userId]);
  useFeed(() => subscribeToFeatureFlags(dispatch, userId), [userId]);
  useUserFeeds(userId);
  useAccountFeeds(userId, user, plans);
  return { user, plans };
}

function useUserFeeds(userId: string) {
  const dispatch = useAppDispatch();
  const { hasZelPbx } = useAccountFeatureFlags();
  useIdleFeed(() => subscribeToProviders(dispatch), [userId]);
  useIdleFeed(() => subscribeToMicrosoftPresenceConnector(dispatch, userId), [userId]);
  useIdleFeed(() => subscribeToExperimentalFlags(dispatch, userId), [userId]);
  const setsRetries = useAppSelector((state) => state.smartAnswersSets.setsRetries);
  useIdleFeed(() => subscribeToSmartAnswersSets(dispatch, userId), [userId, setsRetries]);
  useIdleFeed(() => subscribeToSmartAnswersQuestions(dispatch, userId), [userId]);
  useIdleFeed(() => subscribeToSurveys(dispatch), [userId]);
  useIdleFeed(() => subscribeToDevices(dispatch, userId), [userId]);
  useIdleFeed(() => subscribeToFavorites(dispatch, userId), [userId]);
  // The zel PBX has no phones of its own.
  useIdleFeed(() => subscribeToPhones(dispatch, userId), [userId, hasZelPbx === false || null]);
}

function useAccountFeeds(userId: string, user: User | undefined, plans: PlanDocument[] | undefined) {
  const dispatch = useAppDispatch();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { isTestAccount } = useFeatureFlags();
  const accountId = user?.masterSipId;
  const webUserId = user?.webUserId;
  const plan = plans?.find(({ id }) => id === user?.plan);
  const hasContactCenterAnalytics = plan?.grants.includes('CONTACT_CENTER_ANALYTICS');

  useFeed(() => subscribeToAccountFeatureFlags(dispatch, accountId!, userId), [accountId, userId]);
  useFeed(() => subscribeToAccount(accountId!, dispatch), [accountId]);
  useFeed(() => subscribeToWebusers(accountId!, dispatch), [accountId]);
  useFeed(() => subscribeToMigrationStatus(accountId!, dispatch), [accountId]);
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
  const settingsRetries = useAppSelector((state) => state.accountSettings.retries);
  useIdleFeed(() => subscribeToAccountSettings(dispatch, accountId!), [accountId, settingsRetries]);
  useIdleFeed(() => loadPhoneNumberLabels(dispatch), [accountId]);
  useIdleFeed(() => subscribeToIntegrations(dispatch, userId, accountId!), [userId, accountId, webUserId]);
}
