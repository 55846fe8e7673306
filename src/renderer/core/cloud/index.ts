export { getCloudAuth, startCloud } from './cloudApp';
export { callCloudFunction, downloadFile, loadDatabase, uploadFile } from './cloudServices';
export { getRemoteConfigNumber, startRemoteConfig } from './remoteConfig';
