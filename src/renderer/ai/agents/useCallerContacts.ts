/*
 * Finds the contacts behind the callers' numbers. useCallerContacts turns numbers into contact ids
 * by way of a local database, which is filled from the CRMs when a number is missing there.
 * useCallerNames takes that map and loads the contacts for their display names. Until the ids and
 * contacts have arrived, the names are empty strings.
 */
import { useQueries } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { contactQuery } from '@/renderer/contacts/useContactById';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { contactsIdDb } from '@/renderer/core/crm/contactsIdDb';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { contactsLogger } from '@/renderer/core/logging';
import { chunkPhoneNumbers } from '@/renderer/core/numbers/chunkPhoneNumbers';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { AssistantResult } from '@/renderer/data';
import { useAppSelector } from '@/renderer/store';
import { getSourceNumber } from './assistantResults';

/** The CRMs are asked only when a number has no fresh record, and then about all. */
async function resolveAssistantCallerNumbers(numbers: string[]): Promise<Map<string, string | undefined>> {
  // Has to come before getDiff, so that numbers with an outdated record count as missing and are
  // asked for again.
  await contactsIdDb.deleteStaleContacts();
  if ((await contactsIdDb.getDiff(numbers)).length === 0) {
    contactsLogger.debug('All phone numbers are resolved');
  } else {
    contactsLogger.debug(`Resolving ${numbers.length} phone numbers`);
    const contactIds = await integrationPlatformService.getPhoneNumberMap(chunkPhoneNumbers(numbers));
    // Numbers the CRMs do not know are saved too, with undefined, so that they have a record at
    // the next check.
    await contactsIdDb.saveMany(new Map(numbers.map((number) => [number, contactIds[number]])));
  }
  const records = await contactsIdDb.contacts.bulkGet(numbers);
  // Records are matched to numbers by position. An empty contactId becomes undefined as well.
  return new Map(numbers.map((number, index) => [number, records[index]?.contactId || undefined]));
}

/** The contact ids of the callers, by number. */
export function useCallerContacts(results: AssistantResult[]) {
  const [contactIds, setContactIds] = useState(new Map<string, string | undefined>());
  const numbers = new Set(
    results.map(getSourceNumber).filter((number) => number && !isAnonymousNumber(number)),
  );
  // The set is new on each render, but its text stays equal for the same numbers in the same
  // order, so the effect does not run again.
  const numbersText = [...numbers].join('\n');

  useEffect(() => {
    // Splitting an empty text would yield one empty number.
    if (!numbersText) return;
    // Drops an answer that arrives after the numbers changed or the page went away, so a slow
    // older lookup cannot overwrite a newer one.
    let isCurrent = true;
    resolveAssistantCallerNumbers(numbersText.split('\n')).then(
      (resolved) => isCurrent && setContactIds(resolved),
      (error) => contactsLogger.warn("Could not resolve the callers' numbers", error),
    );
    return () => {
      isCurrent = false;
    };
  }, [numbersText]);

  return contactIds;
}

/** The names of the callers' contacts, by number. The rows load the same contacts, so no request is added. */
export function useCallerNames(results: AssistantResult[], contactIds: Map<string, string | undefined>) {
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  const numbers = results.map(getSourceNumber);
  // Numbers without a contact fall out here, and two numbers of one contact share a query.
  const ids = [...new Set(numbers.flatMap((number) => contactIds.get(number) ?? []))];
  const queries = useQueries({ queries: ids.map((id) => contactQuery(integrations, id)) });
  const contacts = new Map<string | undefined, ContactRecord | null | undefined>(
    ids.map((id, index) => [id, queries[index]?.data]),
  );
  return new Map(
    numbers.map((number) => {
      // A number without a contact looks up undefined, which is no key of the map, and gets the
      // empty name.
      const contact = contacts.get(contactIds.get(number));
      return [number, contact ? getContactDisplayName(contact).title : ''];
    }),
  );
}
