/*
 * Builds full addresses by putting one of a fixed set of paths behind the site's base URL.
 */
import { getSiteBaseUrl } from '@/renderer/data';

const PATHS = {
  appHelp: '/hc/articles/parlona-app',
  callerIdHelp: '/hc/articles/caller-id',
  channelsArticle: '/blog/channels',
  featureRequests: '/feature-requests',
  testPoolSignUp: '/test-pool',
};

/** A page of the service's web presence. */
export const getWebAddress = (page: keyof typeof PATHS) => getSiteBaseUrl() + PATHS[page];
