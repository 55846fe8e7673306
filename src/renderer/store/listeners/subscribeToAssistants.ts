/*
 * Subscribes to assistant configurations and to the agents and results of a single assistant.
 * Nothing is dispatched here: records and failures go to the caller's callbacks, and the caller
 * ends the subscription with the returned function.
 */
import { collectionPaths } from '@/renderer/core/paths';
import {
  type AgentConfig,
  AgentConfigSchema,
  type AssistantConfig,
  AssistantConfigSchema,
  type AssistantResult,
  AssistantResultSchema,
  RootCollection,
} from '@/renderer/data';
import { DOCUMENT_ID } from '@/renderer/workers/firestoreWorkerMessages';
import { subscribeToCollection } from './subscribeToCollection';

/**
 * onError takes no argument, so a caller learns that something failed but not why.
 */
type Callbacks<T> = { onUpdate: (records: T[]) => void; onError: () => void };

/**
 * Firestore refuses an 'in' filter with an empty list and limits its length, so assistantIds needs
 * at least one id.
 */
export const subscribeAssistantConfigs = (assistantIds: string[], callbacks: Callbacks<AssistantConfig>) =>
  subscribeToCollection({
    path: RootCollection.ASSISTANT_CONFIGS,
    options: { where: [{ field: DOCUMENT_ID, operator: 'in', value: assistantIds }] },
    schema: AssistantConfigSchema,
    describeInvalid: (id) => `AssistantConfig ${id} has invalid format`,
    errorText: 'Could not subscribe to AssistantConfig in Firestore',
    ...callbacks,
  });

export const subscribeAssistantAgents = (assistantId: string, callbacks: Callbacks<AgentConfig>) =>
  subscribeToCollection({
    path: collectionPaths.agents(assistantId),
    schema: AgentConfigSchema,
    describeInvalid: (id) => `Agent ${id} has invalid format`,
    errorText: 'Could not subscribe to Agents in Firestore',
    ...callbacks,
  });

export const subscribeAssistantResults = (assistantId: string, callbacks: Callbacks<AssistantResult>) =>
  subscribeToCollection({
    path: collectionPaths.assistantResults(assistantId),
    schema: AssistantResultSchema,
    // Both ids come last and win over fields of the same name in the data.
    toRecord: (result, id) => ({ ...result, id, assistantId }),
    describeInvalid: (id) => `AssistantResults ${id} has invalid format`,
    errorText: 'Could not subscribe to AssistantResults in Firestore',
    ...callbacks,
  });
