/*
 * Renders the search for people and numbers, both for placing a call and for adding someone to a
 * running one. The state comes from one hook and is handed down to the input, the result list, the
 * detail pane and the footer. An open detail field decides what shows below the input: with one,
 * its actions replace the results, and the list ids given to the input change along with it. In
 * transfer mode the view has a visible headline, no action bar, and closes itself once the call is
 * gone.
 */
import { useEffect, useEffectEvent } from 'react';
import { k, t } from '@/i18n';
import { SearchCombobox } from '@/renderer/contacts/search/SearchCombobox';
import { SearchNotice } from '@/renderer/contacts/search/SearchNotice';
import { SearchElementId } from '@/renderer/contacts/search/searchResults';
import { ViewTabs } from '@/renderer/contacts/search/ViewTabs';
import { getContactScopeLabel } from '@/renderer/core/crm/contactLabels';
import type { ContactScope } from '@/renderer/data';
import { useMultiCall } from '@/renderer/telephony/react';
import { isOverForUser } from '@/renderer/telephony/vocabulary';
import { useDialogTitleId } from '@/renderer/ui';
import { OmnibarDetailPane } from './detail/OmnibarDetailPane';
import styles from './Omnibar.module.css';
import { OmnibarActionBar } from './OmnibarActionBar';
import { OmnibarFooter } from './OmnibarFooter';
import { OmnibarResultList } from './results/OmnibarResultList';
import { trackOmnibarClosed } from './trackOmnibarClosed';
import { useOmnibar } from './useOmnibar';

type OmnibarState = ReturnType<typeof useOmnibar>;

/**
 * Favorites count as results, so the list can show before anything has been typed.
 */
const hasResults = ({ favoriteGroups, resultGroups }: OmnibarState['search']['results']) =>
  favoriteGroups.length > 0 || resultGroups.length > 0;

export function Omnibar({ closeDialog }: { closeDialog: () => void }) {
  const omnibar = useOmnibar(closeDialog);
  const { params, text, detail } = omnibar;
  const isTransfer = params.searchType === 'addParticipant';
  const { activeCall } = useMultiCall();
  // Adding a participant makes sense only while there is a call to add to. Other search types
  // never count as having lost one, even when no call exists.
  const hasLostCall = isTransfer && (!activeCall || isOverForUser(activeCall.state));
  // Wrapped as an effect event, so the effect calls the latest closeDialog without depending on
  // it. A new function from the parent then doesn't run the effect again.
  const leave = useEffectEvent(closeDialog);
  useEffect(() => {
    if (hasLostCall) leave();
  }, [hasLostCall]);
  // The input keeps the focus and only points at the selected row, so this id has to belong to the
  // list that is on screen: the detail actions or the results.
  const activeItemId = detail.field ? SearchElementId.DETAIL_ACTIVE_ITEM : SearchElementId.ACTIVE_ITEM;
  // In the details a row carries the active id only while the input has the focus, because the
  // pane gets no selected label otherwise. The same condition here keeps the input from pointing
  // at an id that no element has.
  const hasActiveItem = detail.field ? omnibar.hasInputFocus && detail.selectedLabel : omnibar.selectedEntry;

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape leaves the details from wherever the focus is
    <div
      className={styles.omnibar}
      data-omnibar="true"
      onKeyDown={(event) => event.key === 'Escape' && detail.field && detail.closeByKey(event)}
    >
      <OmnibarTitle isTransfer={isTransfer} />
      <search>
        <SearchCombobox
          value={text}
          onChange={omnibar.changeText}
          handleClear={omnibar.clear}
          placeholder={t(k.global_textInput_searchBar_placeholder)}
          autoFocus
          onKeyDown={omnibar.handleInputKeyDown}
          onFocus={() => omnibar.setHasInputFocus(true)}
          onBlur={() => omnibar.setHasInputFocus(false)}
          activeDescendantId={hasActiveItem ? activeItemId : undefined}
          listboxId={detail.field ? SearchElementId.DETAIL_LISTBOX : SearchElementId.LISTBOX}
          hasList={!!detail.field || hasResults(omnibar.search.results)}
          actionBar={
            !isTransfer && (
              <OmnibarActionBar
                type={params.searchType}
                click2DialChecked={omnibar.isClick2DialChecked}
                setClick2DialChecked={omnibar.setIsClick2DialChecked}
                selectComponent={omnibar.select}
                closeDialog={() => {
                  // Reported here because closeDialog gets no reason. Escape and a click on the
                  // background are reported by the dialog shell around this view.
                  trackOmnibarClosed('CLOSE_BUTTON');
                  closeDialog();
                }}
              />
            )
          }
        />
      </search>
      {detail.field ? (
        <div className={styles.detail}>
          <OmnibarDetailPane
            searchType={params.searchType}
            field={detail.field}
            actions={detail.actions}
            selectedLabel={omnibar.hasInputFocus ? detail.selectedLabel : undefined}
            hasKeyboardFocus={omnibar.hasKeyboardFocus}
            onClose={detail.close}
          />
        </div>
      ) : (
        <Results {...omnibar} />
      )}
      <OmnibarFooter isDetailOpen={!!detail.field} />
    </div>
  );
}

