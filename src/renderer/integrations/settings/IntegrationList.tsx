/*
 * Lists the integrations that can be connected, with a search field above them and keyboard focus
 * that moves through the rows. useRows joins the store's catalogue and connections with the Teams
 * status sync, narrows them by the query and lets visibleIntegrations decide which remain. Each
 * row leads to the detail page if it is connected, and to the connect page otherwise. In the setup
 * a row may have no page, and is then shown but can't be opened or focused.
 */
import clsx from 'clsx';
import { Fragment, type ReactNode, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { searchLocalDocuments, splitSearchHits } from '@/renderer/contacts/search/searchLocalDocuments';
import {
  canLogCalls,
  type IntegrationRenderInfo,
  useCurrentUser,
  useFeatureFlags,
  useGuardedNavigate,
  useIntegrationsState,
  visibleIntegrations,
} from '@/renderer/store';
import {
  Divider,
  SearchHighlightText,
  SearchInput,
  TestAccountOnlyFieldset,
  useFocusWhen,
  useListKeyboardFocus,
} from '@/renderer/ui';
import {
  teamsStatusSyncIntegration,
  useTeamsPresenceIntegration,
} from '../teams/useTeamsPresenceIntegration';
import styles from './IntegrationList.module.css';
import { IntegrationLogo, IntegrationStatusBadge } from './IntegrationMarks';
import { useIntegrationPaths } from './useIntegrationPaths';

/** Everything that can be connected, what is connected first. */
export function IntegrationList({ skipLink }: { skipLink?: ReactNode }) {
  const [search, setSearch] = useState('');
  // Only the query is trimmed. The input keeps the raw text, or a space between two words would
  // vanish while it is typed.
  const query = search.trim();
  const rows = useRows(query);
  const { isSetup } = useIntegrationPaths();
  const list = useRef<HTMLUListElement>(null);
  // In the setup a connected CRM has a page only for its call logging.
  const hasPage = (row: IntegrationRenderInfo) =>
    !isSetup || !row.connectedIntegration || canLogCalls(row.integration);
  // A row is remembered by its id and not by its position, since positions shift with the search.
  // Rows without a page are marked so that the focus can pass them by.
  const { focusIndex, setFocusedKey, resetFocusIndex } = useListKeyboardFocus(
    rows.map((row) => ({ key: row.id, isFocusable: hasPage(row) })),
    list,
  );
  // Gives -1 when everything listed is connected, which no index equals, so there is no divider.
  // It also needs two connected rows above it: with three connected the divider stands at index 3,
  // with one it would be index 1 and is left out. This relies on connected rows coming first.
  const firstUnconnected = rows.findIndex((row) => !row.connectedIntegration);
  const placeholder = t(k.global_searchInput_searchCRM_placeholder);

  // The paragraph with the status role stays in the page even when it is empty, because screen
  // readers announce a change inside a live region more reliably than a region that has just
  // appeared.
  return (
    <div className={clsx(styles.integrations, isSetup && styles.inSetup)}>
      <SearchInput
        value={search}
        onChange={setSearch}
        handleClear={() => setSearch('')}
        ariaLabel={placeholder}
        placeholder={placeholder}
      />
      {skipLink}
      <div className={styles.rows}>
        <p role="status" className={styles.noResults}>
          {query && rows.length === 0 && t(k.global_text_searchResultsNoResults)}
        </p>
        <ul ref={list} onBlur={resetFocusIndex}>
          {rows.map((row, index) => (
            <Fragment key={row.id}>
              {!isSetup && index === firstUnconnected && index >= 2 && (
                <li className={styles.more}>
                  <Divider text={t(k.integrations_text_furtherIntegrationsHeading)} />
                </li>
              )}
              <IntegrationListItem
                row={row}
                query={query}
                hasPage={hasPage(row)}
                isFocused={index === focusIndex}
                onFocus={() => setFocusedKey(row.id)}
              />
            </Fragment>
          ))}
        </ul>
      </div>
    </div>
  );
}

/**
 * The order matters: the search runs over the catalogue first, then the hits are matched with
 * connections, flags and plan. An empty result is what makes the list show its message.
 */
function useRows(query: string): IntegrationRenderInfo[] {
  const { supportedIntegrations, connectedIntegrations } = useIntegrationsState();
  // Teams has its own source for the connection, so it is added by hand to both lists below.
  const teams = useTeamsPresenceIntegration().connection;
  const flags = useFeatureFlags();
  const plan = useCurrentUser().getPlan();
  const supported = [...supportedIntegrations, teamsStatusSyncIntegration];
  // Also looks through searchTerms, so a row can be found by a word that isn't in its displayed
  // name.
  const found = searchLocalDocuments(supported, query, ['displayName', 'searchTerms'], true);
  // Builds a new array, because the list comes from the store and mustn't be changed in place.
  const connected = teams ? [...connectedIntegrations, teams] : connectedIntegrations;
  return visibleIntegrations(
    found.map(({ document }) => document),
    connected,
    flags,
    plan,
  );
}

type IntegrationListItemProps = {
  row: IntegrationRenderInfo;
  /**
   * Used for highlighting alone; the rows have already been filtered by it.
   */
  query: string;
  hasPage: boolean;
  isFocused: boolean;
  onFocus: () => void;
};

function IntegrationListItem({ row, query, hasPage, isFocused, onFocus }: IntegrationListItemProps) {
  const { integration, connectedIntegration: connection } = row;
  const { name, displayName } = integration;
  const paths = useIntegrationPaths();
  const navigate = useGuardedNavigate();
  // Built before the choice of wrapper below, because useFocusWhen is a hook and has to run on
  // every render. A row without a page keeps its name and badge but is disabled and loses the
  // chevron.
  const button = (
    <button
      ref={useFocusWhen<HTMLButtonElement>(isFocused)}
      type="button"
      className={styles.row}
      disabled={!hasPage}
      onFocus={onFocus}
      onClick={() => navigate(connection ? paths.detail(name) : paths.connect(name), false)}
    >
      <IntegrationLogo integration={integration} size={28} isNamed />
      <SearchHighlightText
        text={displayName}
        searchHighlight={splitSearchHits('displayName', displayName, query)[0]}
      />
      {connection && <IntegrationStatusBadge connection={connection} />}
      {hasPage && <Icons.NavigateNext size={20} className={styles.chevron} />}
    </button>
  );
  // One name counts as test-only whatever its flag says. The button is the same either way; only
  // the fieldset around it differs.
  const isTestOnly = integration.isTestAccountOnly || name === 'PARLONA';
  return <li>{isTestOnly ? <TestAccountOnlyFieldset>{button}</TestAccountOnlyFieldset> : button}</li>;
}
