/*
 * Fills the place of the list when it has no rows. The filter picks the picture and the pair of
 * texts, and the retention hint goes above them if the caller asks for it.
 */
import { k, t } from '@/i18n';
import { InboxAllIllustration, InboxUnresolvedIllustration } from '@/renderer/assets/illustrations';
import { type InboxViewState, isRetentionNever, useAppSelector } from '@/renderer/store';
import { EmptyState } from '@/renderer/ui';
import { EventRetentionHint } from '../EventRetentionHint';
import pane from '../pane.module.css';

type InboxEmptyStateProps = { filter: InboxViewState; hasRetentionHint: boolean };

/**
 * Title first, then text, as they are destructured below. `all` and `unresolved` have to match the
 * filter's values, because the filter itself serves as the key; `neverStored` is chosen by the
 * retention setting.
 */
const TEXTS = {
  all: [k.contactDetail_title_emptyStateCallHistory, k.callList_text_emptyState],
  neverStored: [
    k.contactDetail_title_emptyStateCallHistory_never_save,
    k.callList_text_emptyState_never_save,
  ],
  unresolved: [k.inbox_title_emptyState_unresolved, k.inbox_text_emptyState_unresolved],
} as const;

export function InboxEmptyState({ filter, hasRetentionHint }: InboxEmptyStateProps) {
  const storesNothing = useAppSelector(isRetentionNever);
  // With 'unresolved' the setting changes nothing: the texts stay those for open calls even if no
  // events are stored.
  const [title, text] = TEXTS[filter === 'all' && storesNothing ? 'neverStored' : filter];
  return (
    <div role="status" className={pane.pane}>
      {hasRetentionHint && <EventRetentionHint />}
      <EmptyState
        image={filter === 'all' ? <InboxAllIllustration /> : <InboxUnresolvedIllustration />}
        title={t(title)}
        text={t(text)}
      />
    </div>
  );
}
