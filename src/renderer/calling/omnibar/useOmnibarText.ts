/*
 * Holds the typed text and the search scope, both seeded from the parameters on the first render
 * only. Typing goes through changeText, which also withdraws an earlier wish for similar results.
 */
import { useState } from 'react';
import { localizePhoneNumber, stripInvisibleMarks } from '@/renderer/core/numbers/phoneNumbers';
import type { ContactScope } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import type { OmnibarParams } from './resolveOmnibarParams';

/** What is typed, and among whom it is searched. */
export function useOmnibarText({ searchType, targetPhoneNumber }: OmnibarParams) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const isTransfer = searchType === 'addParticipant';
  const [text, setText] = useState(() =>
    targetPhoneNumber ? localizePhoneNumber(targetPhoneNumber, region) : '',
  );
  const [scope, setScope] = useState<ContactScope>(isTransfer ? 'team' : 'all');
  const [isUntouched, setIsUntouched] = useState(true);
  const [isSimilarSearchWanted, setIsSimilarSearchWanted] = useState(false);

  return {
    text,
    scope,
    setScope,
    isSimilarSearchWanted,
    searchSimilar: () => setIsSimilarSearchWanted(true),
    changeText(next: string) {
      setText(stripInvisibleMarks(next));
      setIsSimilarSearchWanted(false);
      // Calls mostly go on to a colleague; whoever types may be looking for anybody.
      if (isTransfer && isUntouched) setScope('all');
      // From the second change on, typing leaves the scope alone, so whoever goes back to 'team'
      // during a transfer keeps it.
      setIsUntouched(false);
    },
  };
}