function OmnibarTitle({ isTransfer }: { isTransfer: boolean }) {
  // Called ahead of the branch, since hooks must run on every render. Both headings carry the id,
  // so the dialog's title exists in either mode, be it visible or for screen readers only.
  const titleId = useDialogTitleId();
  if (!isTransfer) {
    return (
      <h2 id={titleId} className="sr-only">
        {t(k.dialog_omnibar_ariaLabel)}
      </h2>
    );
  }
  return (
    <header className={styles.transfer}>
      <h2 id={titleId}>{t(k.omnibar_transfer_headline)}</h2>
      <p>{t(k.omnibar_transfer_description)}</p>
    </header>
  );
}

function Results({
  params,
  text,
  scope,
  search,
  selectedEntry,
  hasKeyboardFocus,
  setScope,
  clear,
  choose,
  openDetail,
}: OmnibarState) {
  const { results, isSearching } = search;
  // A narrowed scope keeps the tabs on screen even without text or favorites. With an empty text
  // and the scope 'team', hiding them would leave no tab to get back to 'all'.
  const hasTabs = text !== '' || scope !== 'all' || results.favoriteGroups.length > 0;
  // Resets the scope as well, since a narrowed scope can be the reason for finding nothing. The
  // notice offers this only for text that isn't just blanks, and only once the search has
  // finished.
  const clearSearch = () => {
    clear();
    setScope('all');
  };
  return (
    <>
      {hasTabs && <ScopeTabs scope={scope} setScope={setScope} />}
      {!hasResults(results) ? (
        <SearchNotice
          textLength={text.trim().length}
          errorText={search.errorText}
          onClearSearch={text.trim() && !isSearching ? clearSearch : undefined}
        />
      ) : (
        <div className={styles.results}>
          <OmnibarResultList
            key={scope}
            searchType={params.searchType}
            results={results}
            selectedEntry={selectedEntry}
            hasKeyboardFocus={hasKeyboardFocus}
            isOutdated={search.isOutdated}
            onChoose={choose}
            onDetailOpen={openDetail}
            onEndReached={search.loadMore}
          />
        </div>
      )}
    </>
  );
}

/**
 * The type checks each entry but not that the list is complete. A new scope has to be added here
 * by hand, or it gets no tab.
 */
const SCOPES: ContactScope[] = ['all', 'contacts', 'team'];

function ScopeTabs({ scope, setScope }: Pick<OmnibarState, 'scope' | 'setScope'>) {
  // Object.fromEntries loses the exact keys, hence the cast. It holds as long as the list above
  // names every scope.
  const views = Object.fromEntries(
    SCOPES.map((each) => [each, { name: getContactScopeLabel(each), onChange: () => setScope(each) }]),
  ) as Record<ContactScope, { name: string; onChange: () => void }>;
  return (
    <div className={styles.tabs}>
      <ViewTabs views={views} defaultView={scope} />
    </div>
  );
}
