import { k, t } from '@/i18n';
import { ContactsEmptyIllustration } from '@/renderer/assets/illustrations';
import { PlatformBridge } from '@/renderer/core/platform';
import { EmptyState } from '@/renderer/ui';

/** Stands where a connected CRM is needed. */
export const ConnectContactsState = ({ onConnect }: { onConnect?: () => void }) => (
  <EmptyState
    image={<ContactsEmptyIllustration />}
    title={t(k.contactList_title_emptyStateIntegration)}
    text={t(k.contactList_text_emptyStateIntegration, PlatformBridge.productName())}
    action={
      onConnect && { text: t(k.contactList_button_emptyStateConnectContacts_label), onClick: onConnect }
    }
  />
);
