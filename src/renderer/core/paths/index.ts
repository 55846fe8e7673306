export { collectionPaths, documentPaths } from './documentPaths';
export { getWebAddress } from './getWebAddress';
export { restPath } from './restPath';
export {
  getRouteChannelId,
  getRouteThread,
  inboxEventPath,
  isContactWritingPath,
  PERSONAL_CHANNEL_ROUTE_ID,
  type RouteThread,
  routePaths,
} from './routePaths';
