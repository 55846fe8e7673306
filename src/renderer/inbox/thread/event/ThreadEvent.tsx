/*
 * Lays out one call of a thread as a list item: owner, box, AI results, then transfer and
 * forwarding targets. It builds the call log identifier once and reads the log and its CRM
 * entities with it, then passes note, tag and stored summary down to the parts. Clicks come back
 * up as callbacks that open the slide-over, on a tab that depends on the part clicked. A running
 * call gets a different frame, which opens the logging view instead.
 */
import clsx from 'clsx';
import { memo, useMemo } from 'react';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { InboxEvent } from '@/renderer/data';
import { useCallLogDocument } from '@/renderer/integrations/callLogging/documents/useCallLogDocument';
import { useCallLogEntities } from '@/renderer/integrations/callLogging/documents/useCallLogEntities';
import { type SlideOverParams, setCurrentSlideover, useAppDispatch, useCurrentUser } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { callLoggingRequest } from '@/renderer/telephony/react/callLoggingRequest';
import { InboxEventMenuItems } from '../../menu/InboxEventContextMenu';
import { isRunningCall } from '../../outcome/callOutcome';
import { ThreadAiArea } from '../ai/ThreadAiArea';
import { CrmEntityTag } from './CrmEntityTag';
import { EventOwner } from './EventOwner';
import { ForwardedToInfo, TransferredToInfo } from './TargetInfo';
import styles from './ThreadEvent.module.css';
import { ThreadEventFrame, type ThreadEventFrameProps } from './ThreadEventFrame';

type ThreadEventProps = { event: InboxEvent; channelId: string; contact?: ContactRecord };

/** The call's details come with its end; until then it has its log. */
function RunningCallFrame(props: ThreadEventFrameProps) {
  const { activeCall } = useMultiCall();
  const { webUserId } = useCurrentUser();
  const dispatch = useAppDispatch();
  // Without an active call the click does nothing.
  const openLog = () =>
    activeCall && dispatch(setCurrentSlideover(callLoggingRequest(activeCall, webUserId)));
  // onOpen comes after the spread on purpose, so it replaces the handler that would open the
  // details.
  return <ThreadEventFrame {...props} onOpen={() => void openLog()} />;
}

type DetailOptions = Pick<SlideOverParams['inboxEventDetail'], 'activeTab' | 'autoPlayVoicemail'>;

/** One call in a thread: incoming at the leading edge, outgoing at the trailing one. */
export const ThreadEvent = memo(function ThreadEvent({ event, channelId, contact }: ThreadEventProps) {
  const { masterSipId: accountId } = useCurrentUser();
  const dispatch = useAppDispatch();
  const { id, owner, call } = event;
  // Keeps the same object until one of the four values changes, so hooks and children that compare
  // it by reference don't see a new identifier on each render. The event's id serves as the
  // session id.
  const callLogIdentifier = useMemo(
    () => ({ accountId, channelId, sessionId: id, owner }),
    [accountId, channelId, id, owner],
  );
  const { callLog } = useCallLogDocument(callLogIdentifier);
  const { loggedEntities, selectedEntities, unknownEntities } = useCallLogEntities(callLogIdentifier);

  // The options decide how the detail opens: 'details' from the box, 'ci' from the AI summary, or
  // with the voicemail playing.
  function openDetail(options: DetailOptions) {
    const inboxEventIdentifier = { accountId, channelId, docId: id };
    const params = { inboxEventIdentifier, owner, contactId: contact?.id, ...options };
    dispatch(setCurrentSlideover({ type: 'inboxEventDetail', params }));
  }

  const isRunning = isRunningCall(call);
  // Both candidates are defined outside this function, so the type stays the same between renders.
  // When the call ends the type changes, and React mounts a new frame with fresh state.
  const Frame = isRunning ? RunningCallFrame : ThreadEventFrame;
  // The CRM tag needs at least one logged or unknown entity; selected ones alone don't bring it
  // up, but they count once it shows. With 1 logged, 1 selected and 2 unknown it gets two entities
  // and an unknownCount of 2, and reads 4. With 1 selected and nothing else there is no tag. The
  // menu is left out while the call is running.
  return (
    <li
      className={clsx(styles.event, call.direction === 'OUTGOING' && styles.outgoing)}
      data-thread-event={id}
    >
      {owner && <EventOwner ownerId={owner} />}
      <Frame
        event={event}
        menu={!isRunning && <InboxEventMenuItems inboxEvent={event} channelId={channelId} />}
        note={callLog?.note.content}
        crmTag={
          loggedEntities.length + unknownEntities.length > 0 && (
            <CrmEntityTag
              entities={[...loggedEntities, ...selectedEntities]}
              unknownCount={unknownEntities.length}
            />
          )
        }
        onOpen={() => openDetail({ activeTab: 'details' })}
        onPlayVoicemail={() => openDetail({ autoPlayVoicemail: true })}
      />
      <ThreadAiArea
        event={event}
        callLogIdentifier={callLogIdentifier}
        contact={contact}
        storedSummary={callLog?.summary.content}
        isLogged={loggedEntities.length > 0}
        onOpen={() => openDetail({ activeTab: 'ci' })}
      />
      {call.transferTarget && <TransferredToInfo transferTarget={call.transferTarget} />}
      {call.forwardingInfo && <ForwardedToInfo call={call} />}
    </li>
  );
});
