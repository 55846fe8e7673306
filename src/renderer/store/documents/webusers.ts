/*
 * Replaces only the status note in a colleague's document; the update rejects if that document
 * does not exist.
 */
import { loadDatabase } from '@/renderer/core/cloud';
import { documentPaths } from '@/renderer/core/paths';

export async function writeStatusNote(
  accountId: string,
  webuserId: string,
  statusNote: string,
): Promise<void> {
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.webuser(accountId, webuserId)), { statusNote });
}
