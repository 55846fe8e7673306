import { deleteChannelRecordingFile, inboxEventsApi } from '@/renderer/core/api';
import { HttpError } from '@/renderer/core/http';
import { audioLogger } from '@/renderer/core/logging';
import { markDocumentationDeleted } from '@/renderer/store';
import {
  type AudioFileId,
  deleteCachedAudio,
  forgetEventAudio,
  type ZelPbxRecordingType,
} from './audioCache';

// Each of these rejects when the service refuses. The local copy goes first: it can always be downloaded again.

export async function deleteVoicemail(channelId: string, eventId: string): Promise<void> {
  await forgetEventAudio(eventId);
  await inboxEventsApi.deleteVoicemail(channelId, eventId);
}

export async function deleteZelEvent(channelId: string, eventId: string): Promise<void> {
  await forgetEventAudio(eventId);
  await inboxEventsApi.deleteZelEvent(channelId, eventId);
}

export async function deleteRecording(accountId: string, file: AudioFileId): Promise<void> {
  const { kind, channelId, eventId } = file;
  await deleteCachedAudio(file).catch((error) =>
    audioLogger.withContext({ inboxId: eventId }).error('Could not delete recording from cache', error),
  );
  if (kind === 'classic') await inboxEventsApi.deleteRecording(accountId, channelId, eventId);
  else if (kind !== 'voicemail') await deleteChannelRecording(kind, accountId, channelId, eventId);
}

/** The file goes before the event says so, so that a recording shown as deleted is really gone. */
async function deleteChannelRecording(
  type: ZelPbxRecordingType,
  accountId: string,
  channelId: string,
  eventId: string,
): Promise<void> {
  const subject = `account ${accountId}, channel ${channelId}, event ${eventId}, ${type}`;
  audioLogger.info(`Deleting recording file (mp3) for ${subject}`);
  await deleteChannelRecordingFile(type, channelId, eventId).catch((error) => {
    // An earlier attempt may have got this far.
    if (!(error instanceof HttpError && error.status === 404)) throw error;
  });
  audioLogger.info(`Deleting recording for ${subject}`);
  await markDocumentationDeleted(accountId, channelId, eventId, `${type}Recording`);
}
