export { getCloudAuth } from './cloudApp';
export { callCloudFunction, downloadFile, loadDatabase, uploadFile } from './cloudServices';
export { getRemoteConfigNumber, isRemoteConfigKnown, startRemoteConfig } from './remoteConfig';
