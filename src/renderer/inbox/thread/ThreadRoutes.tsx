/*
 * Turns the thread named in the route into a `ThreadView`, fed with those events of the inbox rows
 * that belong to it. The contact's and the number's thread can replace each other: a missing
 * contact gives way to its first number, and a number with a contact gives way to that contact.
 * The number waits for its lookup to finish, because an outdated answer naming a deleted contact
 * would send the page back and forth.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { k, t } from '@/i18n';
import { ThreadEmptyIllustration } from '@/renderer/assets/illustrations';
import { CrmErrorState } from '@/renderer/contacts/CrmErrorState';
import { useContactById } from '@/renderer/contacts/useContactById';
import { type RouteThread, routePaths } from '@/renderer/core/paths';
import type { InboxEvent } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { EmptyState } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { holdsEvent } from '../page/activeCallRow';
import { useReplacePage } from '../page/useReplacePage';
import pane from '../pane.module.css';
import { useContactByNumber } from '../targets/useContactByNumber';
import { BackButton } from './header/ThreadHeader';
import { ThreadSkeleton } from './ThreadSkeleton';
import { ThreadView } from './ThreadView';

type ThreadRoutesProps = {
  thread: RouteThread;
  channelId: string;
  /** The worker's rows, after that of the running call. */
  rows: GroupedInboxEvent[];
  onBack: () => void;
};

type RouteProps = { id: string; channelId: string; events: InboxEvent[]; onBack: () => void };

const ROUTES = { contact: ContactThreadRoute, number: NumberThreadRoute, anonymous: AnonymousThreadRoute };

/** The thread that the address names. Nothing of one thread is carried over to the next. */
export function ThreadRoutes({ thread: { kind, id }, rows, ...props }: ThreadRoutesProps) {
  // Depends on `kind` and `id` and not on the thread object, so an equal route in a new object
  // keeps the same array, which the memoized `ThreadView` compares by identity.
  const events = useMemo(() => pickEvents(rows, { kind, id }), [rows, kind, id]);
  const Route = ROUTES[kind];
  // The key remounts the route for another id, so state such as `firstNumber` starts empty.
  return <Route key={id} id={id} events={events} {...props} />;
}

function pickEvents(rows: GroupedInboxEvent[], { kind, id }: RouteThread): InboxEvent[] {
  const belongs = (row: GroupedInboxEvent) => {
    if (kind === 'contact') return row.contactId === id;
    // The id of an anonymous thread is that of an event, so its row is found by the event it
    // holds.
    return kind === 'number' ? row.e164Number === id : holdsEvent(row, id);
  };
  return rows.filter(belongs).flatMap(({ groupedCalls }) => groupedCalls);
}

function AnonymousThreadRoute({ id: _eventId, ...view }: RouteProps) {
  return <ThreadView {...view} phoneNumbers={[]} />;
}

/**
 * A contact that is deleted while it is shown leaves the thread of its first number. Until the CRM has answered, the
 * calls stand under their number.
 */
function ContactThreadRoute({ id, ...view }: RouteProps) {
  const { contact, isLoading, isMissing, error, reload } = useContactById(id);
  const replacePage = useReplacePage();
  const contactNumbers = useMemo(() => contact?.phoneNumbers.map(({ e164 }) => e164) ?? [], [contact]);
  const [firstNumber, setFirstNumber] = useState<string>();
  // The number is kept in state so that it is still known when the contact is missing. Setting
  // state during render needs this check: after one more pass both sides are equal and it stops.
  if (contact && contactNumbers[0] !== firstNumber) setFirstNumber(contactNumbers[0]);

  const fallbackNumber = isMissing ? firstNumber : undefined;
  const showNumber = useEffectEvent((number: string) =>
    replacePage(routePaths.numberThread(view.channelId, number)),
  );
  // `showNumber` is an effect event: it reads the current channel without being a dependency, so
  // only a change of the number runs this.
  useEffect(() => {
    if (fallbackNumber) showNumber(fallbackNumber);
  }, [fallbackNumber]);

  // A string compares by value, so a new `events` array with the same numbers leaves the array
  // below as it was. Three calls with `+4910`, `+4920` and `+4910` give two entries.
  const calledNumbersText = [...new Set(view.events.map(({ call }) => call.remotePhoneNumber))].join('\n');
  // Without events this holds one empty entry, but it is used only when there are some.
  const calledNumbers = useMemo(() => calledNumbersText.split('\n'), [calledNumbersText]);

  if (contact) return <ThreadView {...view} contact={contact} phoneNumbers={contactNumbers} />;
  // Calls on hand come before an error: after a failed lookup they are still shown, and the error
  // state further down is for a thread without any.
  if (!isLoading && !isMissing && view.events.length > 0)
    return <ThreadView {...view} phoneNumbers={calledNumbers} />;
  // The skeleton also bridges the moment until the page is replaced by the fallback number's
  // thread. A missing contact without a number ends in the empty state.
  if (!(isMissing || error) || fallbackNumber) return <ThreadSkeleton />;
  return (
    <div className={pane.pane}>
      <BackButton onClick={view.onBack} standsAlone />
      {error ? (
        <CrmErrorState error={error} onReload={reload} />
      ) : (
        <EmptyState
          image={<ThreadEmptyIllustration />}
          title={t(k.contactDialog_title_emptyState)}
          text={t(k.contactDialog_text_emptyState)}
        />
      )}
    </div>
  );
}

/** Gives way to the contact's thread as soon as the number has a contact. */
function NumberThreadRoute({ id: number, ...view }: RouteProps) {
  const { contact, isFetching } = useContactByNumber(number, useCurrentUser().getPhoneNumberRegion());
  const replacePage = useReplacePage();
  const showContact = useEffectEvent((id: string) =>
    replacePage(routePaths.contactThread(view.channelId, id), 'numberThread'),
  );
  // An earlier answer may name a contact that is gone.
  const contactId = isFetching ? undefined : contact?.id;
  useEffect(() => {
    if (contactId) showContact(contactId);
  }, [contactId]);

  // A literal in the JSX would be a new array on each render and defeat the `memo` of
  // `ThreadView`.
  const phoneNumbers = useMemo(() => [number], [number]);
  return <ThreadView {...view} phoneNumbers={phoneNumbers} />;
}
