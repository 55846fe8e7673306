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
  /** The listeners that wait for their next attempt. */
  failed: Record<string, boolean>;
};

const NOTHING: Heard = { agents: {}, results: {}, failed: {} };

/** The user's assistants with their agents and results, live for as long as the caller is shown. */
export function useAssistantData() {
  // Every change of the user brings a new list, mostly of the same ids.
  const idsText = JSON.stringify(useCurrentUser().assistantIds ?? []);
  const ids = useMemo((): string[] => JSON.parse(idsText), [idsText]);
  const [{ assistants, agents, results, failed }, setHeard] = useState(NOTHING);
  const [retries, setRetries] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a retry starts the listeners anew
  useEffect(() => {
    if (ids.length === 0) return;
    const follow = <T>(name: string, take: (list: T[], heard: Heard) => Partial<Heard>) => {
      const settle = (heard: Heard, hasFailed: boolean) => ({ ...heard.failed, [name]: hasFailed });
      return {
        onError: () => setHeard((heard) => ({ ...heard, failed: settle(heard, true) })),
        onUpdate: (list: T[]) =>
          setHeard((heard) => ({ ...heard, ...take(list, heard), failed: settle(heard, false) })),
      };
    };
    const stops = [
      subscribeAssistantConfigs(
        ids,
        follow('assistants', (assistants) => ({ assistants })),
      ),
      ...ids.flatMap((id) => [
        subscribeAssistantAgents(
          id,
          follow(`agents/${id}`, (list, { agents }) => ({ agents: { ...agents, [id]: list } })),
        ),
        subscribeAssistantResults(
          id,
          follow(`results/${id}`, (list, { results }) => ({ results: { ...results, [id]: list } })),
        ),
      ]),
    ];
    return () => {
      for (const stop of stops) stop();
      setHeard(NOTHING);
    };
  }, [ids, retries]);

  const hasFailed = Object.values(failed).includes(true);
  return {
    ids,
    assistants,
    agents: useMemo(() => ids.flatMap((id) => agents[id] ?? []), [ids, agents]),
    results: useMemo(() => ids.flatMap((id) => results[id] ?? []), [ids, results]),
    isLoading: !hasFailed && ids.some((id) => !assistants || !results[id]),
    hasFailed,
    retry: () => setRetries(retries + 1),
  };
}
