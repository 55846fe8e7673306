/*
 * A page that lists no contacts itself: its empty state opens the omnibar for a search, and its
 * header button opens the slide-over for a new contact. That button stays disabled until the
 * integrations state grants `CONTACT_WRITE`.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ContactsEmptyIllustration } from '@/renderer/assets/illustrations';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { setCurrentSlideover, useAppDispatch, useIntegrationsState } from '@/renderer/store';
import { useOmnibarOpener } from '@/renderer/telephony/react';
import { BasePageLayout, Button, EmptyState } from '@/renderer/ui';

/** Where contacts are found and created. */
export function ContactsView() {
  const dispatch = useAppDispatch();
  const { grantedFeatures } = useIntegrationsState();
  const { openOmnibar } = useOmnibarOpener();

  const createContact = () => {
    // Counts the start and not the result: the event goes out before the form opens, so a form
    // that is given up is counted as well.
    amplitudeTrack({
      name: 'Contact Creation Started',
      properties: { contact_creation_starting_point: 'Contacts' },
    });
    dispatch(setCurrentSlideover({ type: 'contactCreate', params: {} }));
  };
  return (
    <BasePageLayout
      headline={t(k.global_button_goToContacts_alt)}
      action={
        <Button disabled={!grantedFeatures.includes('CONTACT_WRITE')} onClick={createContact}>
          <Icons.AddContact />
          {t(k.contactsView_popover_createContact_label)}
        </Button>
      }
    >
      <EmptyState
        image={<ContactsEmptyIllustration />}
        action={{ text: t(k.contactList_button_searchInContacts_label), onClick: openOmnibar }}
      />
    </BasePageLayout>
  );
}
