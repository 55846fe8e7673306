export { getCloudApp, getCloudAuth, getDatabase, startCloud } from './cloudApp';
export { callCloudFunction, getCloudStorage, uploadFile } from './cloudServices';
export { getRemoteConfigNumber, getRemoteConfigString, startRemoteConfig } from './remoteConfig';
