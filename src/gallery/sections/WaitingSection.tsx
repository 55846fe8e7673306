/*
 * Shows the waiting states together, with no state of its own: spinners, skeletons and a loading
 * text. The large spinner and the text at the end share one translation, looked up at each render.
 */
import { k, t } from '@/i18n';
import { ContactLoadingSkeleton, ContactsLoadingText, Skeleton, Spinner } from '@/renderer/ui';
import { Line, Section } from '../Section';

export const WaitingSection = () => (
  <Section title="Waiting">
    <Line>
      <Spinner size="small" />
      <Spinner />
      <Spinner size="large" text={t(k.contactList_text_emptyStateLoading)} />
      <Skeleton type="avatar" height={32} />
      <Skeleton type="text" width={120} height={12} />
    </Line>
    <ContactLoadingSkeleton />
    <div style={{ position: 'relative', height: 56 }}>
      <ContactsLoadingText content={t(k.contactList_text_emptyStateLoading)} />
    </div>
  </Section>
);
