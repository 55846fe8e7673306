/*
 * Lays out the channels of both demo accounts as one list. Shared lines are written in a short
 * form, and createLine fills in the defaults; each colleague also gets a channel of their own,
 * derived from the account and the webUserId. What goes into record is the channel itself, while
 * dialedIn, calls and openCalls stand beside it and describe how it starts out.
 */
import { COLLEAGUES, HARPER, NORDHAUS } from './people';
import type { ChannelRecord } from './records';

export interface DemoChannel {
  id: string;
  accountId: string;
  record: ChannelRecord;
  /** Who is logged in at the start; the others are members only. */
  dialedIn: string[];
  /** How busy its inbox is, and how many callers still wait for an answer. */
  calls: number;
  openCalls: number;
}

/**
 * The short form of a shared line. Fields left out get their value in createLine, where a missing
 * one and an empty one can mean different things.
 */
interface Line {
  id: string;
  name: string;
  icon?: string;
  numbers: string[];
  members: string[];
  /**
   * Left out, all members are logged in; an empty list means nobody is.
   */
  dialedIn?: string[];
  calls: number;
  openCalls?: number;
  /** Makes it a contact centre. */
  followUpSeconds?: number;
}

/**
 * Members are webUserIds of this account, which begin with w1. w101 belongs to every line, and
 * whoever is in dialedIn is among the members as well.
 */
const NORDHAUS_LINES: Line[] = [
  {
    id: 'beratung',
    name: 'Beratung',
    icon: '💡',
    numbers: ['494066969100', '494066969101'],
    members: ['w101', 'w102', 'w103', 'w104', 'w105'],
    calls: 130,
    openCalls: 4,
  },
  {
    id: 'auftraege',
    name: 'Aufträge',
    icon: '📦',
    numbers: ['494066969110'],
    members: ['w101', 'w103', 'w104'],
    calls: 1050,
  },
  {
    id: 'service-hotline',
    name: 'Service-Hotline',
    icon: '🎧',
    numbers: ['494066969120'],
    members: ['w101', 'w102', 'w105', 'w106', 'w107'],
    dialedIn: ['w101', 'w102', 'w106'],
    calls: 90,
    openCalls: 2,
    followUpSeconds: 60,
  },
  {
    id: 'grossprojekte',
    name: 'Großprojekte',
    icon: '🏛️',
    numbers: ['494066969130'],
    members: ['w101', 'w103', 'w105'],
    dialedIn: ['w103'],
    calls: 25,
    followUpSeconds: 120,
  },
  {
    id: 'showroom',
    name: 'Showroom Altona',
    icon: '🛋️',
    numbers: ['494066969140'],
    members: ['w101', 'w107'],
    calls: 30,
    openCalls: 1,
  },
  {
    id: 'werkstatt',
    name: 'Werkstatt',
    icon: '🔧',
    numbers: ['494066969150'],
    members: ['w101', 'w102', 'w106'],
    calls: 20,
  },
  {
    id: 'einkauf',
    name: 'Einkauf',
    numbers: ['494066969160'],
    members: ['w101', 'w108'],
    dialedIn: ['w108'],
    calls: 12,
  },
  {
    id: 'messe',
    name: 'Messe und Presse',
    icon: '🎪',
    numbers: [],
    members: ['w101', 'w103', 'w105'],
    dialedIn: [],
    calls: 4,
  },
];

/**
 * The same for the second account, with w2 ids and w201 in every line.
 */
const HARPER_LINES: Line[] = [
  {
    id: 'office',
    name: 'Office',
    icon: '☎️',
    numbers: ['441174960100'],
    members: ['w201', 'w202', 'w203', 'w204'],
    calls: 90,
    openCalls: 3,
  },
  {
    id: 'estimates',
    name: 'Estimates',
    icon: '📐',
    numbers: ['441174960110'],
    members: ['w201', 'w203'],
    calls: 40,
  },
  {
    id: 'deliveries',
    name: 'Deliveries',
    icon: '🚚',
    numbers: ['441174960120'],
    members: ['w201', 'w202', 'w204'],
    dialedIn: ['w204'],
    calls: 25,
  },
];

/** The names that the accounts have given to some of their numbers. */
export const NUMBER_ALIASES: ReadonlyMap<string, string> = new Map([
  ['494066969101', 'Messestand'],
  ['441174960100', 'Front desk'],
]);

/**
 * Expands a line into a channel. "messe" shows the edge cases: its empty dialedIn is kept, because
 * ?? replaces only a missing value, and as it has no numbers, each member's sender number becomes
 * "suppressed". Elsewhere the first number is used, so "beratung" sends 494066969100 for all five
 * members.
 */
const createLine = (accountId: string, line: Line): DemoChannel => ({
  id: line.id,
  accountId,
  dialedIn: line.dialedIn ?? line.members,
  calls: line.calls,
  openCalls: line.openCalls ?? 0,
  record: {
    name: line.name,
    icon: line.icon,
    type: 'acd',
    channelType: line.followUpSeconds === undefined ? 'shared' : 'contact_center',
    followUpTime: line.followUpSeconds ?? 0,
    phoneNumbers: line.numbers,
    members: line.members,
    senderNumbers: Object.fromEntries(
      line.members.map((member) => [member, line.numbers[0] ?? 'suppressed']),
    ),
  },
});

/** On the zel PBX everybody has a channel of their own, on the classic one a call list. */
const OWN_CHANNELS = COLLEAGUES.map(({ accountId, webUserId, isNew }): DemoChannel => {
  const isZel = accountId === NORDHAUS.accountId;
  // Account prefix and the last two digits of the id: w101 gets 494066969201 and w201 gets
  // 441174960201. Both ids end in 01, so only the prefix keeps them apart. createTeam in the
  // contacts builds the same numbers with a plus, and the two have to agree.
  const directDial = `${isZel ? '4940669692' : '4411749602'}${webUserId.slice(-2)}`;
  const common = { phoneNumbers: [directDial], members: [webUserId], directDial };
  return {
    id: `own-${webUserId}`,
    accountId,
    dialedIn: [webUserId],
    calls: isNew ? 0 : ['w101', 'w201'].includes(webUserId) ? 70 : 15,
    openCalls: 1,
    record: isZel
      ? {
          ...common,
          name: null,
          type: 'acd',
          channelType: 'personal',
          followUpTime: 0,
          senderNumbers: { [webUserId]: directDial },
        }
      : { ...common, name: null, type: 'private' },
  };
});

/**
 * Own channels come first. Their "own-" prefix keeps their ids apart from those of the lines.
 */
export const CHANNELS: readonly DemoChannel[] = [
  ...OWN_CHANNELS,
  ...NORDHAUS_LINES.map((line) => createLine(NORDHAUS.accountId, line)),
  ...HARPER_LINES.map((line) => createLine(HARPER.accountId, line)),
];
