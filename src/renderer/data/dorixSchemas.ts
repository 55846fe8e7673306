/*
 * Zod schemas for contacts, contact search results, call log drafts and tasks of CRM integrations,
 * with the TypeScript types of some of them derived from the schemas. The larger objects go
 * through lazyObject and build their fields at first use, while the small pieces they embed,
 * entityType and entityReference, are built at load. Contacts that are read tolerate null in many
 * fields; the shapes for contact data, drafts and tasks accept a missing optional field but not
 * null.
 */
import { z } from 'zod';
import {
  ContactScope,
  CRMCallState,
  IntegrationContactScope,
  IntegrationEntityType,
  PhoneNumberLabel,
  PhoneNumberType,
} from './enums';
import { lazyObject } from './fields';

/**
 * Checks against the values of the object and not its keys, so 'contacts' passes and 'CONTACTS'
 * fails.
 */
const entityType = z.enum(IntegrationEntityType);

/**
 * A nullish field may be null or missing, but type and scope may only be missing. phoneNumbers
 * must be present and may be empty.
 */
export const zContact = lazyObject(() => ({
  id: z.string(),
  source: z.string(),
  name: z.string().nullish(),
  firstName: z.string().nullish(),
  lastName: z.string().nullish(),
  email: z.string().nullish(),
  organization: z.string().nullish(),
  type: entityType.optional(),
  contactUrl: z.string().nullish(),
  avatarUrl: z.string().nullish(),
  readonly: z.boolean().nullish(),
  phoneNumbers: z.array(
    z.object({
      label: z.enum(PhoneNumberLabel).nullish(),
      type: z.enum(PhoneNumberType),
      e164: z.string(),
      localized: z.string(),
    }),
  ),
  relatesTo: z.array(z.object({ type: entityType, source: z.string(), id: z.string() })).nullish(),
  isTeam: z.boolean().nullish(),
  priority: z.number().nullish(),
  scope: z.enum(IntegrationContactScope).optional(),
}));
export type DorixContact = z.output<typeof zContact>;

/**
 * Null fails here, so a contact read through zContact with email null needs that field removed
 * first. INTERNAL is left out of scope although zContact accepts it.
 */
export const zContactData = lazyObject(() => ({
  name: z.string().optional(),
  firstName: z.string().optional(),
  lastName: z.string().optional(),
  email: z.string().optional(),
  organization: z.string().optional(),
  phoneNumbers: z.array(z.object({ label: z.enum(PhoneNumberLabel), phoneNumber: z.string() })),
  isTeam: z.boolean().optional(),
  scope: z.enum([IntegrationContactScope.PRIVATE, IntegrationContactScope.SHARED]).optional(),
  avatarUrl: z.string().optional(),
}));

/**
 * A searchVersion other than these two fails the whole result, whereas ranking takes any value
 * unchecked.
 */
const zContactSearchResult = lazyObject(() => ({
  score: z.number(),
  highlights: z.array(
    z.object({
      path: z.string(),
      texts: z.array(z.object({ value: z.string(), type: z.string() })),
      score: z.number(),
    }),
  ),
  item: zContact,
  searchVersion: z.enum(['search_v3', 'search_v4']).optional(),
  ranking: z.unknown(),
}));
export type DorixContactSearchResult = z.output<typeof zContactSearchResult>;

/**
 * Built at load because the labeled variant below extends it at once; extend returns a new schema
 * and leaves this one as it is.
 */
const entityReference = z.object({ type: entityType, source: z.string(), id: z.string() });

const zLabeledIntegrationEntities = entityReference.extend({
  label: z.string(),
  additionalProperties: z.object({ isOpen: z.boolean().optional() }).nullish(),
});
export type LabeledIntegrationEntity = z.output<typeof zLabeledIntegrationEntities>;

/**
 * participants may be left out but not sent empty, and readyToSend is either true or absent, since
 * false fails the literal.
 */
export const zCallLogDraft_RequestDto = lazyObject(() => ({
  correlationAttributes: z.record(z.string(), z.unknown()),
  readyToSend: z.literal(true).optional(),
  sendAutomaticallyAfter: z.number().optional(),
  startTime: z.number().optional(),
  endTime: z.number().optional(),
  direction: z.enum(['IN', 'OUT']).optional(),
  participants: z
    .array(z.object({ type: z.enum(['local', 'remote']), phoneNumber: z.string() }))
    .min(1)
    .optional(),
  note: z.string().optional(),
  summary: z.string().optional(),
  shouldIncludeSummary: z.boolean().optional(),
  state: z.enum(CRMCallState).optional(),
  outcome: z.string().optional(),
  integrationEntities: z.array(entityReference).optional(),
  loggedIntegrationEntities: z.array(entityReference.extend({ logId: z.string() })).optional(),
}));

export const zTaskData = lazyObject(() => ({
  attributes: z.record(z.string(), z.unknown()),
  content: z.string(),
  dueAt: z.number(),
  title: z.string(),
  type: z.string(),
  integrationEntities: z.array(entityReference),
}));

export const zContactScope = z.enum(ContactScope);

/** The problem record with which the platform answers a failed request. */
export const zProblemDetails = lazyObject(() => ({
  type: z.string(),
  title: z.string(),
  detail: z.string(),
  translationKey: z.string().optional(),
}));
