/**
 * Holds the demo's announcements and changelog entries as plain data, each text in American
 * English and German; leaving out one language is a type error. Ages are counted in days back, so
 * no entry carries a fixed date that would grow old.
 */
interface Texts {
  'en-US': string;
  'de-DE': string;
}

export interface Announcement {
  key: string;
  releasedDaysAgo: number;
  topic: Texts;
  text: Texts;
  /** An emoji that stands in the middle of its picture. */
  picture: string;
}

/**
 * Newest first, with ages that rise from 6 to 34 days; nothing here sorts them, so a new entry
 * goes where its age puts it.
 */
export const ANNOUNCEMENTS: readonly Announcement[] = [
  {
    key: 'showing-favorites',
    releasedDaysAgo: 6,
    topic: { 'en-US': 'Favorites', 'de-DE': 'Favoriten' },
    text: {
      'en-US': 'Keep the people you call most at the top of your contacts and of the search.',
      'de-DE': 'Die Menschen, die du am häufigsten anrufst, stehen jetzt oben in Kontakten und Suche.',
    },
    picture: '⭐',
  },
  {
    key: 'warm-transfer',
    releasedDaysAgo: 34,
    topic: { 'en-US': 'Talk before you transfer', 'de-DE': 'Erst sprechen, dann verbinden' },
    text: {
      'en-US': 'Tell your colleague who is on the line, switch between both, or talk all three together.',
      'de-DE': 'Sag kurz, wer in der Leitung ist, wechsle zwischen beiden oder sprecht zu dritt.',
    },
    picture: '🤝',
  },
];

/**
 * Also newest first, from 3 to 41 days. The number in an id rises with time, so the newest entry
 * has the highest.
 */
export const CHANGELOG: readonly { id: string; daysAgo: number; content: Texts }[] = [
  {
    id: 'changelog-3',
    daysAgo: 3,
    content: {
      'en-US': 'Summaries arrive faster, and the inbox keeps its place when new calls come in.',
      'de-DE': 'Zusammenfassungen kommen schneller, und die Inbox springt bei neuen Anrufen nicht mehr.',
    },
  },
  {
    id: 'changelog-2',
    daysAgo: 17,
    content: {
      'en-US': 'Headsets can accept and end calls right after they are plugged in.',
      'de-DE': 'Headsets nehmen Anrufe an und beenden sie, sobald sie angesteckt sind.',
    },
  },
  {
    id: 'changelog-1',
    daysAgo: 41,
    content: {
      'en-US': 'Numbers can be blocked from every list that shows them.',
      'de-DE': 'Nummern lassen sich aus jeder Liste heraus sperren.',
    },
  },
];
