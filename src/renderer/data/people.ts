/*
 * Holds the zod schemas for users and what hangs on them: plan, account, colleagues, devices,
 * phones and favorites. Each type is derived from its schema with z.output, so a field changed in
 * a schema changes for its readers too, with defaults already filled in. How strict a field is
 * decides how much is lost on bad data: plain fields fail the whole document, defaults cover only
 * an absent field, and the catches on a colleague's presence give up just that piece.
 */
import { z } from 'zod';
import {
  ContactNameFormat,
  ContactSortOrder,
  DeviceState,
  IntegrationEntityType,
  PhoneState,
  PlanId,
  UserStatusState,
  ZelPbxStatusState,
} from './enums';
import {
  AccountIdSchema,
  lazyObject,
  lenientList,
  localizedTextField,
  timestampField,
  WebuserIdSchema,
} from './fields';
import { Timestamp } from './Timestamp';

/**
 * Turns an absent field into false, so readers get a plain boolean. The default answers only
 * undefined: null or the string 'true' still fails the document.
 */
const flag = z.boolean().default(false);

/** `users/{uid}` */
export const UserDocumentSchema = lazyObject(() => ({
  locale: z.string(),
  product: z.string(),
  isDnd: z.boolean(),
  createdAt: timestampField,
  email: z.string(),
  firstName: z.string(),
  lastName: z.string(),
  avatarUrl: z.string().nullable(),
  quickNote: z
    .object({
      content: z.string(),
      extractedData: z.array(z.unknown()),
      createdAt: timestampField,
      updatedAt: timestampField,
    })
    .optional(),
  onboarding: z.object({ path: z.string(), completed: z.boolean() }),
  loggedCallDuration: z.number().optional(),
  achievements: z.array(z.object({ name: z.string(), timestamp: timestampField })).optional(),
  transcriptionLocale: z.string().optional(),
  plan: z.enum(PlanId),
  masterSipId: AccountIdSchema,
  webUserId: WebuserIdSchema,
  tavixToParlonaMigrationStatus: z
    .enum([
      'MIGRATION_NOT_STARTED',
      'MIGRATION_STARTED',
      'PARLONA_ACCOUNT_LINKED',
      'BILLING_MIGRATED',
      'PARLONA_APP_LOGGED_IN',
      'MIGRATION_COMPLETED',
    ])
    .optional(),
  turnPhonesOfflineOnDisconnect: z.boolean().optional(),
  skipRecordingConsent: z.boolean().optional(),
  contactNameFormat: z.enum(ContactNameFormat).optional(),
  sortContactsBy: z.enum(ContactSortOrder).optional(),
  hasCallTranscription: flag,
  hasCallSummary: flag,
  hasCallHeadline: flag,
  hasAutomaticUserCallRecording: flag,
  canSeeSurveys: z.array(z.string()).optional(),
  defaultCallLoggingEntityTypes: z.record(z.string(), lenientList(z.enum(IntegrationEntityType))).optional(),
  defaultPhoneId: z.string().optional(),
  openAIConsentAt: timestampField.optional(),
  usedQuotas: z.object({ CALL_BOOSTS: z.number() }).optional(),
  assistantIds: z.array(z.string()).optional(),
  canSeeAssistantTranscripts: z.boolean().optional(),
  acknowledgedSharedInboxAt: timestampField.optional(),
  integrationConfiguration: z.record(z.string(), z.record(z.string(), z.unknown())).default({}),
  appExtension: z
    .object({ id: z.string(), username: z.string().optional(), password: z.string().optional() })
    .optional(),
  logoutTimestamp: timestampField.nullish(),
}));
/**
 * The flags and integrationConfiguration are not optional here, because their defaults fill them
 * in: a user without integrationConfiguration gets {}. Fields marked optional can still be
 * undefined, and logoutTimestamp can be null as well.
 */
export type UserDocument = z.output<typeof UserDocumentSchema>;

