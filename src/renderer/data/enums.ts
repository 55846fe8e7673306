/** An enumeration of the service: every value is the text of its own name. */
const names = <const T extends string>(...values: T[]) =>
  Object.freeze(Object.fromEntries(values.map((value) => [value, value]))) as { readonly [K in T]: K };
/**
 * Turns an object type into the union of its values: 'IN' | 'OUT' for { A: 'IN', B: 'OUT' }. This
 * works only while the values keep their literal types, which the const type parameter of names or
 * an "as const" provides.
 */
type ValueOf<T> = T[keyof T];

// ---------- Calls ----------

export const Direction = names('INCOMING', 'OUTGOING');
/**
 * Carries the same name as the constant. Types and values live in separate namespaces, so one
 * import gives both, and "import { type Direction }" gives only the union.
 */
export type Direction = ValueOf<typeof Direction>;

/**
 * A state added by the back end has to be added here too: until then InboxEventDocumentSchema
 * rejects an event that carries it, while CallProgressSchema reads it as undefined.
 */
export const CallState = names(
  'INITIAL',
  'RINGING',
  'ESTABLISHED',
  'TRANSFERRED',
  'MISSED',
  'REJECTED',
  'FINISHED',
);
export type CallState = ValueOf<typeof CallState>;

// REQUEST_TIMOUT is how the back ends spell it.
export const KelmTerminationReason = names(
  'BUSY_EVERYWHERE',
  'BUSY_HERE',
  'TEMPORARILY_UNAVAILABLE',
  'NOT_REACHABLE',
  'NOT_FOUND',
  'HANGUP',
  'CANCELLED',
  'DECLINED',
  'PRECONDITION_FAILURE',
  'REJECTED',
  'TERMINATED',
  'REQUEST_TIMOUT',
  'ACCEPTED_ELSEWHERE',
);
/**
 * In an inbox event the reason may be null, but an unlisted text fails the event.
 * CallProgressSchema instead drops its terminationInfo when the reason is unlisted.
 */
export type KelmTerminationReason = ValueOf<typeof KelmTerminationReason>;

/** Why a call document was closed; the app itself only ever writes this one. */
export const TerminationReason = names('HANGUP');
/**
 * A union of one member, so the reason in CallDocument can't be anything but 'HANGUP'; the finer
 * cause goes into kelmReason beside it.
 */
export type TerminationReason = ValueOf<typeof TerminationReason>;

export const ForwardingType = names(
  'EXTENSION',
  'VOICEMAIL',
  'ANNOUNCEMENT',
  'PHONENUMBER',
  'CHANNEL',
  'AI_AGENT',
);
/**
 * Type of the forwardingInfo of an inbox event, where it stands next to a target text.
 */
export type ForwardingType = ValueOf<typeof ForwardingType>;

export const CallBaseEventType = names(
  'CALL_RINGING_EVENT',
  'CALL_ACCEPTED_EVENT',
  'CALL_TERMINATED_EVENT',
  'CALL_INCOMING_EVENT',
  'CALL_ERROR_EVENT',
  'REMOTE_HANGUP_EVENT',
  'DEVICE_HANDOVER_EVENT',
);
export type CallBaseEventType = ValueOf<typeof CallBaseEventType>;

export const CallTransferEventType = names(
  'CALL_TRANSFERRING_EVENT',
  'CALL_TRANSFERRED_EVENT',
  'CALL_TRANSFER_FAILED_EVENT',
);
export type CallTransferEventType = ValueOf<typeof CallTransferEventType>;

export const CallRecordingEventType = names(
  'CALL_RECORDING_PROCESSED_EVENT',
  'CALL_SUMMARY_PROCESSED_EVENT',
  'CALL_RECORDING_PROCESSING_FAILED_EVENT',
);
export type CallRecordingEventType = ValueOf<typeof CallRecordingEventType>;

export const RecordingMode = names('FILE', 'STREAM');
export type RecordingMode = ValueOf<typeof RecordingMode>;

/**
 * Numbers and not names, so the helper can't build it. USER is 0 and therefore falsy: compare with
 * ===, because a truthiness test would treat USER like a missing speaker. TranscriptItemSchema
 * accepts any number as speaker and doesn't check it against these two.
 */
export const SpeakerType = { USER: 0, REMOTE: 1 } as const;
export type SpeakerType = ValueOf<typeof SpeakerType>;

// ---------- People, devices and phones ----------

/** Presence of a colleague on the classic PBX. */
export const UserStatusState = names('OFFLINE', 'DND', 'IN_CALL', 'RINGING', 'ONLINE', 'ONLINE_MOBILE_ONLY');
export type UserStatusState = ValueOf<typeof UserStatusState>;

