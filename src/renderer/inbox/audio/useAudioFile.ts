import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { audioLogger } from '@/renderer/core/logging';
import { type AudioFileId, deleteCachedAudio } from './audioCache';
import { type CallTimes, fetchAudio } from './fetchAudio';

/** Loads a file as soon as its event reports it ready. `retry` is there when that has failed. */
export function useAudioFile(file: AudioFileId, call: CallTimes, isReady: boolean) {
  const { data, isError, isFetching, refetch } = useQuery({
    queryKey: ['audio', file.kind, file.channelId, file.eventId],
    enabled: isReady,
    // The local database is the cache, and it answers offline too.
    networkMode: 'always',
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
    retry: false,
    queryFn: () =>
      fetchAudio(file, call).catch((error) => {
        audioLogger.withContext({ inboxId: file.eventId }).error('Error while loading call recording', error);
        throw error;
      }),
  });
  return { audioFile: data ?? null, retry: isError && !isFetching ? () => void refetch() : undefined };
}

/** A colleague may have deleted what this computer still holds. */
export function useForgetDeletedAudio({ kind, channelId, eventId }: AudioFileId, isDeleted: boolean): void {
  useEffect(() => {
    if (!isDeleted) return;
    deleteCachedAudio({ kind, channelId, eventId }).catch((error) =>
      audioLogger.warn('Could not delete recording from cache', error),
    );
  }, [isDeleted, kind, channelId, eventId]);
}
