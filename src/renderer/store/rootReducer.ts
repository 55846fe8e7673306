/*
 * Joins the reducers of the slices into the one that runs the whole store, and derives from it the
 * types that selectors and thunks are written against. An action reaches every slice reducer, and
 * each sees and returns its own branch alone. Code that needs several branches therefore reads
 * them from the root state, as `selectRetentionCutoff` does with the account and its feature
 * flags.
 */
import { combineReducers, type ThunkDispatch, type UnknownAction } from '@reduxjs/toolkit';
import { accountFeatureFlagsReducer } from './slices/accountFeatureFlagsSlice';
import { accountSettingsReducer } from './slices/accountSettingsSlice';
import { accountReducer } from './slices/accountSlice';
import { callLoggingReducer } from './slices/callLoggingSlice';
import { devicesReducer } from './slices/devicesSlice';
import { dialogReducer } from './slices/dialogSlice';
import { experimentalFlagsReducer } from './slices/experimentalFlagsSlice';
import { extensionsReducer } from './slices/extensionsSlice';
import { favoritesReducer } from './slices/favoritesSlice';
import { featureFlagsReducer } from './slices/featureFlagsSlice';
import { hidDevicesReducer } from './slices/hidDevicesSlice';
import { integrationsReducer } from './slices/integrationsSlice';
import { personalChannelSwitchReducer } from './slices/personalChannelSwitchSlice';
import { phonesReducer } from './slices/phonesSlice';
import { providersReducer } from './slices/providersSlice';
import { settingsReducer } from './slices/settingsSlice';
import { slideoverReducer } from './slices/slideoverSlice';
import { smartAnswersSetsReducer } from './slices/smartAnswersSetsSlice';
import { smartAnswersReducer } from './slices/smartAnswersSlice';
import { statisticsReducer } from './slices/statisticsSlice';
import { surveysReducer } from './slices/surveysSlice';
import { userReducer } from './slices/userSlice';
import { webhooksReducer } from './slices/webhooksSlice';
import { zelPbxAccountMigrationStatusReducer } from './slices/zelPbxAccountMigrationStatusSlice';

/**
 * The keys are the names under which selectors find the branches, so renaming one moves its state.
 * A slice reducer has to return a defined value even for an unknown action, or `combineReducers`
 * throws.
 */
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

/**
 * Follows the reducer map, so a new slice shows up here by itself. Slices and thunks should import
 * it as a type only, which leaves no import cycle at runtime.
 */
export type RootState = ReturnType<typeof rootReducer>;
/**
 * Accepts thunks besides plain actions and returns what the thunk returns, so an async one such as
 * `askBeforeSignOut` can be awaited. Thunks get no extra argument.
 */
export type AppDispatch = ThunkDispatch<RootState, undefined, UnknownAction>;
