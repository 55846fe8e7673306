import { downloadChannelRecording, recordingsApi } from '@/renderer/core/api';
import { DAY_MS } from '@/renderer/core/formats';
import { getAudioDuration } from '@/renderer/core/formats/getAudioDuration';
import { getClockGapMs } from '@/renderer/core/http';
import { audioLogger } from '@/renderer/core/logging';
import type { InboxEvent } from '@/renderer/data';
import { type AudioFileId, type CachedRecording, downloadIntoCache, getCachedAudio } from './audioCache';

const RECORDING_SETTLES_MS = 10 * 60_000;
const OBJECT_URL_LIFETIME_MS = 60_000;

export type CallTimes = Pick<InboxEvent['call'], 'startedAt' | 'terminatedAt'>;

/** The classic PBX may still replace a recording shortly after its call, so a young one isn't kept. */
function shouldRefetchRecording({ startedAt, terminatedAt }: CallTimes): boolean {
  const nowMs = Date.now() + getClockGapMs();
  return terminatedAt
    ? nowMs < terminatedAt.seconds * 1000 + RECORDING_SETTLES_MS
    : nowMs <= startedAt.seconds * 1000 + DAY_MS;
}

const download = ({ kind, channelId, eventId }: AudioFileId) =>
  kind === 'classic'
    ? recordingsApi.getRecordingForEvent(channelId, eventId)
    : downloadChannelRecording(kind, channelId, eventId);

/** The file from this computer, or else from the service. It plays even when the local database fails. */
export async function fetchAudio(file: AudioFileId, call: CallTimes): Promise<CachedRecording> {
  const { kind, channelId, eventId } = file;
  const logger = audioLogger.withContext({ inboxId: eventId });
  const subject = `channel ${channelId}, event ${eventId}, ${kind}`;

  const cached = await getCachedAudio(file).catch((error) =>
    logger.warn('Could not read cached audio', error),
  );
  if (cached) return cached;

  const downloadRow = async () => {
    const buffer = await download(file);
    logger.info(`Call recording fetched for ${subject}`);
    return { callId: eventId, buffer, createdAt: new Date(), duration: await getAudioDuration(buffer) };
  };
  const isTooYoung = kind === 'classic' && shouldRefetchRecording(call);
  logger.info(`${isTooYoung ? 'Not caching' : 'Caching'} audio for ${subject}`);
  return isTooYoung ? downloadRow() : downloadIntoCache(file, downloadRow);
}

/** An address from which the file can be saved during the next minute. */
export async function getDownloadUrl(file: AudioFileId): Promise<string> {
  if (file.kind === 'classic') return recordingsApi.getRecordingUrlForEvent(file.channelId, file.eventId);
  const address = URL.createObjectURL(new Blob([await download(file)], { type: 'audio/mp3' }));
  setTimeout(() => URL.revokeObjectURL(address), OBJECT_URL_LIFETIME_MS);
  return address;
}