/** `Plans/{planId}` */
export const PlanDocumentSchema = lazyObject(() => ({
  id: z.enum(PlanId),
  displayName: localizedTextField,
  allowedIntegrations: z.array(z.string()),
  grants: z.array(z.string()),
  integrationGrants: z.record(z.string(), z.array(z.string())),
  quotas: z.array(z.object({ grant: z.string(), limit: z.number() })).optional(),
}));
/**
 * The plan's id must be a known PlanId, whereas grants and allowedIntegrations take any string, so
 * a new grant name does not break parsing. Code that looks up a grant in quotas must expect the
 * list to be undefined.
 */
export type PlanDocument = z.output<typeof PlanDocumentSchema>;

/** `Accounts/{accountId}` */
export const AccountDocumentSchema = lazyObject(() => ({
  name: z.string().optional(),
  logoUrl: z.string().nullish(),
  domain: z.string().optional(),
  eventRetention: z
    .object({ cutoffDate: timestampField, period: z.enum(['NEVER', 'DAYS_30', 'UNLIMITED']) })
    .default(() => ({ cutoffDate: new Timestamp(0, 0), period: 'UNLIMITED' as const })),
}));
/**
 * eventRetention is present even if the account has none: it then has the period UNLIMITED and a
 * zero cutoffDate, so check the period before using the date. The default is a function, which
 * gives each parse its own Timestamp, and 'as const' keeps the period from widening to string.
 */
export type AccountDocument = z.output<typeof AccountDocumentSchema>;

/** `Accounts/{accountId}/webusers/{webuserId}`: a colleague. */
export const WebuserDocumentSchema = lazyObject(() => ({
  firstName: z.string(),
  lastName: z.string(),
  email: z.string().optional(),
  avatarUrl: z.string().nullish(),
  admin: flag,
  statusNote: z.string().nullish(),
  userStatus: z.enum(UserStatusState).nullable().default(null),
  zelPbxStatus: z.enum(ZelPbxStatusState).nullish(),
  zelPbxStatusLastUpdatedAt: timestampField.nullish(),
  zelPbxStatusValidUntil: timestampField.nullish(),
  dnd: z.object({ isActive: z.boolean() }).nullish().catch(null),
  followUp: z
    .object({ isActive: z.boolean(), validUntil: timestampField.nullish().catch(null) })
    .nullish()
    .catch(null),
}));
/**
 * The presence parts degrade in steps. If followUp has isActive true and a validUntil that does
 * not parse, the result is { isActive: true, validUntil: null }; if isActive itself is not a
 * boolean, the whole followUp becomes null. An absent userStatus becomes null, but an unknown
 * status string fails the colleague.
 */
export type WebuserDocument = z.output<typeof WebuserDocumentSchema>;

/** `users/{uid}/devices/{deviceId}` */
export const DeviceDocumentSchema = lazyObject(() => ({
  id: z.string(),
  name: z.string(),
  platform: z.string(),
  state: z.enum(DeviceState),
  pushToken: z.string().optional(),
  isProduction: z.boolean().optional(),
}));
/**
 * The id is part of the stored data here, unlike in FavoriteDocument, and state must be a known
 * DeviceState or the device does not parse.
 */
export type DeviceDocument = z.output<typeof DeviceDocumentSchema>;

/** `users/{uid}/phones/{phoneId}`: a SIP phone of the classic PBX. */
export const PhoneDocumentSchema = lazyObject(() => ({
  id: z.number(),
  name: z.string(),
  username: z.string(),
  registrar: z.string(),
  outboundProxy: z.string(),
  state: z.enum(PhoneState),
  isDisconnectedByUser: z.boolean().optional(),
  callerId: z.string().optional(),
}));
/**
 * The id is a number, while defaultPhoneId on the user is a string, so the two need converting
 * before they can be compared with ===.
 */
export type PhoneDocument = z.output<typeof PhoneDocumentSchema>;

/** `users/{uid}/favorites/{id}` */
export const FavoriteDocumentSchema = lazyObject(() => ({
  contactId: z.string(),
  integrationName: z.string(),
  displayName: z.string().optional(),
  firstName: z.string().nullish(),
  lastName: z.string().nullish(),
  isTeam: z.boolean().optional(),
}));
/**
 * Only contactId and integrationName are sure to be there. A reader needs a fallback for the
 * names, of which firstName and lastName may be null as well as undefined.
 */
export type FavoriteDocument = z.output<typeof FavoriteDocumentSchema>;
