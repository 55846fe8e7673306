/*
 * Chooses what stands in the place of the contact list. The trimmed text decides between browsing
 * and searching; both hooks run on each render, and the state of one of them is handed down. From
 * that state follows a hint, a skeleton, an error, an empty state or the rows, checked in this
 * order. A hidden status line tells screen readers the number of hits.
 */
import { k, t } from '@/i18n';
import { ContactsEmptyIllustration } from '@/renderer/assets/illustrations';
import type { ContactScope } from '@/renderer/data';
import { showDialog, useAppDispatch, useIntegrationsState } from '@/renderer/store';
import { Button, ButtonSize, EmptyState, InlineBanner } from '@/renderer/ui';
import { ConnectContactsState } from '../ConnectContactsState';
import { CrmErrorState } from '../CrmErrorState';
import { ContactRowSkeleton } from '../rows/ContactRowSkeleton';
import { startContactCreation } from '../startContactCreation';
import styles from './ContactList.module.css';
import { ContactListRows } from './ContactListRows';
import { type ContactListState, useBrowsedContacts, useFoundContacts } from './useContactList';

/**
 * Measured after trimming, so " ab " has 2 characters and gets the hint.
 */
const MIN_SEARCH_LENGTH = 3;
const SKELETON_ROWS = Array.from({ length: 15 }, (_, index) => index);

type ContactListProps = { scope: ContactScope; text: string; onClearSearch: () => void };

/** The contacts of a scope, or those found for the text, or the reason why there are none. */
export function ContactList({ scope, text, onClearSearch }: ContactListProps) {
  const query = text.trim();
  const isSearching = query.length >= MIN_SEARCH_LENGTH;
  // True only for an empty query. With 1 or 2 characters both hooks get false, as there is neither
  // browsing nor searching.
  const browsed = useBrowsedContacts(scope, query === '');
  const found = useFoundContacts(query, scope, isSearching);
  // Rows that can't take the focus aren't hits and would make the announced number too high.
  const hitCount = found.rows.filter(({ isFocusable }) => isFocusable).length;
  // A failed search without hits isn't announced as zero results. If there are some hits despite
  // the error, their number is still read out.
  const hasFailed = !!found.error && hitCount === 0;
  // The status paragraph stays in place even when empty, because screen readers announce changes
  // within a live region that exists already.
  return (
    <>
      <p role="status" className="sr-only">
        {isSearching &&
          !found.isLoading &&
          !hasFailed &&
          t(k.global_searchInputDescription_results, hitCount)}
      </p>
      <Content
        list={isSearching ? found : browsed}
        query={query}
        isSearching={isSearching}
        onClearSearch={onClearSearch}
      />
    </>
  );
}

type ContentProps = {
  list: ContactListState;
  query: string;
  isSearching: boolean;
  onClearSearch: () => void;
};

function Content({ list, query, isSearching, onClearSearch }: ContentProps) {
  // What is left in `rowProps` goes on to the rows untouched, such as the loading of further
  // pages.
  const { rows, isLoading, error, reload, ...rowProps } = list;
  // Has to come first: for such a short query `list` is the browsed one, which says nothing about
  // the text.
  if (query && !isSearching) return <p className={styles.hint}>{t(k.omnibar_minCharacters_description)}</p>;
  if (isLoading) {
    return (
      <div role="status" aria-label={t(k.contactList_text_emptyStateLoading)} className={styles.skeleton}>
        {SKELETON_ROWS.map((index) => (
          <ContactRowSkeleton key={index} />
        ))}
      </div>
    );
  }
  // An error takes the whole space only if there are no rows. Otherwise it becomes a banner above
  // them, and what is loaded stays usable.
  if (rows.length === 0) {
    if (error) return <CrmErrorState error={error} onReload={reload} />;
    return isSearching ? <NoResults onClearSearch={onClearSearch} /> : <ContactsEmptyState />;
  }
  return (
    <>
      {error && (
        <InlineBanner
          className={styles.error}
          message={error.message}
          actions={
            <Button buttonSize={ButtonSize.SMALL} onClick={reload}>
              {t(k.appMenu_contextButton_reload)}
            </Button>
          }
        />
      )}
      {/* Each search starts at its best hit. */}
      <ContactListRows key={query} rows={rows} {...rowProps} />
    </>
  );
}

const NoResults = ({ onClearSearch }: { onClearSearch: () => void }) => (
  <EmptyState
    image={<ContactsEmptyIllustration />}
    title={t(k.omnibar_result_empty_headline)}
    text={t(k.omnibar_result_empty_description)}
    action={{ text: t(k.omnibar_result_empty_button_label), onClick: onClearSearch }}
  />
);

/**
 * `every` is also true for an empty array, so a user without any integration is asked to connect
 * one, too. Without the right to write contacts, neither state offers an action.
 */
function ContactsEmptyState() {
  const dispatch = useAppDispatch();
  const { connectedIntegrations, grantedFeatures } = useIntegrationsState();
  const canWrite = grantedFeatures.includes('CONTACT_WRITE');
  // Everybody has the company's own address book, which takes contacts but brings none.
  if (connectedIntegrations.every(({ name }) => name === 'PARLONA')) {
    return (
      <ConnectContactsState
        onConnect={canWrite ? () => dispatch(showDialog({ type: 'settings' })) : undefined}
      />
    );
  }
  const create = {
    text: t(k.contactList_button_emptyStateCreateContacts_label),
    onClick: () => dispatch(startContactCreation('Contacts Empty State')),
  };
  return (
    <EmptyState
      image={<ContactsEmptyIllustration />}
      title={t(k.contactList_title_emptyStateNoContacts)}
      text={t(k.contactList_text_emptyStateNoContacts)}
      action={canWrite ? create : undefined}
    />
  );
}
