/*
 * Turns a call's finished smart answers into HTML paragraphs and adds them to the note in the
 * matching call log.
 */
import type { InboxEventDocumentation } from '@/renderer/data';
import type { Documents, Person } from '../backEnd';
import { escapeHtml } from '../escapeHtml';

type Answers = NonNullable<InboxEventDocumentation['smartAnswers']>;
type Note = { content: string; createdAt: Date };

/** Where the question set says so, its answers join what the call's note holds already. */
export function copyAnswersToNote(documents: Documents, { uid, webUserId }: Person, eventPath: string): void {
  const event = documents.get(eventPath);
  const { smartAnswers } = (event?.documentation ?? {}) as { smartAnswers?: Answers };
  if (smartAnswers?.status !== 'success') return;
  const set = documents.get(`SmartAnswersConfigs/${uid}/sets/${smartAnswers.setId}`);
  // Questions without an answer are dropped, and if none is left the note stays untouched.
  const answers = smartAnswers.items?.filter(({ answer }) => answer) ?? [];
  if (!set?.autoCopyToNote || answers.length === 0) return;

  // The log has the same id as the event and lies in the collection beside it:
  // `channels/c1/inbox-events/a1` becomes `channels/c1/call-logs/a1`.
  const logPath = eventPath.replace('/inbox-events/', '/call-logs/');
  const log = documents.get(logPath);
  const note = log?.note as Note | undefined;
  const copied = answers.map(
    ({ title, question, answer }) =>
      `<p><strong>${escapeHtml(title ?? question)}</strong><br/>${escapeHtml(answer)}</p>`,
  );
  const now = new Date();
  // An owner or creation time that is already there is kept. Each run appends, whatever the note
  // holds.
  documents.update(logPath, {
    owner: log?.owner ?? webUserId,
    note: {
      content: (note?.content ?? '') + copied.join(''),
      createdAt: note?.createdAt ?? now,
      updatedAt: now,
    },
  });
}
