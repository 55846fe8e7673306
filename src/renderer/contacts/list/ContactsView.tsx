/*
 * Renders the contacts page: a create button, a search field, three scope tabs, banners and the
 * list itself. The view owns the scope and the search text and hands both to the list, which can
 * clear the text again through a callback. Each tab sets its scope through its own callback, and
 * the team tab's element is also shared through a ref so that a hint can point at it. The small
 * components at the end decide from the store or a hook whether they show anything.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { getIntegrationDisplayName } from '@/renderer/core/crm/contactIntegrations';
import { getContactScopeLabel } from '@/renderer/core/crm/contactLabels';
import { consumeFocusRequest } from '@/renderer/core/focusRequests';
import { PlatformBridge } from '@/renderer/core/platform';
import type { ContactScope } from '@/renderer/data';
import { useAppDispatch, useAppSelector, useHasMigrated, useIntegrationsState } from '@/renderer/store';
import {
  BasePageLayout,
  Button,
  ButtonType,
  FeatureHint,
  focusFirstFocusable,
  SearchInput,
  TestAccountOnlyFieldset,
  useEscapeToCurrentNavItem,
} from '@/renderer/ui';
import { IntegrationErrorBanner } from '../IntegrationErrorBanner';
import { ViewTabs } from '../search/ViewTabs';
import { startContactCreation } from '../startContactCreation';
import { useIntegrationsWithErrorStatus } from '../useIntegrationsWithErrorStatus';
import { ContactList } from './ContactList';
import styles from './ContactsView.module.css';

/** Everybody from the connected CRMs in one list, with the favourites on top. */
export function ContactsView() {
  const dispatch = useAppDispatch();
  // Without this granted feature the create button stays visible but disabled.
  const canWrite = useAppSelector((state) => state.integrations.grantedFeatures.includes('CONTACT_WRITE'));
  const [scope, setScope] = useState<ContactScope>('all');
  const [text, setText] = useState('');
  const wrapper = useRef<HTMLDivElement>(null);
  // Filled through the team entry of `views` and read by MigrationHint, which uses the element as
  // its anchor.
  const teamTab = useRef<HTMLButtonElement>(null);
  const handleKeyDown = useEscapeToCurrentNavItem(wrapper);
  // The empty dependency list ties this to mounting: a focus request for the contacts is taken up
  // when the page appears, and without one the focus is left alone.
  useEffect(() => {
    if (consumeFocusRequest('contacts')) focusFirstFocusable(wrapper.current);
  }, []);

  const viewOf = (each: ContactScope) => ({
    name: getContactScopeLabel(each),
    onChange: () => setScope(each),
  });
  const views = {
    all: viewOf('all'),
    contacts: viewOf('contacts'),
    team: { ...viewOf('team'), ref: teamTab },
  };
  const clearSearch = () => setText('');
  // The `key` on ContactList makes React build a new list for each scope, so state held inside the
  // list does not carry over from one tab to the next. The search text lives in this component and
  // therefore survives the change of tab.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: takes the Escape key of the controls inside
    <div ref={wrapper} data-contacts-view tabIndex={-1} className={styles.view} onKeyDown={handleKeyDown}>
      <BasePageLayout
        headline={t(k.contactList_text_pageTitle)}
        action={
          <Button
            buttonType={ButtonType.PRIMARY}
            disabled={!canWrite}
            onClick={() => dispatch(startContactCreation('Contacts'))}
          >
            <Icons.AddContact size={16} />
            {t(k.global_button_createContact_alt)}
          </Button>
        }
        search={
          <SearchInput
            value={text}
            onChange={setText}
            handleClear={clearSearch}
            ariaLabel={t(k.contactList_button_searchInContacts_label)}
            placeholder={t(k.contactList_button_searchInContacts_label)}
            className={styles.search}
          />
        }
        tabs={<ViewTabs views={views} defaultView={scope} />}
        className={styles.page}
      >
        <ContactsBanners />
        <ContactCountDebugInfo />
        <ContactList key={scope} scope={scope} text={text} onClearSearch={clearSearch} />
        {scope === 'team' && <MigrationHint tab={teamTab} />}
      </BasePageLayout>
    </div>
  );
}

/**
 * Needs both conditions: no favourites at all and at least one integration name to report. A
 * single favourite is enough to keep the banner away here.
 */
function ContactsBanners() {
  const hasFavorites = useAppSelector((state) => state.favorites.favorites.length > 0);
  const { integrationsString } = useIntegrationsWithErrorStatus();
  if (hasFavorites || !integrationsString) return null;
  return (
    <div className={styles.notice}>
      <IntegrationErrorBanner names={integrationsString} overlay />
    </div>
  );
}

/**
 * Describes each connected integration to test accounts, for example "Name 12 (UNKNOWN)" for a
 * count of 12 without sync info. An undefined count leaves its place blank.
 */
function ContactCountDebugInfo() {
  const { connectedIntegrations, supportedIntegrations } = useIntegrationsState();
  if (connectedIntegrations.length === 0) return null;
  const counts = connectedIntegrations.map(
    ({ name, contactCount = '', syncInfo }) =>
      `${getIntegrationDisplayName(name, supportedIntegrations)} ${contactCount} (${syncInfo?.state ?? 'UNKNOWN'})`,
  );
  return (
    <TestAccountOnlyFieldset className={styles.notice}>
      <p>
        <strong>Kontaktanzahl:</strong> {counts.join(', ')}
      </p>
    </TestAccountOnlyFieldset>
  );
}

function MigrationHint({ tab }: { tab: RefObject<HTMLElement | null> }) {
  // The hook is called before any return, so the order of hooks stays the same whether or not the
  // hint shows.
  if (!useHasMigrated()) return null;
  return (
    <FeatureHint
      id="account-migration-contacts-hint"
      after="account-migration-channel-hint"
      referenceElement={tab}
      placement="bottom-start"
      headline={t(k.global_featureHint_zelpbx_migration_availability_headline)}
      description={t(k.global_featureHint_zelpbx_migration_availability_description)}
      link={{
        text: t(k.global_featureHint_link_label),
        onClick: () =>
          PlatformBridge.openInBrowser(t(k.global_featureHint_zelpbx_migration_availability_link_url)),
      }}
    />
  );
}
