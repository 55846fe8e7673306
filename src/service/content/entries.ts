/*
 * Turns the demo news into the answers of a content API and draws the pictures they point to.
 * listEntries picks the form by content type; an announcement links to two assets by id, the
 * assets come along under includes, and their addresses lead back to drawPicture with the same key
 * and theme. Ages are counted in days from the moment of the request, so the news never grows
 * older.
 */
import { ANNOUNCEMENTS, type Announcement, CHANGELOG } from '../demo/news';

type Locale = 'en-US' | 'de-DE';
const DAY_MS = 24 * 3600 * 1000;
const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();

/**
 * A rich text block with a single run of text, without marks.
 */
const write = (nodeType: string, value: string) => ({
  nodeType,
  data: {},
  content: [{ nodeType: 'text', value, marks: [], data: {} }],
});
/**
 * Carries an id only; it has to equal the sys.id of an asset in listEntries, such as
 * `${key}-light`, or the picture can't be found.
 */
const link = (id: string) => ({ sys: { type: 'Link', linkType: 'Asset', id } });

const toEntry = ({ key, releasedDaysAgo, topic, text }: Announcement, locale: Locale) => ({
  sys: { id: key, createdAt: daysAgo(releasedDaysAgo) },
  fields: {
    key,
    topic: topic[locale],
    introReleaseDate: daysAgo(releasedDaysAgo),
    mainContent: {
      nodeType: 'document',
      data: {},
      content: [write('heading-1', topic[locale]), write('paragraph', text[locale])],
    },
    imageLightMode: link(`${key}-light`),
    imageDarkMode: link(`${key}-dark`),
  },
});

/** The editors' entries, in the form of a content delivery API. Its files have addresses without a scheme. */
export function listEntries(query: { content_type: string; locale?: string }, host: string) {
  // A missing or unknown locale falls back to English.
  const locale: Locale = query.locale === 'de-DE' ? 'de-DE' : 'en-US';
  if (query.content_type === 'changelog-2_0') {
    const items = CHANGELOG.map(({ id, daysAgo: days, content }) => ({
      sys: { id, createdAt: daysAgo(days) },
      fields: { content: content[locale] },
    }));
    return { total: items.length, items };
  }
  // An unknown content type gets an empty list, not an error.
  if (query.content_type !== 'featureAnnouncements') return { total: 0, items: [] };
  // Two assets for each announcement, one for each theme, in one flat list.
  const Asset = ANNOUNCEMENTS.flatMap(({ key }) =>
    ['light', 'dark'].map((theme) => ({
      sys: { id: `${key}-${theme}`, type: 'Asset' },
      fields: {
        file: { url: `//${host}/content/pictures/${key}-${theme}.svg`, contentType: 'image/svg+xml' },
      },
    })),
  );
  const items = ANNOUNCEMENTS.map((announcement) => toEntry(announcement, locale));
  return { total: items.length, items, includes: { Asset } };
}

export function drawPicture(key: string, theme: string): string | undefined {
  const announcement = ANNOUNCEMENTS.find((each) => each.key === key);
  if (!announcement) return undefined;
  // Any theme but "dark" gets the white disc.
  const disc = theme === 'dark' ? '#1f2033' : '#ffffff';
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 240">
<circle cx="200" cy="124" r="80" fill="#23235a" fill-opacity=".1"/><circle cx="200" cy="120" r="80" fill="${disc}"/>
<text x="200" y="147" font-size="76" text-anchor="middle">${announcement.picture}</text></svg>`;
}
