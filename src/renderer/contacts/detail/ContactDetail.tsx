/*
 * Shows a contact in a slide-over, with its title, scope and menu in the header and the details
 * below. The integrations state decides whether it may stay: a contact without a supported and
 * connected integration is logged and the slide-over closed. Menu and shortcut share one edit
 * action, which puts the edit form in this slide-over's place.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { getIntegrationsForContact } from '@/renderer/core/crm/contactIntegrations';
import { contactScopeLabels } from '@/renderer/core/crm/contactLabels';
import { contactsLogger } from '@/renderer/core/logging';
import {
  hideSlideover,
  type SlideOverParams,
  setCurrentSlideover,
  useAppDispatch,
  useIntegrationsState,
} from '@/renderer/store';
import {
  DetailPageLayout,
  SlideOverHeader,
  useHotkey,
  useIsDialogOpen,
  useNetworkStatus,
  useShortcut,
} from '@/renderer/ui';
import { useCanChangeContact } from '../useCanChangeContact';
import styles from './ContactDetail.module.css';
import { ContactDetailContent } from './ContactDetailContent';
import { ContactDetailMenu } from './ContactDetailMenu';

/** One contact, as it was when the slide-over was opened. */
export function ContactDetail({ contact }: SlideOverParams['contactDetail']) {
  const dispatch = useAppDispatch();
  const { isNetworkOnline } = useNetworkStatus();
  const integrations = useIntegrationsState();
  const [supported, connected] = getIntegrationsForContact(integrations, contact);
  const canChange = useCanChangeContact()(contact);
  // Only the id is handed on, not the contact held here.
  const edit = () => void dispatch(setCurrentSlideover({ type: 'contactEdit', params: { id: contact.id } }));
  useShortcut('contact.edit', edit, { enabled: canChange });
  // While a dialog is open, Escape is left to it; otherwise the same key press would close the
  // slide-over too.
  useHotkey('esc', () => void dispatch(hideSlideover()), { enabled: !useIsDialogOpen() });

  // While the connected integrations are being fetched, a missing one proves nothing, so the
  // slide-over stays until the answer is there.
  const lacksIntegration = !integrations.isConnectedIntegrationsFetching && !(supported && connected);
  useEffect(() => {
    if (!lacksIntegration) return;
    contactsLogger.error('No supported or connected integration found for contact', contact.id);
    dispatch(hideSlideover());
  }, [lacksIntegration, contact.id, dispatch]);

  const headline = (
    <>
      {t(k.contactDetail_title)}
      {contact.scope && <span className={styles.scope}> {t(contactScopeLabels[contact.scope])}</span>}
    </>
  );
  // Without a network `onEdit` is undefined, which disables the menu.
  const menu = supported && (
    <ContactDetailMenu
      contact={contact}
      integration={supported}
      onEdit={canChange && isNetworkOnline ? edit : undefined}
    />
  );
  // The key mounts the content afresh for another contact, so no state in it carries over.
  return (
    <DetailPageLayout header={<SlideOverHeader headline={headline} actions={menu} />}>
      <ContactDetailContent key={contact.id} contact={contact} />
    </DetailPageLayout>
  );
}
