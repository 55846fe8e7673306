/*
 * Draws the page that lists what the phone agents recorded, narrowed to open or done results and
 * sorted by one column. Results come from useAssistantData, pass the state filter and sortResults,
 * and end up as rows; contact ids and names are looked up beside that path. Filter and sorting are
 * local state, so both start over when the page is mounted again. A click on a row goes to
 * useResultDetails, which puts the result into the slide-over and tells which row is the current
 * one.
 */
import clsx from 'clsx';
import { useState } from 'react';
import { k, type TranslationEntry, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { InboxAllIllustration } from '@/renderer/assets/illustrations';
import { AssistantResultState } from '@/renderer/data';
import { BasePageLayout, EmptyState, useDebouncedEffect, useNetworkStatus } from '@/renderer/ui';
import { LoadError } from '../shared/LoadError';
import { AssistantResultList } from './AssistantResultList';
import { AssistantResultRow } from './AssistantResultRow';
import styles from './AssistantView.module.css';
import {
  getAssistantTopicColor,
  getSourceNumber,
  isSameResult,
  type Sorting,
  type SortKey,
  sortResults,
} from './assistantResults';
import { useAssistantData } from './useAssistantData';
import { useCallerContacts, useCallerNames } from './useCallerContacts';
import { useResultDetails } from './useResultDetails';

const SPINNER_DELAY_MS = 500;

/**
 * The order here is the order of the buttons in the header. A key must be one that sortResults can
 * compare.
 */
const COLUMNS: [SortKey, TranslationEntry][] = [
  ['name', k.callAssistants_table_column_providedName],
  ['concern', k.callAssistants_table_column_concern],
  ['createdAt', k.callAssistants_table_column_date],
  ['phoneNumber', k.callAssistants_table_column_phoneNumber],
  ['contact', k.callAssistants_table_column_contact],
];

const FILTERS: [AssistantResultState, TranslationEntry][] = [
  [AssistantResultState.OPEN, k.callAssistants_toggle_open],
  [AssistantResultState.DONE, k.callAssistants_toggle_done],
];

/** What the user's AI phone agents took down. */
export function AssistantView() {
  const data = useAssistantData();
  // One failed listener is enough for hasFailed, while results of other assistants may have
  // arrived. The error then stands above the list instead of replacing it.
  const { results, agents, hasFailed, retry } = data;
  const contactIds = useCallerContacts(results);
  // hasSlideOver is also true for a slide-over of another type, whereas shownResult is set for a
  // result alone.
  const { open, shownResult, hasSlideOver } = useResultDetails(data, contactIds);
  const { isNetworkOnline } = useNetworkStatus();
  const [sorting, setSorting] = useState<Sorting>({ key: 'createdAt', isAscending: false });
  // Also serves as the key of the list, so a switch mounts a new list and keeps no state of the
  // old one.
  const [filter, setFilter] = useState<AssistantResultState>(AssistantResultState.OPEN);
  // The empty page goes by the unfiltered results, so the toggle stays within reach when just the
  // chosen state has none.
  const filtered = results.filter(({ state }) => state === filter);
  // Names matter only while the contact column decides the order. For another column the empty
  // list leads to no ids and so to no queries.
  const contactNames = useCallerNames(sorting.key === 'contact' ? filtered : [], contactIds);

  // Called when there is no result in either state. Failure and missing network are checked before
  // loading, so a load that cannot finish offers a retry instead of a spinner. If both apply, the
  // offline text wins.
  function renderEmpty() {
    if (hasFailed || !isNetworkOnline) {
      const text = t(
        isNetworkOnline ? k.global_notification_errorSomethingWentWrong : k.global_notification_errorOffline,
      );
      return (
        <EmptyState
          text={text}
          action={{ text: t(k.global_button_tryAgain_label), onClick: retry }}
          hasBackground={false}
        />
      );
    }
    if (data.isLoading) return <LateSpinner />;
    return (
      <EmptyState
        text={t(k.callAssistants_empty_text)}
        image={<InboxAllIllustration />}
        hasBackground={false}
      />
    );
  }

  const rows = sortResults(filtered, sorting, contactNames);
  return (
    <BasePageLayout
      headline={t(k.callAssistants_header)}
      className={clsx(styles.page, hasSlideOver && styles.besideSlideOver)}
    >
      {results.length === 0 ? (
        renderEmpty()
      ) : (
        <>
          {hasFailed && (
            <div className={styles.error}>
              <LoadError onRetry={retry} />
            </div>
          )}
          <div className={styles.filter}>
            {FILTERS.map(([state, label]) => (
              <button
                key={state}
                type="button"
                aria-pressed={state === filter}
                onClick={() => setFilter(state)}
              >
                {t(label)}
              </button>
            ))}
          </div>
          {rows.length === 0 ? (
            <EmptyState text={t(k.global_text_searchResultsNoResults)} hasBackground={false} />
          ) : (
            <AssistantResultList
              key={filter}
              results={rows}
              header={<TableHeader sorting={sorting} onSort={setSorting} />}
            >
              {(result) => (
                <AssistantResultRow
                  result={result}
                  contactId={contactIds.get(getSourceNumber(result))}
                  color={getAssistantTopicColor(agents, result.primaryTopic)}
                  isCurrent={isSameResult(result, shownResult)}
                  onClick={() => open(result)}
                />
              )}
            </AssistantResultList>
          )}
        </>
      )}
    </BasePageLayout>
  );
}

/**
 * A click on the sorted column turns its direction, a click on another one starts it ascending.
 * From createdAt descending, createdAt again gives !true || !false, so ascending, while name is
 * ascending through !isSorted alone.
 */
function TableHeader({ sorting, onSort }: { sorting: Sorting; onSort: (sorting: Sorting) => void }) {
  const Arrow = sorting.isAscending ? Icons.NavigateUp : Icons.NavigateDown;
  return (
    <div className={clsx(styles.columns, styles.header)}>
      {COLUMNS.map(([key, label]) => {
        const isSorted = key === sorting.key;
        return (
          <button
            key={key}
            type="button"
            aria-pressed={isSorted}
            className={styles.sort}
            onClick={() => onSort({ key, isAscending: !isSorted || !sorting.isAscending })}
          >
            <span>{t(label)}</span>
            {isSorted && <Arrow size={16} />}
          </button>
        );
      })}
    </div>
  );
}

/** A fast start shows no flicker. */
function LateSpinner() {
  const [isDue, setIsDue] = useState(false);
  useDebouncedEffect(() => setIsDue(true), [], SPINNER_DELAY_MS);
  // Before the delay is over this is false, which React draws as nothing.
  return isDue && <EmptyState loading hasBackground={false} />;
}
