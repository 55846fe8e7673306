/*
 * Renders the top of a call's detail: a heading that only screen readers get, the tab switch, and
 * the caller's `actions` beside the close button. It holds no state. The selected tab comes in as
 * a prop and a choice goes back through `setSelectedTab`, so the parent decides what is drawn
 * below.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { AiBadge, CloseButton, SLIDE_OVER_TITLE_ID, Tabs } from '@/renderer/ui';
import styles from './InboxEventDetailHeader.module.css';

/**
 * The `value` of each `Tabs.Tab` has to be one of these: `onValueChange` casts what it gets to
 * this type, so a mismatch wouldn't be noticed at run time.
 */
export type DetailTab = 'details' | 'ci';

type InboxEventDetailHeaderProps = {
  selectedTab: DetailTab;
  setSelectedTab: (tab: DetailTab) => void;
  actions: ReactNode;
  onClose: () => void;
};

export const InboxEventDetailHeader = ({
  selectedTab,
  setSelectedTab,
  actions,
  onClose,
}: InboxEventDetailHeaderProps) => (
  <header className={styles.header}>
    <h2 id={SLIDE_OVER_TITLE_ID} className="sr-only">
      {t(k.inboxEventDetail_tabs_callDetail_label)}
    </h2>
    <Tabs
      value={selectedTab}
      onValueChange={(tab) => setSelectedTab(tab as DetailTab)}
      ariaLabel={t(k.callList_text_detail_title)}
      dataTestId="inbox-event-detail-tabs"
    >
      <Tabs.Tab value="details">{t(k.inboxEventDetail_tabs_callDetail_label)}</Tabs.Tab>
      <Tabs.Tab value="ci">
        {t(k.inboxEventDetail_tabs_conversationIntelligence_label)}
        <AiBadge />
      </Tabs.Tab>
    </Tabs>
    <div className={styles.actions}>
      {actions}
      <CloseButton onClick={onClose} />
    </div>
  </header>
);
