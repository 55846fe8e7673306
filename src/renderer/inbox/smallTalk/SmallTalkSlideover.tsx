/*
 * Shows the conversation starters of a single call in a slide-over, without a limit. It starts
 * with the event that it was opened with and follows the live document from then on.
 */
import { k, t } from '@/i18n';
import { useInboxEvent } from '@/renderer/integrations/callLogging/documents/useInboxEvent';
import type { SlideOverParams } from '@/renderer/store';
import { AiResultSlideOver } from '../detail/AiResultSlideOver';
import { DetailBody } from '../detail/DetailBody';
import { SmallTalkList } from './SmallTalkList';

export function SmallTalkSlideover({
  inboxEvent: initialEvent,
  inboxEventIdentifier,
  contactId,
}: SlideOverParams['smallTalkList']) {
  const { event: liveEvent } = useInboxEvent(inboxEventIdentifier);
  // Only undefined, when the live event hasn't come, falls back to the first one. Null is an
  // answer as well and empties the list; with `??` the old event would come back.
  const inboxEvent = liveEvent === undefined ? initialEvent : liveEvent;
  return (
    <AiResultSlideOver
      headline={t(k.settingsLabs_settings_call_small_talk_title)}
      subHeadline={t(k.inboxEventDetail_beta_subheadline)}
      detail={{ inboxEventIdentifier, contactId, owner: initialEvent.owner }}
    >
      <DetailBody>
        <SmallTalkList
          events={inboxEvent ? [{ inboxEvent, channelId: inboxEventIdentifier.channelId }] : []}
          contactId={contactId}
        />
      </DetailBody>
    </AiResultSlideOver>
  );
}
