import { Dexie } from 'dexie';

const NEEDED_BYTES = 1_000_000;

/** Only a write tells: on a full disk browsers report as much room as on any other. */
export async function hasRoomOnDisk(): Promise<boolean> {
  const database = new Dexie('RoomOnDisk');
  database.version(1).stores({ writes: '' });
  try {
    const writes = database.table('writes');
    await writes.put(new Uint8Array(NEEDED_BYTES), 'write');
    await writes.clear();
    return true;
  } catch {
    return false;
  } finally {
    database.close();
  }
}
