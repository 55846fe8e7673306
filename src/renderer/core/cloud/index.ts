export { getCloudApp, getCloudAuth, startCloud } from './cloudApp';
export { callCloudFunction, getCloudStorage, loadDatabase, uploadFile } from './cloudServices';
export { getRemoteConfigNumber, getRemoteConfigString, startRemoteConfig } from './remoteConfig';
