import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { twoDigits } from '@/renderer/core/formats/timeFormats';
import { escapeHtml } from '@/renderer/core/html/escapeHtml';
import type { CallLogSessionTask } from '../documents/callLogs';

const toHtml = (text: string) => escapeHtml(text).replaceAll('\n', '<br/>');

/** Says in the CRM which call a task comes from: who, when, and the number. */
export function buildTaskFooter(call: CallRecord, phoneNumber: string, contact: ContactRecord): string {
  const start = new Date(call.establishedAt ?? Date.now());
  const day = [start.getDate(), start.getMonth() + 1, start.getFullYear()].map(twoDigits).join('.');
  const time = [start.getHours(), start.getMinutes()].map(twoDigits).join(':');
  return [getContactDisplayName(contact).title, `${day} ${time}`, phoneNumber].join('\n');
}

/** What the CRM is told of the task form; none while no type is chosen. */
export function buildCrmTask({ title, content, type, due }: CallLogSessionTask, footer?: string) {
  if (!type) return undefined;
  return {
    title,
    content: footer ? `${toHtml(content) || ' '}<br/><br/><i>${toHtml(footer)}</i>` : toHtml(content),
    dueAt: due.toMillis(),
    type: type.id || type.displayValue,
  };
}
