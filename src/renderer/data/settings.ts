/*
 * Holds the zod schemas for settings, Smart Answers and what the service publishes to the app,
 * such as provider presets, notices and surveys. Nested schemas are used as list items, as with
 * questions inside a set, so a faulty item fails the document around it. The exported types follow
 * from the schemas and cannot drift from them. In the migration status an absent field becomes
 * null, which leaves readers with a string or null and no undefined.
 */
import { z } from 'zod';
import { InAppInfoType, WebhookConfigMethod, WebhookPayloadType } from './enums';
import { lazyObject, localizedTextField, timestampField } from './fields';

/**
 * Items of a plain z.array: a single word without its enabled flag makes the whole account
 * settings document fail, not just that word.
 */
const CustomWordSchema = lazyObject(() => ({ id: z.string(), value: z.string(), enabled: z.boolean() }));
export type CustomWord = z.output<typeof CustomWordSchema>;

/** `AccountSettings/{accountId}` */
export const AccountSettingsDocumentSchema = lazyObject(() => ({
  customWords: z.array(CustomWordSchema).optional(),
}));
/**
 * customWords stays undefined when it was never stored, which differs from an empty list.
 */
export type AccountSettingsDocument = z.output<typeof AccountSettingsDocumentSchema>;

/** `AccountSettings/{accountId}/webhooks/{id}` */
const WebhookConfigDocumentSchema = lazyObject(() => ({
  url: z.url(),
  method: z.enum(WebhookConfigMethod).optional(),
  headers: z.record(z.string(), z.string()).optional(),
  payload_type: z.enum(WebhookPayloadType).optional(),
  channels: z.array(z.string()).optional(),
}));
/**
 * The url must be absolute, so '/hook' fails. Header values have to be strings: { 'X-Retry': 3 }
 * is refused. payload_type keeps its underscore because the key has to match the stored one.
 */
export type WebhookConfigDocument = z.output<typeof WebhookConfigDocumentSchema>;

/**
 * Used both on its own and as the item type of a set's questions, so a stricter field here also
 * makes existing sets fail.
 */
export const SmartAnswersQuestionSchema = lazyObject(() => ({
  id: z.string(),
  title: z.string().optional(),
  question: z.string(),
  createdAt: timestampField,
}));
export type SmartAnswersQuestion = z.output<typeof SmartAnswersQuestionSchema>;

/** `SmartAnswersConfigs/{uid}/sets/{setId}`, its own id put in by the reader. */
export const SmartAnswersSetSchema = lazyObject(() => ({
  id: z.string(),
  title: z.string(),
  questions: z.array(SmartAnswersQuestionSchema),
  createdAt: timestampField,
  autoCopyToNote: z.boolean().optional(),
}));
/**
 * The id is required by the schema, so the reader must put it in before parsing; added afterwards
 * it would come too late. A set may have an empty questions list, and code that asks whether
 * anything is configured has to look inside.
 */
export type SmartAnswersSet = z.output<typeof SmartAnswersSetSchema>;

/** `SmartAnswersConfigs/{uid}/channels/{channelId}`, its own id put in by the reader. */
export const SmartAnswersChannelConfigSchema = lazyObject(() => ({
  id: z.string(),
  inboundSetId: z.string().optional(),
  outboundSetId: z.string().optional(),
}));
/**
 * Each direction has its own set, and either can be undefined. The ids are plain strings, so
 * parsing does not prove that such a set exists.
 */
export type SmartAnswersChannelConfig = z.output<typeof SmartAnswersChannelConfigSchema>;

/** `Providers/{id}`: a preset for the SIP phones of the classic PBX. */
export const ProviderDocumentSchema = lazyObject(() => ({
  displayName: z.string(),
  registrars: z.object({ options: z.array(z.string()), prefilled: z.boolean() }),
  outboundProxy: z.string(),
  logoUrl: z.string(),
  logoBackgroundColor: z.string(),
  faqUrl: localizedTextField,
  labels: z.object({
    sipConfigurationName: localizedTextField,
    sipUserName: localizedTextField,
    sipUserNamePlaceholder: localizedTextField,
    sipPassword: localizedTextField,
    sipRegistrarPlaceholder: localizedTextField.optional(),
    sipOutboundProxyPlaceholder: localizedTextField.optional(),
  }),
}));
/**
 * The two placeholders for registrar and outbound proxy may be absent, while the other labels are
 * required. registrars.options may be empty even where prefilled is true, as the schema does not
 * tie the two together.
 */
export type ProviderDocument = z.output<typeof ProviderDocumentSchema>;

/** `InAppInfo/{id}`: a notice that the service shows in the status banner. */
export const InAppInfoDocumentSchema = lazyObject(() => ({
  type: z.enum(InAppInfoType),
  message: localizedTextField,
  enabled: z.boolean(),
  testAccountOnly: z.boolean(),
  expires: z.number(),
  link: localizedTextField.optional(),
  linkText: localizedTextField.optional(),
  os: z.array(z.string()).optional(),
  fromVersion: z.string().optional(),
  toVersion: z.string().optional(),
  product: z.array(z.string()).optional(),
  crm: z.array(z.string()).optional(),
  registrars: z.array(z.string()).optional(),
  priority: z.number().optional(),
}));
/**
 * expires is a plain number here but a timestampField in a survey, so the two cannot share one
 * expiry check without converting. Parsing does not filter: a disabled or expired notice is still
 * a valid document.
 */
export type InAppInfoDocument = z.output<typeof InAppInfoDocumentSchema>;

/** `Surveys/{id}` */
export const SurveyDocumentSchema = lazyObject(() => ({
  imagePath: localizedTextField.optional(),
  videoPath: localizedTextField.optional(),
  title: localizedTextField,
  description: localizedTextField,
  testAccountOnly: z.boolean(),
  enabled: z.boolean(),
  expires: timestampField,
  surveyUrl: localizedTextField,
  key: z.string(),
}));
/**
 * The picture and video paths are optional, the texts and the surveyUrl are not. As with notices,
 * enabled and expires are only carried along for the reader to check.
 */
export type SurveyDocument = z.output<typeof SurveyDocumentSchema>;

/** `ZelPbxAccountMigrationStatus/{accountId}` */
export const ZelPbxAccountMigrationStatusSchema = lazyObject(() => ({
  parlonaAccountMigrationStatus: z.string().nullish().default(null),
  inboxMigrationStatus: z.string().nullish().default(null),
}));
