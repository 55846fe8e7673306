/*
 * Carries out the copy and delete actions that the result menus share, and reports each to
 * analytics under the name of the result.
 */
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { InboxEventIdentifier } from '@/renderer/data';
import { markDocumentationDeleted } from '@/renderer/store';
import { copyToClipboard } from '@/renderer/ui';

const PARTS = { summary: 'summary', todos: 'actionItem', transcription: 'transcription' } as const;

type AiResult = keyof typeof PARTS;

/** For the "Copy" entry of a result's menu in the event detail. */
export function copyResult(result: AiResult, text: string): void {
  // The copy is not awaited, so the event is tracked whatever its outcome.
  void copyToClipboard(text);
  amplitudeTrack({
    name: 'Content Manually Copied',
    properties: {
      copy_button_location: 'inbox_event_detail',
      copy_content_type: result,
      copy_destination: 'clipboard',
      copy_scope: result === 'summary' ? 'single' : 'all',
      copy_trigger: 'menu_item',
    },
  });
}

export async function deleteResult(result: AiResult, { accountId, channelId, docId }: InboxEventIdentifier) {
  // If this rejects, the error goes to the caller and no deletion is tracked.
  await markDocumentationDeleted(accountId, channelId, docId, PARTS[result]);
  amplitudeTrack({ name: 'AI Feature Result Deleted', properties: { call_id: docId, ai_feature: result } });
}
