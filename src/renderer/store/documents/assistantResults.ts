/*
 * Changes single fields of an assistant result's document: its state, its primary topic or its
 * note. The exported setters share one update, which leaves fields it isn't given as they are.
 * Nothing is caught here, so a failed write rejects to the caller.
 */
import { loadDatabase } from '@/renderer/core/cloud';
import { documentPaths } from '@/renderer/core/paths';
import { type AssistantResult, type AssistantResultState, Timestamp } from '@/renderer/data';

async function updateResult(
  { assistantId, id }: AssistantResult,
  fields: Record<string, unknown>,
): Promise<void> {
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.assistantResult(assistantId, id)), fields);
}

export const setAssistantResultState = (result: AssistantResult, state: AssistantResultState) =>
  updateResult(result, { state });

export const setAssistantResultPrimaryTopic = (result: AssistantResult, primaryTopic: string) =>
  updateResult(result, { primaryTopic });

export function updateAssistantResultNote(result: AssistantResult, content: string): Promise<void> {
  // The update replaces the whole note, so the first creation time has to be written again with
  // every edit; a result without a note starts at the present time.
  const createdAt = Timestamp.fromMillis(result.note?.createdAt ?? Date.now());
  return updateResult(result, { note: { content, createdAt, updatedAt: Timestamp.now() } });
}
