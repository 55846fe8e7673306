/*
 * Shows one inbox event in a slide-over, including the time before it has loaded and the case that
 * it is gone. InboxEventDetail follows the event and picks what to show; once there is one,
 * EventDetail takes over with tabs, call log, audio and the bar for pushing to the CRM. Typed text
 * is read from the callLogging store, so it can still be offered after the call was deleted. The
 * requested tab and the wish to play the voicemail come in through the params, and useSelectedTab
 * merges them with the user's own choice.
 */
import { useEffect, useState } from 'react';
import { k, t } from '@/i18n';
import { useContactById } from '@/renderer/contacts/useContactById';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { InboxEvent } from '@/renderer/data';
import { AssociationSection } from '@/renderer/integrations/callLogging/associations/AssociationSection';
import {
  CallLogNoteSection,
  ReadOnlyTextSection,
} from '@/renderer/integrations/callLogging/CallLogNoteSection';
import { NOT_FOUND, useInboxEvent } from '@/renderer/integrations/callLogging/documents/useInboxEvent';
import { useStoredCallLog } from '@/renderer/integrations/callLogging/documents/useStoredCallLog';
import { PushToCrmOverlay } from '@/renderer/integrations/callLogging/PushToCrmOverlay';
import { useCallLoggingActions } from '@/renderer/integrations/callLogging/useCallLoggingActions';
import {
  hasCallAnalysis,
  hasCallLogToPush,
  hasUnsavedCallLog,
  type SlideOverParams,
  setIsCallDeleted,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  useExperimentalFlags,
} from '@/renderer/store';
import {
  DetailPageLayout,
  InlineBanner,
  SlideOverHeader,
  Spinner,
  useHotkey,
  useIsDialogOpen,
  useTimeout,
} from '@/renderer/ui';
import { isAiContentExpected } from '../aiResults/aiStatus';
import { ConversationIntelligenceTab } from '../aiResults/ConversationIntelligenceTab';
import { getTalkRatio } from '../aiResults/getTalkRatio';
import { TalkRatio } from '../aiResults/TalkRatio';
import { CallRecordings } from '../audio/CallRecordings';
import { VoicemailSection } from '../audio/VoicemailSection';
import { InboxEventContextMenu } from '../menu/InboxEventContextMenu';
import { useContactByNumber } from '../targets/useContactByNumber';
import { CallDetailTable } from './CallDetailTable';
import { DetailBody, DetailNotice } from './DetailBody';
import { FirestoreDebugLinks } from './FirestoreDebugLinks';
import { type DetailTab, InboxEventDetailHeader } from './InboxEventDetailHeader';
import { useCloseOnResolvedInOpenFilter } from './useCloseOnResolvedInOpenFilter';
import { useEventAccess } from './useEventAccess';

/** The spinner stays this long after the event has come, while its call log and contact follow. */
const SETTLING_MS = 500;
/** How long the bar takes to fade out once there is nothing to push any more. */
const BAR_FADE_MS = 300;
/** After this long without an event there is at least a way to close the empty slide-over. */
const OVERDUE_MS = 1500;

type Params = SlideOverParams['inboxEventDetail'];

/** One call of the inbox, with its call log, its audio and what the AI made of it. */
export function InboxEventDetail(params: Params) {
  const { docId } = params.inboxEventIdentifier;
  const { event, isDeleted } = useInboxEvent(params.inboxEventIdentifier);
  const hasUnsavedText = useAppSelector(hasUnsavedCallLog);
  const dispatch = useAppDispatch();
  useEffect(() => {
    dispatch(setIsCallDeleted({ sessionId: docId, isCallDeleted: isDeleted }));
  }, [dispatch, docId, isDeleted]);
  const { onSlideOverClose } = useCallLoggingActions();
  const close = () => onSlideOverClose('post_call');
  useHotkey('esc', close, { enabled: !useIsDialogOpen() });

  // Undefined means that no answer has come yet; any other empty value means that there is no
  // event.
  const isLoading = event === undefined;
  const [isSettled, setIsSettled] = useState(false);
  const [isOverdue, setIsOverdue] = useState(false);
  // Counts from the end of loading, whether or not an event was found, so a missing one also shows
  // the spinner for 500 ms before NOT_FOUND appears.
  useTimeout(() => setIsSettled(true), isLoading ? null : SETTLING_MS);
  useTimeout(() => setIsOverdue(true), isLoading ? OVERDUE_MS : null);

  if (event) return <EventDetail {...params} event={event} isSettled={isSettled} onClose={close} />;
  // Nothing is rendered at first, so a load of, say, 400 ms goes straight to the event without an
  // empty frame flashing up.
  if (isLoading && !isOverdue) return null;
  return (
    <DetailPageLayout
      header={<SlideOverHeader headline={t(k.inboxEventDetail_tabs_callDetail_label)} onClose={close} />}
    >
      {isDeleted && hasUnsavedText ? (
        <TextOfDeletedCall />
      ) : (
        <DetailNotice>
          {isSettled ? (
            NOT_FOUND
          ) : (
            // The focus waits for the event, whose header takes the place of this one.
            <div aria-busy={isLoading}>
              <Spinner size="large" />
            </div>
          )}
        </DetailNotice>
      )}
    </DetailPageLayout>
  );
}