/** Presence of a colleague on the zel PBX. */
export const ZelPbxStatusState = names(
  'OFFLINE',
  'DND',
  'BUSY',
  'ONLINE',
  'RINGING',
  'PERSONALLY_NOT_AVAILABLE',
  'FOLLOW_UP',
);
/**
 * Shares OFFLINE, DND, ONLINE and RINGING with UserStatusState. BUSY, PERSONALLY_NOT_AVAILABLE and
 * FOLLOW_UP exist only here, IN_CALL and ONLINE_MOBILE_ONLY only there, so code that serves both
 * kinds of PBX has to handle both sets.
 */
export type ZelPbxStatusState = ValueOf<typeof ZelPbxStatusState>;

export const PhoneState = names(
  'CREATED',
  'REGISTER',
  'REGISTER_FAILED',
  'REGISTER_SUCCESS',
  'UNREGISTER_SUCCESS',
  'UNREGISTER_FAILED',
  'UNKNOWN',
);
export type PhoneState = ValueOf<typeof PhoneState>;

export const DeviceState = names('ONLINE', 'OFFLINE', 'LOGGED_OUT', 'REMOVED', 'UNKNOWN');
export type DeviceState = ValueOf<typeof DeviceState>;

export const PlanId = names('FREE', 'PREMIUM_TIER_A', 'PREMIUM_TIER_B', 'TEST');
export type PlanId = ValueOf<typeof PlanId>;

/**
 * A type without a constant beside it: there is nothing at run time to list or to validate
 * against.
 */
export type PlanGrant =
  | 'CONTACT_CENTER_ANALYTICS'
  | 'NOISE_SUPPRESSION'
  | 'LABS_FEATURES'
  | 'CALL_BOOSTS'
  | 'CALL_AI_FEATURES'
  | 'VOICE_MEMO';

/**
 * Exports no type of the same name; a caller that needs the union takes keyof typeof
 * InAppInfoType, as keys and values are equal.
 */
export const InAppInfoType = names('INFO', 'WARNING', 'CRITICAL');

export const ContactNameFormat = names('FIRST_NAME_LAST_NAME', 'LAST_NAME_FIRST_NAME');
export type ContactNameFormat = ValueOf<typeof ContactNameFormat>;

export const ContactSortOrder = names('FIRST_NAME', 'LAST_NAME');
export type ContactSortOrder = ValueOf<typeof ContactSortOrder>;

// ---------- Contacts and integrations ----------

export const ContactScope = { ALL: 'all', TEAM: 'team', CONTACTS: 'contacts' } as const;
/**
 * The union holds the lower-case values 'all', 'team' and 'contacts', so the key 'ALL' isn't
 * assignable to it.
 */
export type ContactScope = ValueOf<typeof ContactScope>;

/**
 * The GOOGLE row of the integration catalogue takes all of these labels but DIRECTDIAL, so a label
 * added here shows up there as well.
 */
export const PhoneNumberLabel = names(
  'WORK',
  'HOME',
  'MOBILE',
  'HOMEFAX',
  'WORKFAX',
  'OTHERFAX',
  'PAGER',
  'WORKMOBILE',
  'WORKPAGER',
  'MAIN',
  'GOOGLEVOICE',
  'OTHER',
  'DIRECTDIAL',
);
export type PhoneNumberLabel = ValueOf<typeof PhoneNumberLabel>;

/**
 * DIRECT_DIAL is a type of number and is spelled with an underscore, unlike the label DIRECTDIAL;
 * one can't stand in for the other.
 */
export const PhoneNumberType = names('DIRECT_DIAL', 'STANDARD');
export type PhoneNumberType = ValueOf<typeof PhoneNumberType>;

/**
 * A contact that is read may have any of the three scopes, but zContactData accepts only PRIVATE
 * and SHARED.
 */
export const IntegrationContactScope = names('PRIVATE', 'SHARED', 'INTERNAL');
export type IntegrationContactScope = ValueOf<typeof IntegrationContactScope>;

export const IntegrationContactAttribute = names(
  'FULL_NAME',
  'FIRST_NAME',
  'LAST_NAME',
  'EMAIL',
  'ORGANIZATION',
  'SCOPE',
);
export type IntegrationContactAttribute = ValueOf<typeof IntegrationContactAttribute>;

/**
 * Keys and values differ in case. The rows of the integration catalogue write the values, such as
 * 'account_url'.
 */
export const IntegrationConfigValue = {
  URL: 'url',
  KEY: 'key',
  USERNAME: 'username',
  SUBDOMAIN: 'subdomain',
  ACCOUNT_URL: 'account_url',
} as const;
export type IntegrationConfigValue = ValueOf<typeof IntegrationConfigValue>;

/**
 * zContact and the entity references validate against these values, so one reference with an
 * unlisted type fails the object that contains it.
 */
