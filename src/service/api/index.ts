import type { BackEnd, ServiceContext } from '../backEnd';
import type { PushBackEnd } from '../push';
import { createRouter } from '../routes';
import { createChannelRoutes } from './channels';
import { createDeviceRoutes, type SipLogin } from './devices';
import { createPresenceRoutes } from './presence';
import { createPushRoutes } from './pushRoutes';
import { createRecordingRoutes } from './recordings';
import { smartAnswersRoutes } from './smartAnswers';
import { createUserSettings, createUserSettingsRoutes, type UserSettings } from './userSettings';

interface Options extends ServiceContext {
  push: PushBackEnd;
  credentialsFor(webUserId: string): SipLogin;
}

export interface ApiBackEnd extends BackEnd {
  settings: UserSettings;
}

/** The public REST API. */
export function createApi({ documents, push, credentialsFor, personOf }: Options): ApiBackEnd {
  const settings = createUserSettings();
  const route = createRouter({
    ...createPushRoutes(documents, push),
    ...createPresenceRoutes(documents),
    ...createChannelRoutes(documents),
    ...createDeviceRoutes(documents, credentialsFor),
    ...createRecordingRoutes(documents),
    ...createUserSettingsRoutes(settings),
    ...smartAnswersRoutes,
  });
  return {
    settings,
    async handle(request, response, url) {
      const person = personOf(request);
      if (!person || !url.pathname.startsWith('/api/')) return false;
      return route(request, response, url, url.pathname.slice('/api'.length), person);
    },
  };
}
