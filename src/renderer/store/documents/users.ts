import type { UpdateData } from 'firebase/firestore';
import { loadDatabase } from '@/renderer/core/cloud';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import {
  type DeviceDocument,
  DeviceState,
  Timestamp,
  type UserDocument,
  UserDocumentSchema,
} from '@/renderer/data';

export type User = UserDocument & { id: string };

/** One read; null when there is no valid user or it can't be read. */
export async function getUser(uid: string): Promise<User | null> {
  try {
    const { doc, getDatabase, getDoc } = await loadDatabase();
    const snapshot = await getDoc(doc(getDatabase(), documentPaths.user(uid)));
    const { data, error } = UserDocumentSchema.safeParse(snapshot.data());
    if (data) return { ...data, id: uid };
    schemaLogger.warn(`User ${uid} has invalid format`, error);
  } catch (error) {
    appLogger.error('Could not get User from Firestore', error);
  }
  return null;
}

/** Each given field replaces the stored one whole. */
export async function updateUser(uid: string, fields: UpdateData<UserDocument>): Promise<void> {
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.user(uid)), fields);
}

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
    const { doc, getDatabase, setDoc } = await loadDatabase();
    const fields = { ...device, updatedAt: Timestamp.now(), version, os };
    await setDoc(doc(getDatabase(), documentPaths.device(uid, deviceId)), fields, { merge: true });
  } catch (error) {
    appLogger.error(`Error creating device ${name} (${deviceId})`, error);
  }
}

/** `callerId` as the PBX has it; set there first. */
export async function setPhoneCallerId(uid: string, phoneId: string, callerId: string): Promise<void> {
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.phone(uid, phoneId)), { callerId });
}

/** Without summaries no CRM keeps pushing them. The entries' other keys stay. */
export async function disableSummaryAutoPushForAll(
  uid: string,
  configuration: UserDocument['integrationConfiguration'] | undefined,
): Promise<void> {
  const entries = Object.entries(configuration ?? {});
  if (entries.length === 0) return appLogger.info('No integrations to deactivate');
  const switchedOff = entries.map(([name, entry]) => [name, { ...entry, summaryAutoPushEnabled: false }]);
  try {
    await updateUser(uid, { integrationConfiguration: Object.fromEntries(switchedOff) });
    appLogger.info('Deactivated summary auto-push for all integrations');
  } catch (cause) {
    const message = 'Failed to deactivate integration summary auto-push';
    appLogger.error(message, cause);
    throw new Error(message, { cause });
  }
}