export const IntegrationEntityType = {
  CONTACTS: 'contacts',
  DEALS: 'deals',
  COMPANIES: 'companies',
  TICKETS: 'tickets',
  LEADS: 'leads',
  ACCOUNTS: 'accounts',
  OPPORTUNITIES: 'opportunities',
  CASES: 'cases',
  CONTACTS_FOLDER: 'contacts_folder',
  USERS: 'users',
  TASKS: 'tasks',
  BUILDING_OBJECTS: 'building_objects',
  BUILDING_OBJECTS_LEADS: 'building_objects_leads',
} as const;
export type IntegrationEntityType = ValueOf<typeof IntegrationEntityType>;

export const IntegrationEntityState = names('SUCCESSFUL', 'PENDING', 'FAILED');
export type IntegrationEntityState = ValueOf<typeof IntegrationEntityState>;

/**
 * Contact features and call features stand in one list; the integration catalogue joins the two
 * groups into a single features array for each CRM.
 */
export const IntegrationFeature = names(
  'CONTACT_GET',
  'CONTACT_CREATE',
  'CONTACT_UPDATE',
  'CONTACT_DELETE',
  'CONTACT_STREAM',
  'CONTACT_INTEGRATION_ENTITIES_GET',
  'EVENT_CALL_INTEGRATION_ENTITIES',
  'EVENT_CALL_INTEGRATION_ENTITIES_CREATE',
  'EVENT_CALL_INTEGRATION_ENTITIES_UPDATE',
  'EVENT_CALL_OUTCOME_SELECT',
  'EVENT_CALL_OUTCOME_FREETEXT',
  'TASK_CREATE',
);
export type IntegrationFeature = ValueOf<typeof IntegrationFeature>;

export type IntegrationGrant = 'CONTACT_READ' | 'CONTACT_WRITE' | 'CALL_EVENT' | 'TASK';

/**
 * Names its outcomes differently from IntegrationEntityState: FINISHED and IN_PROGRESS here,
 * SUCCESSFUL and PENDING there. Only FAILED is common to both.
 */
export const IntegrationSyncInfoState = names('IN_PROGRESS', 'FINISHED', 'FAILED');
export type IntegrationSyncInfoState = ValueOf<typeof IntegrationSyncInfoState>;

/**
 * The values are slash-separated paths, so compare a received error type with the value and not
 * with the key.
 */
export const IntegrationErrorType = {
  CONTACT_CREATE_ERROR_CONFLICT: 'contact/create-error/conflict',
  CONTACT_CREATE_ERROR_EMAIL_CONFLICT: 'contact/create-error/email-conflict',
  CONTACT_CREATE_ERROR_FORBIDDEN: 'contact/create-error/forbidden',
  CONTACT_ERROR_INVALID_PHONE_TYPE: 'contact/error/invalid-phone-type',
  CONTACT_ERROR_TOO_MANY_NUMBERS: 'contact/error/too-many-numbers',
} as const;
export type IntegrationErrorType = ValueOf<typeof IntegrationErrorType>;

/**
 * Only MISSED is also a CallState. A call's own state has to be mapped before it goes into a call
 * log draft: 'ESTABLISHED' fails the schema there, 'CONNECTED' passes.
 */
export const CRMCallState = names('BUSY', 'CONNECTED', 'MISSED', 'NOT_FOUND');
export type CRMCallState = ValueOf<typeof CRMCallState>;

// ---------- AI agents and webhooks ----------

export const AgentType = names(
  'CALENDAR',
  'CALLBACK',
  'FAQ',
  'FORWARDING',
  'INTENT_DISCOVERY',
  'KNOWLEDGE',
  'OUTBOUND',
);

export const AssistantResultState = names('OPEN', 'DONE');
export type AssistantResultState = ValueOf<typeof AssistantResultState>;

export const AssistantResultChannelType = names('PHONE', 'CHAT');

export const AssistantTopicColor = names('RED', 'YELLOW', 'BLUE', 'PURPLE');
export type AssistantTopicColor = ValueOf<typeof AssistantTopicColor>;

export const WebhookConfigMethod = names('GET', 'POST', 'PUT', 'DELETE', 'PATCH');
export type WebhookConfigMethod = ValueOf<typeof WebhookConfigMethod>;

export const WebhookPayloadType = names('JSON', 'VCON');
export type WebhookPayloadType = ValueOf<typeof WebhookPayloadType>;

// ---------- Push ----------

export const PusherEvent = {
  CALL_EVENTS_ANALYTICS_TODAY: 'callEventsAnalyticsToday',
  WAITING_CALLS: 'waitingCalls',
} as const;
/**
 * The values are camel-case event names, which must match the pushed name letter for letter.
 */
export type PusherEvent = ValueOf<typeof PusherEvent>;
