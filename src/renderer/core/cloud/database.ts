import {
  type Firestore,
  persistentLocalCache,
  persistentMultipleTabManager,
  Timestamp as StoredTimestamp,
} from 'firebase/firestore';
import { Timestamp } from '@/renderer/data';
import { createDatabase } from './createDatabase';

export {
  addDoc,
  arrayUnion,
  clearIndexedDbPersistence,
  collection,
  deleteDoc,
  deleteField,
  doc,
  FieldPath,
  getDoc,
  getDocs,
  setDoc,
  terminate,
  updateDoc,
  writeBatch,
} from 'firebase/firestore';

let database: Firestore | undefined;

/** The one client with which this page reads and writes single documents. */
export function getDatabase(): Firestore {
  database ??= createDatabase(persistentLocalCache({ tabManager: persistentMultipleTabManager() }));
  return database;
}

/** Fields with the kind of timestamp that the database takes. */
export function toStored<Fields>(fields: Fields): Fields {
  return convert(fields) as Fields;
}

function convert(value: unknown): unknown {
  if (value instanceof Timestamp) return new StoredTimestamp(value.seconds, value.nanoseconds);
  if (Array.isArray(value)) return value.map(convert);
  const isPlain = typeof value === 'object' && value && Object.getPrototypeOf(value) === Object.prototype;
  if (!isPlain) return value;
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, convert(member)]));
}
