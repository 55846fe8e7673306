/*
 * Downloads the transcript of a result and shows it in a section that can be scrolled. The query
 * is keyed by the file's address and runs only if the result names a transcript document. A
 * missing file becomes an empty text, other failures become an error with a retry.
 */
import { useQuery } from '@tanstack/react-query';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { downloadFile } from '@/renderer/core/cloud';
import { appLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import { type AssistantResult, TRANSCRIPTS_BUCKET } from '@/renderer/data';
import { Skeleton, SlideOverSection } from '@/renderer/ui';
import { LoadError } from '../../shared/LoadError';
import styles from './AssistantResultDetails.module.css';

/** Without a connection the storage client would go on trying for minutes. */
const DOWNLOAD_LIMIT_MS = 15_000;

async function downloadTranscript(address: string): Promise<string> {
  try {
    return new TextDecoder().decode(await within(DOWNLOAD_LIMIT_MS, downloadFile(address)));
  } catch (error) {
    appLogger.error('Error getting transcript bytes:', error);
    // A missing file counts as an answer: the empty string is falsy, so the text for an
    // unavailable transcript appears. It is logged all the same.
    if ((error as { code?: string }).code === 'storage/object-not-found') return '';
    throw error;
  }
}

export function AssistantTranscript({ result: { assistantId, files } }: { result: AssistantResult }) {
  // Without a transcriptDocId this contains the word undefined; enabled then keeps it from being
  // requested.
  const address = `gs://${TRANSCRIPTS_BUCKET}/transcripts/${assistantId}/${files?.transcriptDocId}.txt`;
  // Once loaded, a transcript never goes stale, so opening the result again uses the cached text.
  // isFetching is also true during a refetch, so a retry swaps the error for the skeleton.
  const { data, isFetching, isError, refetch } = useQuery({
    queryKey: ['assistantTranscript', address],
    queryFn: () => downloadTranscript(address),
    enabled: !!files?.transcriptDocId,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
  const title = t(k.callAssistants_summary_transcript_title);
  return (
    <SlideOverSection icon={<Icons.Transcript size={16} />} headline={title}>
      {isFetching ? (
        <Skeleton type="text" height={50} />
      ) : isError ? (
        <LoadError onRetry={refetch} />
      ) : (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard has to be able to scroll it
        <section aria-label={title} tabIndex={0} className={styles.transcript}>
          {data || t(k.callAssistants_summary_transcript_notAvailable)}
        </section>
      )}
    </SlideOverSection>
  );
}
