export { collectionPaths, documentPaths } from './documentPaths';
export { restPath } from './restPath';
export {
  getRouteChannelId,
  inboxEventPath,
  isContactWritingPath,
  PERSONAL_CHANNEL_ROUTE_ID,
  routePaths,
} from './routePaths';
