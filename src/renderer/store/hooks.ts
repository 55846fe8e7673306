import { createSelector } from '@reduxjs/toolkit';
import { shallowEqual, useDispatch, useSelector } from 'react-redux';
import type { AppDispatch, RootState } from './rootReducer';

export const useAppDispatch = useDispatch.withTypes<AppDispatch>();
export const useAppSelector = useSelector.withTypes<RootState>();

/** A hook for one whole slice; its caller renders again on every change of that slice. */
const sliceStateHook =
  <Key extends keyof RootState>(key: Key) =>
  (): RootState[Key] =>
    useAppSelector((state) => state[key]);

export const useSettingsState = sliceStateHook('settings');
export const useIntegrationsState = sliceStateHook('integrations');
export const usePhonesState = sliceStateHook('phones');
export const useFeatureFlags = sliceStateHook('featureFlags');
export const useExperimentalFlags = sliceStateHook('experimentalFlags');
export const useDevicesState = sliceStateHook('devices');
export const useHidDevicesState = sliceStateHook('hidDevices');
export const useAccountSettings = sliceStateHook('accountSettings');
export const useAccountFeatureFlags = sliceStateHook('accountFeatureFlags');
export const useSmartAnswersSets = sliceStateHook('smartAnswersSets');
export const useWebhooksState = sliceStateHook('webhooks');
export const useExtensionsState = sliceStateHook('extensions');
export const useCallLoggingState = sliceStateHook('callLogging');
export const useDialogState = sliceStateHook('dialog');
export const useSlideoverState = sliceStateHook('slideover');
export const usePersonalChannelSwitch = sliceStateHook('personalChannelSwitch');

/** Accounts that have moved to the zel PBX get hints on what is new there. */
export const useHasMigrated = (): boolean =>
  useAppSelector((state) => state.zelPbxAccountMigrationStatus.parlonaAccountMigrationStatus === 'COMPLETED');

/** Without the colleagues, whose presence changes all day: `useWebuser` gives each alone. */
export const useAccountState = () =>
  useAppSelector(({ account: { webusers: _, ...account } }) => account, shallowEqual);

const selectWebusersById = createSelector(
  (state: RootState) => state.account.webusers,
  (webusers) => new Map(webusers.map((webuser) => [webuser.id, webuser])),
);

export const selectWebuser = (state: RootState, webuserId: string | null | undefined) =>
  webuserId ? selectWebusersById(state).get(webuserId) : undefined;

export const useIsAdmin = (webuserId: string): boolean =>
  useAppSelector((state) => !!selectWebuser(state, webuserId)?.admin);

/** Its caller renders again only when this colleague changes. */
export const useWebuser = (webuserId: string | null | undefined) =>
  useAppSelector((state) => selectWebuser(state, webuserId));
