export { getCloudAuth, startCloud } from './cloudApp';
export { callCloudFunction, downloadFile, getCloudStorage, loadDatabase, uploadFile } from './cloudServices';
export { getRemoteConfigNumber, startRemoteConfig } from './remoteConfig';
