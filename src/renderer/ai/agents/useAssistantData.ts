import { useEffect, useMemo, useState } from 'react';
import type { AgentConfig, AssistantConfig, AssistantResult } from '@/renderer/data';
import {
  subscribeAssistantAgents,
  subscribeAssistantConfigs,
  subscribeAssistantResults,
  useCurrentUser,
} from '@/renderer/store';

type Heard = {
  assistants?: AssistantConfig[];
  /** Both by assistant. */
  agents: Record<string, AgentConfig[]>;
  results: Record<string, AssistantResult[]>;
  hasFailed?: boolean;
};

const NOTHING: Heard = { agents: {}, results: {} };

/** The user's assistants with their agents and results, live for as long as the caller is shown. */
export function useAssistantData() {
  // Every change of the user brings a new list, mostly of the same ids.
  const idsText = JSON.stringify(useCurrentUser().assistantIds ?? []);
  const ids = useMemo((): string[] => JSON.parse(idsText), [idsText]);
  const [{ assistants, agents, results, hasFailed }, setHeard] = useState(NOTHING);
  const [retries, setRetries] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a retry starts the listeners anew
  useEffect(() => {
    if (ids.length === 0) return;
    const onError = () => setHeard((heard) => ({ ...heard, hasFailed: true }));
    const stops = [
      subscribeAssistantConfigs(ids, {
        onError,
        onUpdate: (list) => setHeard((heard) => ({ ...heard, assistants: list })),
      }),
      ...ids.flatMap((id) => [
        subscribeAssistantAgents(id, {
          onError,
          onUpdate: (list) => setHeard((heard) => ({ ...heard, agents: { ...heard.agents, [id]: list } })),
        }),
        subscribeAssistantResults(id, {
          onError,
          onUpdate: (list) => setHeard((heard) => ({ ...heard, results: { ...heard.results, [id]: list } })),
        }),
      ]),
    ];
    return () => {
      for (const stop of stops) stop();
      setHeard(NOTHING);
    };
  }, [ids, retries]);

  return {
    ids,
    assistants,
    agents: useMemo(() => ids.flatMap((id) => agents[id] ?? []), [ids, agents]),
    results: useMemo(() => ids.flatMap((id) => results[id] ?? []), [ids, results]),
    isLoading: !hasFailed && ids.some((id) => !assistants || !results[id]),
    hasFailed: !!hasFailed,
    retry: () => setRetries(retries + 1),
  };
}
