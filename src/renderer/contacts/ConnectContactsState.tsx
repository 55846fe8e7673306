/*
 * An empty state that asks for contacts to be connected. The button appears only when the caller
 * passes `onConnect`; without it `action` is undefined. A title left out is translated anew at
 * each render.
 */
import { k, t } from '@/i18n';
import { ContactsEmptyIllustration } from '@/renderer/assets/illustrations';
import { PlatformBridge } from '@/renderer/core/platform';
import { EmptyState } from '@/renderer/ui';

type ConnectContactsStateProps = { title?: string; onConnect?: () => void };

/** Stands where a connected CRM is needed. */
export const ConnectContactsState = ({
  title = t(k.contactList_title_emptyStateIntegration),
  onConnect,
}: ConnectContactsStateProps) => (
  <EmptyState
    image={<ContactsEmptyIllustration />}
    title={title}
    text={t(k.contactList_text_emptyStateIntegration, PlatformBridge.productName())}
    action={
      onConnect && { text: t(k.contactList_button_emptyStateConnectContacts_label), onClick: onConnect }
    }
  />
);
