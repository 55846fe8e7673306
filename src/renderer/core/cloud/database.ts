import * as sdk from 'firebase/firestore';
import { Timestamp } from '@/renderer/data';
import { createDatabase, reconnectDatabase } from './createDatabase';
import { hasRoomOnDisk } from './hasRoomOnDisk';

export {
  clearIndexedDbPersistence,
  collection,
  collectionGroup,
  deleteDoc,
  deleteField,
  doc,
  FieldPath,
  getDoc,
  getDocFromServer,
  getDocs,
  getDocsFromServer,
  onSnapshot,
  query,
  runTransaction,
  terminate,
  where,
  writeBatch,
} from 'firebase/firestore';

let database: sdk.Firestore | undefined;
let hasRoom = true;

/** The client writes to its cache before it sends anything: on a full disk no write would leave the page. */
export const roomChecked = hasRoomOnDisk().then((answer) => {
  hasRoom = answer;
});

/** The one client with which this page reads and writes single documents. */
export function getDatabase(): sdk.Firestore {
  database ??= createDatabase(
    hasRoom
      ? sdk.persistentLocalCache({ tabManager: sdk.persistentMultipleTabManager() })
      : sdk.memoryLocalCache(),
  );
  return database;
}

export const reconnect = (): Promise<void> => reconnectDatabase(getDatabase());

/** The records' timestamps become those of the database, which takes no others. */
function toStored(value: unknown): unknown {
  if (value instanceof Timestamp) return new sdk.Timestamp(value.seconds, value.nanoseconds);
  if (Array.isArray(value)) return value.map(toStored);
  const isPlain = typeof value === 'object' && value && Object.getPrototypeOf(value) === Object.prototype;
  if (!isPlain) return value;
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, toStored(member)]));
}

const withRecords = <Write extends (...args: never[]) => unknown>(write: Write) =>
  ((...args: unknown[]) => write(...(args.map(toStored) as never[]))) as unknown as Write;

export const arrayUnion = withRecords(sdk.arrayUnion);
export const setDoc = withRecords(sdk.setDoc);
export const updateDoc = withRecords(sdk.updateDoc);
