/*
 * Describes the documents of AI phone agents: their configuration, their skills, and what they
 * took down in conversations. The schemas check what is read and turn its times into milliseconds;
 * the types derived from them add the ids, which are not among the schemas' fields. Agents are
 * told apart by `type`, which decides what further fields must be present.
 */
import { z } from 'zod';
import { AgentType, AssistantResultChannelType, AssistantResultState, AssistantTopicColor } from './enums';
import { lazyObject, timestampField } from './fields';

/** Where the agents' transcripts lie: `transcripts/{assistantId}/{transcriptDocId}.txt`. */
export const TRANSCRIPTS_BUCKET = 'ride-rivaravur-ududozoruze';

/**
 * Accepts plain milliseconds or a timestamp and gives a number either way. A timestamp loses its
 * fraction of a second: 12 seconds and 500,000,000 nanoseconds become 12000, not 12500.
 */
const millisField = z.union([z.number(), timestampField.transform(({ seconds }) => seconds * 1000)]);

/** `AssistantConfigs/{assistantId}`: an AI phone agent. The app needs no more of it than that it exists. */
export const AssistantConfigSchema = z.object({ name: z.string().optional() });
export type AssistantConfig = z.output<typeof AssistantConfigSchema> & { id: string };

/**
 * What the agent types below share. A version may be a number or a text and stays what it was, so
 * 2 and '2' are not equal to a strict comparison.
 */
const AgentBaseSchema = z.object({
  version: z.union([z.number(), z.string()]),
  createdAt: millisField,
  updatedAt: millisField,
});

const TopicSchema = z.object({
  id: z.string().optional(),
  label: z.string(),
  description: z.string(),
  color: z.enum(AssistantTopicColor),
  taskIds: z.array(z.string()),
});

const CallbackAgentConfigSchema = AgentBaseSchema.extend({
  type: z.literal(AgentType.CALLBACK),
  topics: z.array(TopicSchema),
});
/**
 * Differs from a callback topic in that each topic must have a phone number; a single topic
 * without one makes the whole agent invalid.
 */
const ForwardingAgentConfigSchema = AgentBaseSchema.extend({
  type: z.literal(AgentType.FORWARDING),
  topics: z.array(TopicSchema.extend({ phoneNumber: z.string() })),
});
const FAQAgentConfigSchema = AgentBaseSchema.extend({
  type: z.literal(AgentType.FAQ),
  items: z.array(z.object({ topic: z.string(), exampleQuestion: z.string(), answer: z.string() })),
});
const IntentDiscoveryAgentConfigSchema = AgentBaseSchema.extend({
  type: z.literal(AgentType.INTENT_DISCOVERY),
});

/** `AssistantConfigs/{assistantId}/Agents/{agentId}`: one skill of an assistant. Other types are not read. */
export const AgentConfigSchema = z.discriminatedUnion('type', [
  CallbackAgentConfigSchema,
  ForwardingAgentConfigSchema,
  FAQAgentConfigSchema,
  IntentDiscoveryAgentConfigSchema,
]);
/**
 * A union over `type`: checking that field narrows an agent to its own fields, such as `items` or
 * `topics`. A new type needs a schema in the union above, or its documents fail to parse.
 */
export type AgentConfig = z.output<typeof AgentConfigSchema> & { id: string };

/** The rating is 1 for good and 0 for bad. */
export const AssistantFeedbackSchema = z.object({ rating: z.number(), comment: z.string().nullable() });
export type AssistantFeedback = z.output<typeof AssistantFeedbackSchema>;

/** `AssistantConfigs/{assistantId}/Results/{resultId}`: what the assistant took down in one conversation. */
export const AssistantResultSchema = lazyObject(() => ({
  sessionId: z.string(),
  createdAt: millisField,
  state: z.enum(AssistantResultState),
  primaryTopic: z.string(),
  results: z.array(z.object({ label: z.string(), value: z.string() })).default([]),
  keyPoints: z.array(z.string()).default([]),
  topics: z.array(z.string()).default([]),
  participantInfo: z.object({ name: z.string().optional() }).default({}),
  channelInfo: z.discriminatedUnion('type', [
    z.object({
      type: z.literal(AssistantResultChannelType.PHONE),
      destinationPhoneNumber: z.string(),
      sourcePhoneNumber: z.string(),
    }),
    z.object({ type: z.literal(AssistantResultChannelType.CHAT) }),
  ]),
  feedback: AssistantFeedbackSchema.optional(),
  note: z.object({ content: z.string(), createdAt: millisField, updatedAt: millisField }).optional(),
  files: z.object({ transcriptDocId: z.string().optional(), historyDocId: z.string().optional() }).optional(),
  status: z.string().optional(),
}));
/**
 * Lists missing from the document are empty arrays here, while `feedback`, `note` and `files` can
 * be undefined.
 */
export type AssistantResult = z.output<typeof AssistantResultSchema> & { id: string; assistantId: string };
