/*
 * Reads, compares, sorts and colours results for the list and the details, keeping no state of its
 * own. Sorting picks a comparison by key and turns its sign for descending order; colours are
 * looked up in the topics of the agents.
 */
import { k, t } from '@/i18n';
import { isValidPhoneNumber, localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { type AgentConfig, type AssistantResult, AssistantTopicColor } from '@/renderer/data';

export type SortKey = 'name' | 'concern' | 'createdAt' | 'phoneNumber' | 'contact';
export type Sorting = { key: SortKey; isAscending: boolean };

/** Empty for a chat. */
export const getSourceNumber = ({ channelInfo }: AssistantResult) =>
  channelInfo.type === 'PHONE' ? channelInfo.sourcePhoneNumber : '';

export const formatCallerNumber = (number: string, region: string) =>
  isValidPhoneNumber(number, region) ? localizePhoneNumber(number, region) : t(k.global_unknown);

/**
 * The id counts only together with the assistant. With b undefined the first comparison already
 * fails, so b.assistantId is not read.
 */
export const isSameResult = (a: AssistantResult, b: AssistantResult | undefined) =>
  a.id === b?.id && a.assistantId === b.assistantId;

const byText = (read: (result: AssistantResult) => string) => (a: AssistantResult, b: AssistantResult) =>
  read(a).localeCompare(read(b));

const COMPARISONS = {
  name: byText(({ results }) => results.find(({ label }) => label === 'Name')?.value ?? ''),
  concern: byText(({ primaryTopic }) => primaryTopic),
  // Negative when a is the older one, which puts the oldest first in ascending order.
  createdAt: (a: AssistantResult, b: AssistantResult) => a.createdAt - b.createdAt,
  phoneNumber: byText(getSourceNumber),
};

/** `contactNames` are by caller number. */
export function sortResults(
  results: AssistantResult[],
  { key, isAscending }: Sorting,
  contactNames: Map<string, string>,
) {
  const compare =
    key === 'contact'
      ? byText((result) => contactNames.get(getSourceNumber(result)) ?? '')
      : COMPARISONS[key];
  // Equal results keep their incoming order in both directions, as the sort is stable. toSorted
  // copies, so the caller's list is left as it was.
  return results.toSorted((a, b) => compare(a, b) * (isAscending ? 1 : -1));
}

/**
 * An agent of a kind without topics adds nothing.
 */
export const listTopics = (agents: AgentConfig[]) =>
  agents.flatMap((agent): { label: string; color: AssistantTopicColor }[] =>
    'topics' in agent ? agent.topics : [],
  );

/** Of two agents with the same topic the later one decides. */
export const getAssistantTopicColor = (agents: AgentConfig[], label: string) =>
  listTopics(agents).findLast((topic) => topic.label === label)?.color ?? AssistantTopicColor.BLUE;
