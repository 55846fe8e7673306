/*
 * Turns a contact and the highlights of its search hit into a result group with a single field.
 * Highlights of phone numbers are first matched to the contact's numbers and given back their
 * blank; then one number is chosen for display and the rest are listed beside it. Highlights of
 * the name go into the field's own `matches`.
 */
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { SearchHighlight } from '@/renderer/core/crm/integrationPlatformService';
import { removePlusPrefix } from '@/renderer/core/numbers/phoneNumbers';
import type { ResultGroup, SearchMeta } from './searchResults';

/** Marked or not, numbers shall read alike. */
function restoreFirstBlank(highlight: SearchHighlight, localized: string): SearchHighlight {
  // Counts from the start of the current piece. With "030 1234" and the pieces "03" and "01234", 3
  // lies beyond the first piece, becomes 1, and the second piece turns into "0 1234".
  let place = localized.indexOf(' ');
  const texts = highlight.texts.map(({ value, type }) => {
    const isHere = place >= 0 && place <= value.length;
    const text = isHere ? `${value.slice(0, place)} ${value.slice(place)}` : value;
    // A negative place stays negative, so the blank goes in once at most, and a number without one
    // is left unchanged.
    place = isHere ? -1 : place - value.length;
    return { value: text, type };
  });
  return { ...highlight, texts };
}

/** The CRMs mark a number in its localised form, without its first blank. */
const phoneNumberMatches = (
  highlights: readonly SearchHighlight[],
  { localized }: { localized: string },
): SearchHighlight[] =>
  highlights
    .filter(
      ({ path, texts }) =>
        path.includes('phoneNumber') &&
        texts.map(({ value }) => value).join('') === localized.replace(' ', ''),
    )
    .map((highlight) => restoreFirstBlank(highlight, localized));

/** A contact with the number that the user most likely means: the one searched for, else the one used last. */
export function buildContactSearchResult(
  contact: ContactRecord,
  highlights: readonly SearchHighlight[],
  lastUsedNumber?: string,
  searchMeta?: SearchMeta,
  typedNumber?: string,
): ResultGroup {
  const numbers = contact.phoneNumbers.map((number) => ({
    ...number,
    matches: phoneNumberMatches(highlights, number),
  }));
  const findNumber = (wanted?: string) =>
    wanted ? numbers.find(({ e164 }) => removePlusPrefix(e164) === removePlusPrefix(wanted)) : undefined;
  const found = numbers.find(({ matches }) => matches.length > 0);
  // A typed or last used number can win without any marks, which leaves `numberMatch` undefined.
  // The filter below compares objects, so this must be an element of `numbers` and not a copy.
  const displayNumber = found ?? findNumber(typedNumber) ?? findNumber(lastUsedNumber) ?? numbers[0] ?? null;
  return {
    type: 'contact-unified',
    fields: [
      {
        type: 'contact-unified',
        data: {
          contact,
          displayNumber,
          otherNumbers: numbers.filter((number) => number !== displayNumber),
          numberMatch: found?.matches[0],
        },
        matches: highlights.filter(({ path }) => path === 'name'),
        searchMeta,
      },
    ],
  };
}
