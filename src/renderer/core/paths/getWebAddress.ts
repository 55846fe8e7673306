/*
 * Builds full addresses of public web pages by putting a path from a fixed table behind the site's
 * base URL.
 */
import { getSiteBaseUrl } from '@/renderer/data';

/**
 * The two parts are joined without a separator, so each path begins with its own slash.
 */
const PATHS = {
  aiHelp: '/hc/callwise',
  appHelp: '/hc/articles/parlona-app',
  audioHelp:
    '/cloud-telefonanlage/parlona-nutzen/die-parlona-app/welche-audioeinstellungen-kann-ich-in-der-parlona-app-anpassen',
  callerIdHelp: '/hc/articles/caller-id',
  channelsArticle: '/blog/channels',
  click2DialHelp:
    '/hc/de/articles/18011131409181-Wie-richte-ich-die-Chrome-Erweiterung-in-der-parlona-App-ein',
  featureRequests: '/feature-requests',
  shortcutsHelp: '/hc/de/articles/14385329985309',
  supportRequest: '/hc/requests/new',
  testPoolPrivacy: '/datenschutz/testpool',
  testPoolSignUp: '/test-pool',
};

/** A page of the service's web presence. */
export const getWebAddress = (page: keyof typeof PATHS) => getSiteBaseUrl() + PATHS[page];
