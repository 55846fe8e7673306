/*
 * Serves the routes for logging a call: they take draft edits, describe the choices for outcomes
 * and task types, and create tasks. Edits go straight on to the drafts' keeper with the signed-in
 * person. A new task goes first to the CRMs' list and then, if the call's inbox event exists, into
 * a document under the call's channel.
 */
import { randomUUID } from 'node:crypto';
import { zTaskData } from '@/renderer/data';
import type { ServiceContext } from '../backEnd';
import { type Route, route } from '../router';
import { type CallLogDrafts, zCallLogDraft, zCallReference } from './CallLogDrafts';
import type { Crms } from './Crms';
import { ofIntegration } from './requestSchemas';

const OUTCOMES = ['Connected', 'Left live message', 'Left voicemail', 'No answer', 'Busy', 'Wrong number'];
const TASK_TYPES = ['Call', 'Email', 'To-do'];

/**
 * The key is the label in capitals with each character outside letters, digits and underscore
 * replaced, so "Left live message" gives LEFT_LIVE_MESSAGE and "To-do" gives TO_DO.
 */
const describeField = (label: string, options: string[]) => ({
  label,
  type: 'SELECT',
  options: options.map((option) => ({ label: option, key: option.toUpperCase().replace(/\W/g, '_') })),
});

export function createCallLogRoutes(
  { documents }: ServiceContext,
  crms: Crms,
  callLogs: CallLogDrafts,
): Route[] {
  return [
    route('POST /pendrel/call-log-drafts.edit', { body: zCallLogDraft }, ({ person, body }) =>
      callLogs.edit(person, body),
    ),
    route('GET /pendrel/call-logs.outcome.describe', { query: ofIntegration }, () =>
      describeField('Outcome', OUTCOMES),
    ),
    route('GET /pendrel/tasks.type.describe', { query: ofIntegration }, () =>
      describeField('Type', TASK_TYPES),
    ),
    route(
      'POST /pendrel/tasks.create',
      { body: ofIntegration.extend({ data: zTaskData.extend({ attributes: zCallReference }) }) },
      ({ person, body: { integrationName: source, data } }) => {
        const id = randomUUID();
        const { channelId, sessionId } = data.attributes;
        // The attributes stay within the task, because Crms.tasks filters by their sessionId.
        crms.addTask({ ...data, source });
        // The task's document is found by the call's session; the new id is only a field in it.
        const channel = `Accounts/${person.accountId}/channels/${channelId}`;
        // The call may have been deleted.
        if (documents.get(`${channel}/inbox-events/${sessionId}`))
          documents.update(`${channel}/tasks/${sessionId}`, { id, source, owner: person.webUserId });
        return id;
      },
    ),
  ];
}
