import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import pLimit, { type LimitFunction } from 'p-limit';
import { useEffect, useMemo, useState } from 'react';
import { type ContactRecord, splitContactId } from '@/renderer/core/crm/contactRecord';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { isNotFoundError, isRefusal } from '@/renderer/core/crm/platformErrors';
import { useAppSelector } from '@/renderer/store';
import { useTimeout } from '@/renderer/ui';

/** The CRMs report their changes, which invalidates every contact query; age alone hardly matters. */
export const CONTACTS_FRESH_MS = 30 * 60_000;

/** A missed call mustn't wait for a slow CRM: after this time the number stands for the contact until that has come. */
const CONTACT_PATIENCE_MS = 2000;

/** CRMs that have used up the patience or failed, until they answer: a scrolled list waits for them only once. */
const lateCrms = new Set<string | null>();

const REQUESTS_PER_CRM = 3;
const queues = new Map<string, LimitFunction>();

/**
 * Each CRM has a queue of its own. Browsers open only six connections to a host, so a CRM gets more than one of them
 * only while it answers.
 */
function askInTurn<Answer>(integrationName: string, ask: () => Promise<Answer>): Promise<Answer> {
  const queue = queues.get(integrationName) ?? pLimit(1);
  queues.set(integrationName, queue);
  return queue(async () => {
    let hasAnswered = false;
    try {
      const answer = await ask();
      hasAnswered = true;
      return answer;
    } finally {
      queue.concurrency = hasAnswered ? REQUESTS_PER_CRM : 1;
    }
  });
}

async function fetchContact(integrationName: string, rawId: string, signal: AbortSignal) {
  signal.throwIfAborted();
  const markLate = () => void lateCrms.add(integrationName);
  const patience = setTimeout(markLate, CONTACT_PATIENCE_MS);
  try {
    const contact = await integrationPlatformService.getContactById(integrationName, rawId, { signal });
    lateCrms.delete(integrationName);
    return contact;
  } catch (error) {
    if (isNotFoundError(error)) return null;
    if (!signal.aborted) markLate();
    throw error;
  } finally {
    clearTimeout(patience);
  }
}

/** One cache entry per contact, shared by everything that shows it. Null means that the CRM has no such contact. */
export const contactQuery = (integrations: readonly { name: string }[], contactId: string | null) => {
  const [integrationName, rawId] = contactId ? splitContactId(integrations, contactId) : [null, null];
  return queryOptions({
    queryKey: ['contact', integrationName, rawId],
    enabled: integrationName !== null,
    staleTime: CONTACTS_FRESH_MS,
    // With the cache's growing waits, as long as the contact is shown.
    retry: (_failures, error) => !isRefusal(error),
    queryFn: ({ signal }): Promise<ContactRecord | null> =>
      askInTurn(integrationName!, () => fetchContact(integrationName!, rawId!, signal)),
  });
};

/** Shows a contact that came another way without waiting for its own look-up, for which the CRM may take long. */
export function useSharedContact(contact: ContactRecord | null | undefined): void {
  const client = useQueryClient();
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  useEffect(() => {
    const { queryKey, enabled } = contactQuery(integrations, contact?.id ?? null);
    if (enabled) client.setQueryData(queryKey, (known) => (known === undefined ? contact : known));
  }, [client, integrations, contact]);
}

/** Without a contact, `isLoading`, `isMissing` or `error` says why; none of them while a CRM takes its time. */
export function useContactById(contactId: string | null | undefined) {
  const client = useQueryClient();
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  const options = useMemo(() => contactQuery(integrations, contactId ?? null), [integrations, contactId]);
  const query = useQuery(options);
  const [isPatient, setIsPatient] = useState(() => !lateCrms.has(options.queryKey[1]!));
  useTimeout(() => setIsPatient(false), isPatient && query.isLoading ? CONTACT_PATIENCE_MS : null);
  return {
    contact: query.data ?? null,
    // Read on demand: a component renders again only for what it reads.
    get isLoading() {
      return isPatient && query.isLoading && !query.failureReason;
    },
    /** There is no id, its CRM is unknown, or the CRM has answered that it has no such contact. */
    get isMissing() {
      return !options.enabled || query.data === null;
    },
    /** The CRM could not be asked, and is asked again from time to time; the message can be shown. */
    get error() {
      return query.data === undefined ? query.failureReason : null;
    },
    /** Resolves to the contact, or to null if there is none, once the CRM has answered. */
    async reload() {
      await client.resetQueries({ queryKey: options.queryKey, exact: true });
      return client.getQueryData(options.queryKey) ?? null;
    },
  };
}
