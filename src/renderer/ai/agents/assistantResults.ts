import { type AgentConfig, type AssistantResult, AssistantTopicColor } from '@/renderer/data';

export type SortKey = 'name' | 'concern' | 'createdAt' | 'phoneNumber' | 'contact';
export type Sorting = { key: SortKey; isAscending: boolean };

/** Empty for a chat. */
export const getSourceNumber = ({ channelInfo }: AssistantResult) =>
  channelInfo.type === 'PHONE' ? channelInfo.sourcePhoneNumber : '';

const byText = (read: (result: AssistantResult) => string) => (a: AssistantResult, b: AssistantResult) =>
  read(a).localeCompare(read(b));

const COMPARISONS: Record<SortKey, (a: AssistantResult, b: AssistantResult) => number> = {
  name: byText(({ results }) => results.find(({ label }) => label === 'Name')?.value ?? ''),
  concern: byText(({ primaryTopic }) => primaryTopic),
  createdAt: (a, b) => a.createdAt - b.createdAt,
  phoneNumber: byText(getSourceNumber),
  // Each row loads its own contact, so their names aren't known here.
  contact: () => 0,
};

export const sortResults = (results: AssistantResult[], { key, isAscending }: Sorting) =>
  results.toSorted((a, b) => COMPARISONS[key](a, b) * (isAscending ? 1 : -1));

export const listTopics = (agents: AgentConfig[]) =>
  agents.flatMap((agent): { label: string; color: AssistantTopicColor }[] =>
    'topics' in agent ? agent.topics : [],
  );

/** Of two agents with the same topic the later one decides. */
export const getAssistantTopicColor = (agents: AgentConfig[], label: string) =>
  listTopics(agents).findLast((topic) => topic.label === label)?.color ?? AssistantTopicColor.BLUE;
