/*
 * Joins the route lists of the REST areas into one back end. Each factory is called once, when the
 * API is created, and its handlers keep using the context they got then. The smart answers come as
 * a finished list, as they need nothing from the context.
 */
import type { BackEnd, DeletesEvents, ServiceContext } from '../backEnd';
import type { SipCredentials } from '../pbx/zel/credentials';
import { createAiWebhookRoutes } from './aiWebhook';
import { createBlocklistRoutes } from './blocklist';
import { createChannelRoutes } from './channels';
import { createDeviceRoutes } from './devices';
import { createPresenceRoutes } from './presence';
import { createPushRoutes } from './pushRoutes';
import { createRecordingRoutes } from './recordings';
import { smartAnswersRoutes } from './smartAnswers';
import { createUserSettingsRoutes } from './userSettings';

interface Options extends ServiceContext, DeletesEvents {
  /**
   * `createApi` passes this on as a bare function, so an implementation must not rely on `this`.
   */
  credentialsFor(webUserId: string): SipCredentials;
}

export interface ApiBackEnd extends BackEnd {
  blocklist: ServiceContext['blocklist'];
}

/** The public REST API. */
export function createApi(context: Options): ApiBackEnd {
  return {
    blocklist: context.blocklist,
    routes: [
      ...createPushRoutes(context),
      ...createPresenceRoutes(context),
      ...createChannelRoutes(context),
      ...createBlocklistRoutes(context),
      ...createDeviceRoutes(context, context.credentialsFor),
      ...createRecordingRoutes(context),
      ...createUserSettingsRoutes(context),
      ...createAiWebhookRoutes(context),
      ...smartAnswersRoutes,
    ],
  };
}
