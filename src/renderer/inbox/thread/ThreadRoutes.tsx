import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { ThreadEmptyIllustration } from '@/renderer/assets/illustrations';
import { useContactById } from '@/renderer/contacts/useContactById';
import { useContactsChangeDetector } from '@/renderer/contacts/useContactsChangeDetector';
import { getContactsByPhoneNumber } from '@/renderer/core/crm/getContactsByPhoneNumber';
import { appLogger } from '@/renderer/core/logging';
import { createPhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { type RouteThread, routePaths } from '@/renderer/core/paths';
import type { InboxEvent } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { EmptyState } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { holdsEvent } from '../page/activeCallRow';
import { useReplacePage } from '../page/useReplacePage';
import pane from '../pane.module.css';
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
  const events = useMemo(() => pickEvents(rows, { kind, id }), [rows, kind, id]);
  const Route = ROUTES[kind];
  return <Route key={id} id={id} events={events} {...props} />;
}

function pickEvents(rows: GroupedInboxEvent[], { kind, id }: RouteThread): InboxEvent[] {
  const belongs = (row: GroupedInboxEvent) => {
    if (kind === 'contact') return row.contactId === id && row.type !== 'activeCall';
    return kind === 'number' ? row.e164Number === id : holdsEvent(row, id);
  };
  return rows.filter(belongs).flatMap(({ groupedCalls }) => groupedCalls);
}

function AnonymousThreadRoute({ id: _eventId, ...view }: RouteProps) {
  return <ThreadView {...view} phoneNumbers={[]} />;
}

/** A contact that is deleted while it is shown leaves the thread of its first number. */
function ContactThreadRoute({ id, ...view }: RouteProps) {
  const { contact, isLoading } = useContactById(id);
  const replacePage = useReplacePage();
  const phoneNumbers = useMemo(() => contact?.phoneNumbers.map(({ e164 }) => e164) ?? [], [contact]);
  const [firstNumber, setFirstNumber] = useState<string>();
  if (contact && phoneNumbers[0] !== firstNumber) setFirstNumber(phoneNumbers[0]);

  const fallbackNumber = contact || isLoading ? undefined : firstNumber;
  const showNumber = useEffectEvent((number: string) =>
    replacePage(routePaths.numberThread(view.channelId, number)),
  );
  useEffect(() => {
    if (fallbackNumber) showNumber(fallbackNumber);
  }, [fallbackNumber]);

  if (contact) return <ThreadView {...view} contact={contact} phoneNumbers={phoneNumbers} />;
  if (isLoading || fallbackNumber) return <ThreadSkeleton />;
  return (
    <div className={pane.pane}>
      <BackButton onClick={view.onBack} standsAlone />
      <EmptyState
        image={<ThreadEmptyIllustration />}
        title={t(k.contactDialog_title_emptyState)}
        text={t(k.contactDialog_text_emptyState)}
      />
    </div>
  );
}

/** Gives way to the contact's thread as soon as the number has a contact. */
function NumberThreadRoute({ id: number, ...view }: RouteProps) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const replacePage = useReplacePage();
  const [contactId, setContactId] = useState<string>();
  const latestLookup = useRef(0);

  useContactsChangeDetector(async () => {
    const lookup = ++latestLookup.current;
    try {
      const contacts = await getContactsByPhoneNumber(createPhoneNumberEntry(number, region));
      if (lookup === latestLookup.current) setContactId(contacts?.[0]?.id);
    } catch (error) {
      appLogger.error('Failed to get contacts by phone number', error);
    }
  });

  const showContact = useEffectEvent((id: string) =>
    replacePage(routePaths.contactThread(view.channelId, id), 'numberThread'),
  );
  useEffect(() => {
    if (contactId) showContact(contactId);
  }, [contactId]);

  const phoneNumbers = useMemo(() => [number], [number]);
  return <ThreadView {...view} phoneNumbers={phoneNumbers} />;
}
