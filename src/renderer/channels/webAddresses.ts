const SITE = 'https://www.parlona.example';

/** Pages of the service's web presence. */
export const webAddresses = {
  appHelp: `${SITE}/hc/articles/parlona-app`,
  callerIdHelp: `${SITE}/hc/articles/caller-id`,
  channelsArticle: `${SITE}/blog/channels`,
  featureRequests: `${SITE}/feature-requests`,
  testPoolSignUp: `${SITE}/test-pool`,
};
