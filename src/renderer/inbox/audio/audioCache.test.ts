/*
 * Checks against an in-memory IndexedDB that deletions hit the right rows and win over a running
 * download. The fake has to be imported before audioCache, because Dexie looks for the global
 * IndexedDB when it is loaded.
 */
import 'fake-indexeddb/auto';
import { expect, it } from 'vitest';
import {
  type AudioFileId,
  deleteCachedAudio,
  downloadIntoCache,
  forgetEventAudio,
  getCachedAudio,
} from './audioCache';

const file = (kind: AudioFileId['kind'], eventId: string, channelId = 'sales') => ({
  kind,
  eventId,
  channelId,
});
const download = ({ eventId }: AudioFileId) => ({
  callId: eventId,
  buffer: new ArrayBuffer(1),
  createdAt: new Date(),
  duration: 1,
});
const areCached = (files: AudioFileId[]) =>
  Promise.all(files.map(async (each) => (await getCachedAudio(each)) !== null));

it('deletes one recording alone, and all audio of an event together', async () => {
  const files = [
    file('manual', 'a'),
    file('manual', 'a', 'support'),
    file('automatic', 'a'),
    file('classic', 'a'),
    file('voicemail', 'a'),
    file('voicemail', 'b'),
  ];
  for (const each of files) await downloadIntoCache(each, async () => download(each));

  // The 'support' row has the same kind and event and must survive, as the channel is part of what
  // identifies a manual recording.
  await deleteCachedAudio(file('manual', 'a'));
  expect(await areCached(files)).toEqual([false, true, true, true, true, true]);
  await forgetEventAudio('a');
  expect(await areCached(files)).toEqual([false, false, false, false, false, true]);
});

it('does not put back a file that was deleted during its download', async () => {
  const voicemail = file('voicemail', 'c');
  // The deletion runs inside the download callback, so it finds no row yet and the result arrives
  // after it.
  await downloadIntoCache(voicemail, async () => {
    await forgetEventAudio('c');
    return download(voicemail);
  });
  expect(await getCachedAudio(voicemail)).toBeNull();
});
