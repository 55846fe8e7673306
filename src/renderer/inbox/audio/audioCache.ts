import Dexie, { type Table } from 'dexie';

export type CachedRecording = {
  id?: number;
  /** The id of the inbox event. */
  callId: string;
  /** MP3. */
  buffer: ArrayBuffer;
  createdAt: Date;
  /** In seconds. */
  duration: number;
};
export type ZelPbxRecordingType = 'manual' | 'automatic';
type CachedZelPbxRecording = CachedRecording & { channelId: string; recordingType: ZelPbxRecordingType };

/** One of an event's audio files. `classic` is the recording of the classic PBX. */
export type AudioFileId = {
  kind: 'classic' | 'voicemail' | ZelPbxRecordingType;
  channelId: string;
  eventId: string;
};

function openItems<Row>(name: string, schema: string): Table<Row, number> {
  const database = new Dexie(name);
  database.version(1).stores({ items: schema });
  return database.table('items');
}

const callRecordings = openItems<CachedRecording>('CallRecordingDB', '++id,callId,createdAt,buffer,duration');
const voicemails = openItems<CachedRecording>(
  'VoicemailRecordingDB',
  '++id,callId,createdAt,buffer,duration',
);
const zelPbxRecordings = openItems<CachedZelPbxRecording>(
  'ZelPbxRecordingDB',
  '++id,channelId,callId,recordingType,createdAt,buffer,duration,[channelId+callId+recordingType]',
);

function rowsOf({ kind, channelId, eventId }: AudioFileId) {
  if (kind === 'classic') return callRecordings.where({ callId: eventId });
  if (kind === 'voicemail') return voicemails.where({ callId: eventId });
  return zelPbxRecordings.where('[channelId+callId+recordingType]').equals([channelId, eventId, kind]);
}

let deletionCount = 0;

export const getCachedAudio = async (file: AudioFileId): Promise<CachedRecording | null> =>
  (await rowsOf(file).first()) ?? null;

/** Call it before a download. The function that it returns stores the file, unless audio was deleted meanwhile. */
export function prepareCaching({ kind, channelId }: AudioFileId) {
  const deletionCountBefore = deletionCount;
  return async (row: CachedRecording): Promise<void> => {
    if (deletionCount !== deletionCountBefore) return;
    if (kind === 'classic') await callRecordings.add(row);
    else if (kind === 'voicemail') await voicemails.add(row);
    else await zelPbxRecordings.add({ ...row, channelId, recordingType: kind });
  };
}

export async function deleteCachedAudio(file: AudioFileId): Promise<void> {
  deletionCount++;
  await rowsOf(file).delete();
}

/** Removes everything that this computer holds of a call's audio. */
export async function forgetEventAudio(eventId: string): Promise<void> {
  deletionCount++;
  const tables = [callRecordings, voicemails, zelPbxRecordings];
  await Promise.all(tables.map((table) => table.where({ callId: eventId }).delete()));
}
