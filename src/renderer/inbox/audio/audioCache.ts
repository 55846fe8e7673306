import Dexie, { type Table } from 'dexie';
import { audioLogger } from '@/renderer/core/logging';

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

export const getCachedAudio = async (file: AudioFileId): Promise<CachedRecording | null> =>
  (await rowsOf(file).first()) ?? null;

/** A download that a deletion overtakes must not put its file back. */
const runningDownloads = new Set<AudioFileId>();

function abandonDownloads(eventId: string, kind?: AudioFileId['kind']): void {
  for (const file of runningDownloads) {
    if (file.eventId === eventId && (!kind || file.kind === kind)) runningDownloads.delete(file);
  }
}

/** Runs the download and stores its result. The result is returned even when the local database fails. */
export async function downloadIntoCache(
  file: AudioFileId,
  download: () => Promise<CachedRecording>,
): Promise<CachedRecording> {
  const running = { ...file };
  runningDownloads.add(running);
  try {
    const row = await download();
    if (runningDownloads.has(running)) {
      await addRow(file, row).catch((error) => audioLogger.warn('Could not cache audio', error));
    }
    return row;
  } finally {
    runningDownloads.delete(running);
  }
}

function addRow({ kind, channelId }: AudioFileId, row: CachedRecording) {
  if (kind === 'classic') return callRecordings.add(row);
  if (kind === 'voicemail') return voicemails.add(row);
  return zelPbxRecordings.add({ ...row, channelId, recordingType: kind });
}

export async function deleteCachedAudio(file: AudioFileId): Promise<void> {
  abandonDownloads(file.eventId, file.kind);
  await rowsOf(file).delete();
}

/** Removes everything that this computer holds of a call's audio. */
export async function forgetEventAudio(eventId: string): Promise<void> {
  abandonDownloads(eventId);
  const tables = [callRecordings, voicemails, zelPbxRecordings];
  await Promise.all(tables.map((table) => table.where({ callId: eventId }).delete()));
}
