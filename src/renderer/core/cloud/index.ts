export { getCloudApp, getCloudAuth, startCloud } from './cloudApp';
export { callCloudFunction, downloadFile, getCloudStorage, loadDatabase, uploadFile } from './cloudServices';
export { getRemoteConfigNumber, getRemoteConfigString, startRemoteConfig } from './remoteConfig';
