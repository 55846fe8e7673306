/*
 * Decides whether a demo conversation has a call log and, if so, builds the log and the link to
 * the contact it belongs to. The contact is found by phone number among those of getContacts, so
 * both sides have to write numbers alike.
 */
import type { z } from 'zod';
import type { CallLogDocumentSchema, EntityDocument } from '@/renderer/data';
import { getContacts } from './contacts';
import type { InboxEventRecord } from './records';

const NOTES = [
  'Prefers to be called in the afternoon.',
  'Wants the quote as a PDF, with delivery listed separately.',
  'Agreed on a visit on site. Bring the sample case.',
  'Will talk to the electrician first and call back.',
  'Asked for the same fittings as last year.',
];

interface CallLog {
  log: z.input<typeof CallLogDocumentSchema>;
  entities: EntityDocument[];
}

/** Every third conversation with somebody from a CRM has a note there. */
export function createCallLog(
  event: InboxEventRecord,
  accountId: string,
  index: number,
): CallLog | undefined {
  const { remotePhoneNumber, establishedAt } = event.call;
  // Indexes 0, 3, 6 and so on pass, if the call was answered and has an owner.
  if (index % 3 || !establishedAt || !event.owner) return undefined;
  // Calls carry the number without a plus, contacts with one.
  const number = `+${remotePhoneNumber}`;
  const contact = getContacts(accountId).find(({ phoneNumbers }) =>
    phoneNumbers.some(({ e164 }) => e164 === number),
  );
  if (!contact) return undefined;
  const { owner } = event;
  // With index 6 the note is NOTES[6 % 5], the second. As 3 and 5 share no factor, all five notes
  // get their turn. The note is dated to the start of the conversation.
  return {
    log: {
      owner,
      note: {
        content: `<p>${NOTES[index % NOTES.length]}</p>`,
        createdAt: establishedAt,
        updatedAt: establishedAt,
      },
      summary: { content: '', included: false },
      isDefaultEntitySelectionApplied: true,
    },
    entities: [
      {
        owner,
        id: contact.id,
        type: 'contacts',
        source: contact.source,
        logId: `log-${contact.id}-${index}`,
        state: 'SUCCESSFUL',
      },
    ],
  };
}
