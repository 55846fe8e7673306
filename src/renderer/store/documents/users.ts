import { doc, getDoc, setDoc, Timestamp, type UpdateData, updateDoc } from 'firebase/firestore';
import { getDatabase } from '@/renderer/core/cloud';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import {
  type DeviceDocument,
  DeviceState,
  RootCollection,
  UserCollection,
  type UserDocument,
  UserDocumentSchema,
} from '@/renderer/data';

export type User = UserDocument & { id: string };

const userRef = (uid: string) => doc(getDatabase(), RootCollection.USERS, uid);

/** One read; null when there is no valid user or it can't be read. */
export async function getUser(uid: string): Promise<User | null> {
  try {
    const { data, error } = UserDocumentSchema.safeParse((await getDoc(userRef(uid))).data());
    if (data) return { ...data, id: uid };
    schemaLogger.warn(`User ${uid} has invalid format`, error);
  } catch (error) {
    appLogger.error('Could not get User from Firestore', error);
  }
  return null;
}

/** Each given field replaces the stored one whole. */
export const updateUser = (uid: string, fields: UpdateData<UserDocument>): Promise<void> =>
  updateDoc(userRef(uid), fields);

export const updateUserLocale = (uid: string, locale: string): Promise<void> => updateUser(uid, { locale });

/** Tells the service about this computer. A browser has no device id of its own and isn't registered. */
export async function registerDevice(
  uid: string,
  deviceId: string,
  name: string,
  os: string,
  version: string,
): Promise<void> {
  if (!deviceId) return;
  appLogger.info(`Creating or updating device ${name} (${deviceId})`);
  const device = {
    id: deviceId,
    name,
    pushToken: '',
    platform: 'Desktop',
    state: DeviceState.UNKNOWN,
  } satisfies DeviceDocument;
  try {
    const ref = doc(userRef(uid), UserCollection.DEVICES, deviceId);
    await setDoc(ref, { ...device, updatedAt: Timestamp.now(), version, os }, { merge: true });
  } catch (error) {
    appLogger.error(`Error creating device ${name} (${deviceId})`, error);
  }
}

/** `callerId` as the PBX has it; set there first. */
export const setPhoneCallerId = (uid: string, phoneId: string, callerId: string): Promise<void> =>
  updateDoc(doc(userRef(uid), UserCollection.PHONES, phoneId), { callerId });
