/*
 * Renders the slide-over section for a follow-up task and keeps no task state of its own. Each
 * edit goes to session.setTask as a partial change, and the subscriptions in useSessionState bring
 * the merged task back for the next render. The CRM's task types decide what appears: a skeleton
 * while they or the stored log load, an error with a retry if the query fails, and nothing if
 * there are no types. Once the task is created, the controls are disabled.
 */
import { k, t } from '@/i18n';
import { LoadError } from '@/renderer/ai/shared/LoadError';
import { twoDigits } from '@/renderer/core/formats/timeFormats';
import { Timestamp } from '@/renderer/data';
import type { CallLogSession } from '@/renderer/store';
import { Select, Skeleton, SlideOverSection, TextArea, TextInput } from '@/renderer/ui';
import { useSessionState } from '../useCallLogSession';
import { DateTimeField } from './DateTimeField';
import { getTaskTypeLabel, useTaskTypeOptions } from './fieldOptions';
import styles from './TaskForm.module.css';

/** Stands first in the list of types; without a type no task is created. */
const NO_TYPE = { id: 'empty', displayValue: '...' };

/**
 * Uses local date parts because setDue reads its text as local time; a UTC string could name a
 * neighbouring day. Months count from 0, so March arrives as 2 and needs the 1 added.
 */
const toDateValue = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-');
const toTimeValue = (date: Date) => [date.getHours(), date.getMinutes()].map(twoDigits).join(':');

type TaskFormProps = { session: CallLogSession; integrationName: string };

/** The follow-up task that is created in the CRM when the call log is pushed. */
export function TaskForm({ session, integrationName }: TaskFormProps) {
  const task = useSessionState(session, 'task');
  const isTaskCreated = useSessionState(session, 'isTaskCreated');
  const isStoredLogLoading = useSessionState(session, 'noteLoading');
  const { taskTypeOptions = [], isLoading, isError, refetch } = useTaskTypeOptions(integrationName);
  if (isLoading || isStoredLogLoading) return <Skeleton type="block" height={50} />;
  if (isError) {
    return (
      <SlideOverSection headline={t(k.callLogging_slideOver_task_headline)}>
        <LoadError onRetry={() => void refetch()} />
      </SlideOverSection>
    );
  }
  const [firstType] = taskTypeOptions;
  if (!firstType) return null;

  const typeLabel = getTaskTypeLabel(integrationName);
  const type = task.type ?? NO_TYPE;
  // While there is text, the list leaves out the empty choice, so a written task can't lose its
  // type there.
  const hasText = task.title !== '' || task.content !== '';
  const [date, time] = [toDateValue(task.due.toDate()), toTimeValue(task.due.toDate())];
  /** No task is created without a type, so whatever is written has one, and loses it when it is deleted again. */
  const setText = (changes: { title: string } | { content: string }) => {
    // Merged first, because task still holds the text from before this edit.
    const { title, content } = { ...task, ...changes };
    const isOther = task.type && task.type.id !== firstType.id;
    // A type other than the first stays, with or without text. Otherwise a title typed into an
    // empty form brings the first type, and emptying both fields brings undefined, which is shown
    // as NO_TYPE.
    session.setTask({ ...changes, type: isOther ? task.type : title || content ? firstType : undefined });
  };
  // Text without an offset, such as 2025-03-05T14:30, is parsed as local time. The date and the
  // time field each pass their new half together with the other half of the current due time.
  const setDue = (local: string) => session.setTask({ due: Timestamp.fromDate(new Date(local)) });

  return (
    <SlideOverSection headline={t(k.callLogging_slideOver_task_headline)}>
      <div className={styles.form}>
        <Select
          value={type.id}
          disabled={isTaskCreated}
          onChange={(chosenId) =>
            session.setTask({ type: taskTypeOptions.find(({ id }) => id === chosenId) })
          }
        >
          <Select.Trigger label={typeLabel} placeholder={typeLabel}>
            {type.displayValue}
          </Select.Trigger>
          <Select.List>
            {[...(hasText ? [] : [NO_TYPE]), ...taskTypeOptions].map(({ id, displayValue }) => (
              <Select.List.Item key={id} value={id}>
                {displayValue}
              </Select.List.Item>
            ))}
          </Select.List>
        </Select>
        <div className={styles.due}>
          <DateTimeField
            type="date"
            value={date}
            min={toDateValue(new Date())}
            disabled={isTaskCreated}
            onChange={(value) => setDue(`${value}T${time}`)}
          />
          <DateTimeField
            type="time"
            value={time}
            disabled={isTaskCreated}
            onChange={(value) => setDue(`${date}T${value}`)}
          />
        </div>
        <TextInput
          label={t(k.callLogging_slideOver_taskTitle_label)}
          placeholder={t(k.callLogging_slideOver_taskTitle_placeholder)}
          value={task.title}
          disabled={isTaskCreated}
          onChange={(title) => setText({ title })}
        />
        <TextArea
          id="task-input"
          label={t(k.callLogging_slideOver_taskNote_label)}
          placeholder={t(k.callLogging_slideOver_taskNote_placeholder)}
          value={task.content}
          disabled={isTaskCreated}
          onChange={(content) => setText({ content })}
        />
      </div>
    </SlideOverSection>
  );
}
