/*
 * Derives the shapes in which the demo writes its documents from the app's own schemas, so that
 * seed data which no longer fits a schema shows up as a type error. Everything here is a type and
 * leaves no code at run time.
 */
import type { z } from 'zod';
import type {
  AccountDocumentSchema,
  AccountFeatureFlagsDocument,
  ChannelDocumentSchema,
  ConnectedIntegrationSchema,
  ExperimentalFlagsDocument,
  FavoriteDocument,
  FeatureFlagsDocument,
  InboxEventDocumentSchema,
  PhoneDocumentSchema,
  PlanDocument,
  ProviderDocument,
  SmartAnswersSetSchema,
  UserDocumentSchema,
  WebuserDocumentSchema,
} from '@/renderer/data';

/** What the documents hold before the app reads them: timestamps are plain, defaults may be missing. */
export type UserRecord = z.input<typeof UserDocumentSchema>;
export type WebuserRecord = z.input<typeof WebuserDocumentSchema>;
export type AccountRecord = z.input<typeof AccountDocumentSchema>;
export type ChannelRecord = z.input<typeof ChannelDocumentSchema>;
export type InboxEventRecord = z.input<typeof InboxEventDocumentSchema>;
export type PhoneRecord = z.input<typeof PhoneDocumentSchema>;
export type ConnectedIntegrationRecord = z.input<typeof ConnectedIntegrationSchema>;
export type SmartAnswersSetRecord = z.input<typeof SmartAnswersSetSchema>;
/**
 * Passed on unchanged, so the demo's files can get their document types from one place.
 */
export type {
  AccountFeatureFlagsDocument,
  ExperimentalFlagsDocument,
  FavoriteDocument,
  FeatureFlagsDocument,
  PlanDocument,
  ProviderDocument,
};