/** What was typed can't be saved any more, but copied. */
function TextOfDeletedCall() {
  // The list of changed fields tells typed text from text that was merely loaded, and the latter
  // is left out.
  const { changedFields, note, summary } = useAppSelector(({ callLogging }) => callLogging);
  return (
    <DetailBody>
      <InlineBanner message={NOT_FOUND} />
      {changedFields.includes('note') && note && (
        <ReadOnlyTextSection headline={t(k.global_note_headline)} content={note.content} />
      )}
      {changedFields.includes('summary') && summary && (
        <ReadOnlyTextSection headline={t(k.callDetailSummary_title)} content={summary} />
      )}
    </DetailBody>
  );
}

type EventDetailProps = Params & { event: InboxEvent; isSettled: boolean; onClose: () => void };

function EventDetail({ event, isSettled, onClose, ...params }: EventDetailProps) {
  const { inboxEventIdentifier, contactId } = params;
  // Whoever opened it may not have known the event yet.
  const owner = params.owner ?? event.owner;
  const { accountId, channelId, docId } = inboxEventIdentifier;
  const user = useCurrentUser();
  const { hasCallConversationShareStatistics } = useExperimentalFlags();
  const contact = useEventContact(event, contactId);
  const access = useEventAccess(event, channelId, contact);
  // playRequest is the key of the voicemail section below, so raising it from 1 to 2 mounts that
  // section anew with autoPlay set, even while it is already showing.
  const { selectedTab, setSelectedTab, playRequest } = useSelectedTab(params);
  // The current user stands in when neither the params nor the event name an owner, so the
  // identifier is complete in either case.
  const callLogIdentifier = { accountId, channelId, sessionId: docId, owner: owner ?? user.webUserId };
  const { callLog } = useStoredCallLog(callLogIdentifier);
  const { onPush } = useCallLoggingActions();
  const canPush = useAppSelector(hasCallLogToPush) && access.isAllowedToUpdateEvent;
  // Outlives canPush by 300 ms: the overlay stays mounted with show set to false while it fades,
  // and the talk ratio gets the footer after that.
  const [hasBar, setHasBar] = useState(canPush);
  // Set during rendering, so React renders again at once and the bar appears without a frame in
  // between. The check on hasBar keeps this from looping.
  if (canPush && !hasBar) setHasBar(true);
  useTimeout(() => setHasBar(false), hasBar && !canPush ? BAR_FADE_MS : null);
  const isPushing = useAppSelector(({ callLogging }) => callLogging.isPushing);
  useCloseOnResolvedInOpenFilter(event, channelId);

  const actions = <InboxEventContextMenu inboxEvent={event} channelId={channelId} />;
  // Without an analysis, or the prospect of one, there is nothing to switch to, so the plain
  // header without tabs is used.
  const header =
    hasCallAnalysis(event) || isAiContentExpected(event, user) ? (
      <InboxEventDetailHeader
        selectedTab={selectedTab}
        setSelectedTab={setSelectedTab}
        actions={actions}
        onClose={onClose}
      />
    ) : (
      <SlideOverHeader
        headline={t(k.inboxEventDetail_tabs_callDetail_label)}
        actions={actions}
        onClose={onClose}
      />
    );

  // Empty outside the 'ci' tab or without the flag, which leaves the footer free. While the push
  // bar is mounted, it takes precedence over the ratio.
  const speakers = hasCallConversationShareStatistics && selectedTab === 'ci' ? getTalkRatio(event) : [];
  const footer = hasBar ? (
    <PushToCrmOverlay
      show={canPush}
      noteOnly={!access.logsToCrm}
      loading={isPushing}
      onSubmit={() => onPush('post_call', docId)}
    />
  ) : (
    speakers.length > 0 && <TalkRatio speakers={speakers} contact={contact} ownerId={event.owner} />
  );

  return (
    <DetailPageLayout header={header} footer={footer}>
      {!isSettled && (
        <DetailNotice>
          <Spinner size="large" />
        </DetailNotice>
      )}
      {isSettled && selectedTab === 'details' && (
        <DetailBody>
          {access.logsToCrm && owner && contact && (
            <AssociationSection
              contact={contact}
              inboxEvent={event}
              disabled={!access.isAllowedToUpdateEvent}
            />
          )}
          <CallLogNoteSection callLogIdentifier={callLogIdentifier} isEditable={access.isEditable} />
          <CallRecordings inboxEvent={event} channelId={channelId} />
          <VoicemailSection
            key={playRequest}
            inboxEvent={event}
            channelId={channelId}
            autoPlay={playRequest > 0}
          />
          <CallDetailTable event={event} />
          <FirestoreDebugLinks {...inboxEventIdentifier} />
        </DetailBody>
      )}
      {isSettled && selectedTab === 'ci' && (
        <ConversationIntelligenceTab
          inboxEvent={event}
          contact={contact}
          access={access}
          callLogIdentifier={callLogIdentifier}
          callLog={callLog}
        />
      )}
    </DetailPageLayout>
  );
}

