import { randomUUID } from 'node:crypto';
import { zTaskData } from '@/renderer/data';
import type { ServiceContext } from '../backEnd';
import { type Route, route } from '../router';
import { CallLogDrafts, zCallLogDraft, zCallReference } from './CallLogDrafts';
import type { Crms } from './Crms';
import { ofIntegration } from './requestSchemas';

const OUTCOMES = ['Connected', 'Left live message', 'Left voicemail', 'No answer', 'Busy', 'Wrong number'];
const TASK_TYPES = ['Call', 'Email', 'To-do'];

const describeField = (label: string, options: string[]) => ({
  label,
  type: 'SELECT',
  options: options.map((option) => ({ label: option, key: option.toUpperCase().replace(/\W/g, '_') })),
});

export function createCallLogRoutes(context: ServiceContext, crms: Crms): Route[] {
  const drafts = new CallLogDrafts(context, crms);
  return [
    route('POST /pendrel/call-log-drafts.edit', { body: zCallLogDraft }, ({ person, body }) =>
      drafts.edit(person, body),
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
        crms.addTask({ ...data, source });
        const path = `Accounts/${person.accountId}/channels/${channelId}/tasks/${sessionId}`;
        context.documents.update(path, { id, source, owner: person.webUserId });
        return id;
      },
    ),
  ];
}
