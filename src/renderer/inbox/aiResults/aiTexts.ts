/*
 * Converts AI results into plain text for copying and into HTML for summaries and call notes. The
 * plain text functions end in the shared attribution, while the HTML functions escape all AI text
 * and add none. Missing results come out as an empty string, apart from summaryHtmlToText, which
 * attributes whatever it is given.
 */
import { k, t } from '@/i18n';
import { escapeHtml, htmlToText } from '@/renderer/core/html';
import type { InboxEventDocumentation } from '@/renderer/data';

type Parts = InboxEventDocumentation;
/**
 * One entry of the list, with the optional wrappers around it removed.
 */
export type SmartAnswer = NonNullable<NonNullable<Parts['smartAnswers']>['items']>[number];

/** Every AI result that leaves the app as text says where it comes from. */
function appendAiAttribution(text: string): string {
  const label = t(k.callTranscriptionView_transcription_createdWithParlonaAi);
  const address = t(k.callTranscriptionView_transcription_createdWithParlonaAi_url);
  return `${text}\n\n[${label}](${address})`;
}

export function summaryToHtml(summary: Parts['summary']): string {
  // Key points win over the text; an empty list has length 0 and falls through to it.
  if (summary?.keyPoints?.length) {
    return `<ul>${summary.keyPoints.map((point) => `<li><p>${escapeHtml(point)}</p></li>`).join('')}</ul><p></p>`;
  }
  return summary?.text ? `<p>${escapeHtml(summary.text)}</p>` : '';
}

/** The attribution is added after the conversion, which would fold its line breaks into a blank. */
export const summaryHtmlToText = async (html: string): Promise<string> =>
  appendAiAttribution(await htmlToText(html));

export function transcriptToText(
  ownName: string,
  remoteName: string,
  transcription: Parts['transcription'],
): string {
  // Speaker 0 is the user, and every other number gets the remote name.
  const lines = transcription?.items?.map(
    ({ speaker, text }) => `${speaker === 0 ? ownName : remoteName}: ${text}`,
  );
  return lines ? appendAiAttribution(lines.join('\n')) : '';
}

export function todosToText(actionItem: Parts['actionItem']): string {
  const lines = actionItem?.items?.map(({ checked, text }) => `[${checked ? 'x' : ' '}] ${text}`);
  return lines ? appendAiAttribution(lines.join('\n')) : '';
}

export function formatSmartAnswersAsText({ items }: { items?: SmartAnswer[] }): string {
  if (!items?.length) return '';
  // The title replaces the question only if there is one. Items without an answer stay in this
  // version, unlike in the HTML one.
  const blocks = items.map(({ title, question, answer }) => `${title ?? question}\n${answer}`);
  return appendAiAttribution(blocks.join('\n\n'));
}

export function formatSmartAnswersAsHtml({
  items = [],
  locale,
}: {
  items?: SmartAnswer[];
  locale: string;
}): string {
  // Unanswered questions are dropped first, so that a list with nothing but those yields '' and
  // not a lone "pasted on" heading.
  const paragraphs = items
    .filter(({ answer }) => answer)
    .map(
      ({ title, question, answer }) =>
        `<p><br/><strong>${escapeHtml(title ?? question)}</strong><br/>${escapeHtml(answer)}</p>`,
    );
  if (paragraphs.length === 0) return '';
  const pastedOn = t(k.callDetailSummary_text_smartAnswersPastedOn, new Date().toLocaleString(locale));
  return `<em>${escapeHtml(pastedOn)}</em>${paragraphs.join('')}<p></p>`;
}
