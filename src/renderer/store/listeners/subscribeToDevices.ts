/*
 * Passes the user's valid devices to the store, as one whole list, with every change of their
 * collection.
 */
import { collectionPaths } from '@/renderer/core/paths';
import { DeviceDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { loadDevices } from '../slices/devicesSlice';
import { subscribeToCollection } from './subscribeToCollection';

export const subscribeToDevices = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.devices(uid),
    schema: DeviceDocumentSchema,
    // The default would add the document id to each record, so this hands on the parsed data
    // alone.
    toRecord: (device) => device,
    describeInvalid: (id) => `Device ${id} has invalid format.`,
    errorText: 'Could not subscribe to Devices Flags in Firestore',
    onUpdate: (devices) => dispatch(loadDevices(devices)),
  });