/** A call that was opened before the CRM had named its caller gets its contact as soon as that is known. */
function useEventContact({ call }: InboxEvent, contactId: string | undefined): ContactRecord | null {
  const region = useCurrentUser().getPhoneNumberRegion();
  const { contact } = useContactById(contactId);
  // A given contactId rules out the search by number even while that contact is still loading, so
  // another contact with the same number can't show up in between. An anonymous number identifies
  // nobody and isn't looked up either.
  const isUnnamed = !contactId && !isAnonymousNumber(call.remotePhoneNumber);
  const found = useContactByNumber(isUnnamed ? call.remotePhoneNumber : undefined, region);
  return contact ?? found.contact ?? null;
}

/**
 * A request for another tab switches to it; one for the same tab leaves the user's choice. `playRequest` counts
 * the requests to play the voicemail, and is 0 again once the user has changed the tab.
 */
function useSelectedTab({ inboxEventIdentifier: request, activeTab = 'details', autoPlayVoicemail }: Params) {
  const [state, setState] = useState({
    request,
    activeTab,
    selectedTab: activeTab,
    playRequest: autoPlayVoicemail ? 1 : 0,
  });
  // The identifier is compared by reference, so a new object counts as a new request even for the
  // same event. Both values are stored below, or the condition would hold again on the next render
  // and React would loop.
  if (state.request !== request || state.activeTab !== activeTab) {
    // Suppose 'details' was requested and the user went to 'ci'. Another request for 'details'
    // leaves 'ci' selected, unless it wants the voicemail played, in which case the requested tab
    // wins.
    const selectedTab = autoPlayVoicemail || state.activeTab !== activeTab ? activeTab : state.selectedTab;
    // An unchanged tab keeps the count, because a new key would remount the voicemail section and
    // cut off what is playing there.
    const keptPlayRequest = selectedTab === state.selectedTab ? state.playRequest : 0;
    setState({
      request,
      activeTab,
      selectedTab,
      playRequest: autoPlayVoicemail ? state.playRequest + 1 : keptPlayRequest,
    });
  }
  return {
    selectedTab: state.selectedTab,
    playRequest: state.playRequest,
    // The count goes to 0 so that coming back to the details doesn't play the voicemail again. The
    // remembered request and activeTab are kept, or the next render would take this for a new
    // request.
    setSelectedTab: (selectedTab: DetailTab) => setState({ ...state, selectedTab, playRequest: 0 }),
  };
}
