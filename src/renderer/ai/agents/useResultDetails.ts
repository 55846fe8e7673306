import { useEffect, useEffectEvent } from 'react';
import type { AssistantResult } from '@/renderer/data';
import {
  hideSlideover,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
  useSlideoverState,
} from '@/renderer/store';
import { formatCallerNumber, getSourceNumber, isSameResult } from './assistantResults';
import type { useAssistantData } from './useAssistantData';

/** Opens a result in the slide-over and keeps that current. */
export function useResultDetails(
  { ids, assistants, agents, results }: ReturnType<typeof useAssistantData>,
  contactIds: Map<string, string | undefined>,
) {
  const dispatch = useAppDispatch();
  const region = useCurrentUser().getPhoneNumberRegion();
  const { currentSlideover } = useSlideoverState();
  const shown = currentSlideover?.type === 'assistantResultDetails' ? currentSlideover.params : undefined;

  function open(result: AssistantResult) {
    const assistant = assistants?.find(({ id }) => id === result.assistantId);
    if (!assistant) return;
    const sourcePhoneNumber = getSourceNumber(result);
    const params = {
      result,
      assistant,
      agents,
      sourcePhoneNumber,
      localisedSourcePhoneNumber: formatCallerNumber(sourcePhoneNumber, region),
      contactId: contactIds.get(sourcePhoneNumber),
    };
    dispatch(setCurrentSlideover({ type: 'assistantResultDetails', params }));
  }

  // Each new request draws the focus into the slide-over, so there is one only for a change of what it shows.
  const fresh = results.find((result) => isSameResult(result, shown?.result));
  const isStale =
    shown &&
    (fresh !== shown.result ||
      agents !== shown.agents ||
      contactIds.get(shown.sourcePhoneNumber) !== shown.contactId);
  const refresh = useEffectEvent((result: AssistantResult) =>
    dispatch((_, getState) => {
      // The user may have closed it since this was drawn.
      if (getState().slideover.currentSlideover === currentSlideover) open(result);
    }),
  );
  useEffect(() => {
    if (isStale && fresh) refresh(fresh);
  }, [isStale, fresh]);

  const close = useEffectEvent(() => void (shown && dispatch(hideSlideover())));
  const wasTakenAway = shown && !ids.includes(shown.result.assistantId);
  useEffect(() => {
    if (wasTakenAway) close();
  }, [wasTakenAway]);
  // Without the screen nothing would keep it current.
  useEffect(() => () => close(), []);

  return { open, shownResult: shown?.result, hasSlideOver: currentSlideover !== null };
}
