import { combineReducers, type ThunkDispatch, type UnknownAction } from '@reduxjs/toolkit';
import { accountFeatureFlagsReducer } from './accountFeatureFlagsSlice';
import { accountSettingsReducer } from './accountSettingsSlice';
import { accountReducer } from './accountSlice';
import { callLoggingReducer } from './callLoggingSlice';
import { devicesReducer } from './devicesSlice';
import { dialogReducer } from './dialogSlice';
import { experimentalFlagsReducer } from './experimentalFlagsSlice';
import { extensionsReducer } from './extensionsSlice';
import { favoritesReducer } from './favoritesSlice';
import { featureFlagsReducer } from './featureFlagsSlice';
import { hidDevicesReducer } from './hidDevicesSlice';
import { integrationsReducer } from './integrationsSlice';
import { personalChannelSwitchReducer } from './personalChannelSwitchSlice';
import { phonesReducer } from './phonesSlice';
import { providersReducer } from './providersSlice';
import { settingsReducer } from './settingsSlice';
import { slideoverReducer } from './slideoverSlice';
import { smartAnswersSetsReducer } from './smartAnswersSetsSlice';
import { smartAnswersReducer } from './smartAnswersSlice';
import { statisticsReducer } from './statisticsSlice';
import { surveysReducer } from './surveysSlice';
import { userReducer } from './userSlice';
import { webhooksReducer } from './webhooksSlice';
import { zelPbxAccountMigrationStatusReducer } from './zelPbxAccountMigrationStatusSlice';

export const rootReducer = combineReducers({
  settings: settingsReducer,
  integrations: integrationsReducer,
  experimentalFlags: experimentalFlagsReducer,
  favorites: favoritesReducer,
  phones: phonesReducer,
  statistics: statisticsReducer,
  providers: providersReducer,
  user: userReducer,
  featureFlags: featureFlagsReducer,
  accountFeatureFlags: accountFeatureFlagsReducer,
  accountSettings: accountSettingsReducer,
  devices: devicesReducer,
  account: accountReducer,
  surveys: surveysReducer,
  hidDevices: hidDevicesReducer,
  smartAnswers: smartAnswersReducer,
  smartAnswersSets: smartAnswersSetsReducer,
  webhooks: webhooksReducer,
  extensions: extensionsReducer,
  callLogging: callLoggingReducer,
  dialog: dialogReducer,
  slideover: slideoverReducer,
  zelPbxAccountMigrationStatus: zelPbxAccountMigrationStatusReducer,
  personalChannelSwitch: personalChannelSwitchReducer,
});

export type RootState = ReturnType<typeof rootReducer>;
export type AppDispatch = ThunkDispatch<RootState, undefined, UnknownAction>;
