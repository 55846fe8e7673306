/*
 * Describes two kinds of stored document as zod schemas: a CRM on offer and a CRM that a user has
 * connected. Raw data goes in through a schema, and the output types give callers the shape after
 * fallbacks and transforms. The document id is in neither schema, so the exported types add it and
 * the reader has to supply it next to the parsed fields. Faulty call logging rules or an unknown
 * sync state are replaced on the spot, while a wrong required field such as name fails the whole
 * document.
 */
import { z } from 'zod';
import {
  IntegrationConfigValue,
  IntegrationContactAttribute,
  IntegrationEntityType,
  IntegrationFeature,
  IntegrationSyncInfoState,
  PhoneNumberLabel,
} from './enums';
import { lazyObject, lenientList, timestampField } from './fields';

/**
 * Strict inside: one unknown entity type or restriction type fails the whole rule set, which the
 * supported integration then replaces with undefined instead of failing itself. The type field
 * picks the branch, so { type: 'GENERAL', maximumQuantity: 1 } passes without integrationEntities,
 * but the other type needs that list.
 */
const CallLoggingRulesSchema = lazyObject(() => ({
  version: z.string(),
  effects: z.array(
    z.object({
      type: z.enum(IntegrationEntityType),
      restrictions: z.array(
        z.discriminatedUnion('type', [
          z.object({
            type: z.literal('INTEGRATION_ENTITIES_RESTRICTIONS'),
            integrationEntities: z.array(z.enum(IntegrationEntityType)),
            maximumQuantity: z.number(),
          }),
          z.object({ type: z.literal('GENERAL'), maximumQuantity: z.number() }),
        ]),
      ),
    }),
  ),
}));

/** `Integrations/{id}`: a CRM that the service supports. */
export const SupportedIntegrationSchema = lazyObject(() => ({
  name: z.string(),
  displayName: z.string(),
  configurationValues: lenientList(z.enum(IntegrationConfigValue)),
  bridgeUrl: z.string().optional(),
  features: lenientList(z.enum(IntegrationFeature)),
  contactAttributes: lenientList(z.enum(IntegrationContactAttribute)),
  requiredContactAttributes: lenientList(z.enum(IntegrationContactAttribute)),
  phoneNumberLabels: lenientList(z.enum(PhoneNumberLabel)),
  hasUniquePhoneNumberLabels: z.boolean(),
  isOAuth: z.boolean(),
  logo: z.object({ light: z.string(), dark: z.string() }),
  isTestAccountOnly: z.boolean().optional(),
  isEnabled: z.boolean().optional(),
  isPremium: z.boolean().optional(),
  showConfigurations: z.boolean().optional(),
  allowlist: z.array(z.string()).optional(),
  callLoggingEntityTypes: lenientList(z.enum(IntegrationEntityType)).optional(),
  limitations: z
    .object({
      maxNumbersPerContact: z.number().optional(),
      minutesToGetSupportedContacts: z.number().optional(),
      supportedContacts: z.number().optional(),
    })
    .optional(),
  bridgeUrls: z.object({ parlona: z.string().optional(), tavix: z.string() }).optional(),
  callLoggingRules: CallLoggingRulesSchema.optional().catch(undefined),
  faqUrl: z.string().nullish(),
}));
export type SupportedIntegrationDocument = z.output<typeof SupportedIntegrationSchema>;
/**
 * A parse result alone does not satisfy this type; the id must be joined to it.
 */
export type SupportedIntegration = SupportedIntegrationDocument & { id: string };

/** `users/{uid}/integrations/{id}`: a CRM that this user has connected. */
export const ConnectedIntegrationSchema = lazyObject(() => ({
  name: z.string(),
  url: z.string(),
  /** Nothing here needs the CRM's secret, so it stays out of the store. */
  key: z.string().transform(() => ''),
  authenticationRequired: z.boolean().optional(),
  syncInfo: z
    .object({
      timestamp: z.number(),
      state: z.enum(IntegrationSyncInfoState).catch(IntegrationSyncInfoState.IN_PROGRESS),
    })
    .optional(),
  createdAt: timestampField,
  lastContactChangeAt: timestampField.optional(),
  contactCount: z.number().optional(),
}));
/**
 * As an output type it has syncInfo.state as a known enum value, since an unrecognised state
 * becomes IN_PROGRESS. A syncInfo whose timestamp is not a number has no such fallback and fails
 * the document.
 */
type ConnectedIntegrationDocument = z.output<typeof ConnectedIntegrationSchema>;
export type ConnectedIntegration = ConnectedIntegrationDocument & { id: string };
