import pLimit from 'p-limit';
import { useLayoutEffect, useRef, useState } from 'react';
import {
  disableSummaryAutoPushForAll,
  setCallWindowBehaviorIncoming,
  setCallWindowBehaviorOutgoing,
  showDialog,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { useAttempt, useIsMounted } from '@/renderer/ui';
import { useAiPrivacyConsent, useWithdrawAiConsent } from '../consent/useAiPrivacyConsent';
import { type AiFlag, aiBetaFeatures, trackAiFeatureState } from './aiFeatures';
import { type AiFlags, getFlagChanges, writeAiFlags } from './aiFlags';

/**
 * Switches the features of the AI features page. One switch waits for the one before it and counts on its result:
 * else the last two features, switched off quickly, would each leave the transcripts on for the other.
 */
export function useAiFeatureSwitch(flags: AiFlags) {
  const knownFlags = useKnownFlags(flags);
  const dispatch = useAppDispatch();
  const user = useCurrentUser();
  const attempt = useAttempt();
  const askForConsent = useAiPrivacyConsent();
  const askToWithdraw = useWithdrawAiConsent();
  const [inTurn] = useState(() => pLimit(1));
  const [busyFlags, setBusyFlags] = useState<AiFlag[]>([]);
  const isMounted = useIsMounted();

  const openSettings = (flag: AiFlag) =>
    dispatch(showDialog({ type: 'settings', subPath: `ai-features/${flag}` }));

  /** Conversation starters are shown in the call log, so that has to open with every call. */
  const openCallLogWithCalls = () =>
    dispatch((_, getState) => {
      const { callWindowBehaviorIncoming, callWindowBehaviorOutgoing } = getState().settings;
      dispatch(setCallWindowBehaviorIncoming({ ...callWindowBehaviorIncoming, openCallLogging: true }));
      dispatch(setCallWindowBehaviorOutgoing({ ...callWindowBehaviorOutgoing, openCallLogging: true }));
    });

  async function apply(flag: AiFlag, isOn: boolean) {
    const changes = getFlagChanges(knownFlags.get(), flag, isOn);
    if ('hasCallTranscription' in changes && !(await (isOn ? askForConsent() : askToWithdraw()))) return;
    if (!(await attempt('Could not update the AI features', () => writeAiFlags(user.id, changes)))) return;
    for (const changed of Object.keys(changes)) trackAiFeatureState(changed, isOn);
    knownFlags.add(changes);

    if (flag === 'hasCallSummary' && !isOn) {
      await attempt('Error disabling integration summary auto-push', () =>
        disableSummaryAutoPushForAll(user.id, user.integrationConfiguration),
      );
    }
    if (!isOn) return;
    if (flag === 'hasCallSmallTalk') openCallLogWithCalls();
    const feature = aiBetaFeatures.find((each) => each.flag === flag);
    if (feature?.openSettingsAfterActivation && isMounted()) openSettings(flag);
  }

  async function switchFeature(flag: AiFlag, isOn: boolean) {
    if (busyFlags.includes(flag)) return;
    setBusyFlags((busy) => [...busy, flag]);
    await inTurn(() => apply(flag, isOn));
    setBusyFlags((busy) => busy.filter((other) => other !== flag));
  }

  return { busyFlags, switchFeature, openSettings };
}

/** The flags with the page's own writes, which the listeners bring only a little after they are confirmed. */
function useKnownFlags(stored: AiFlags) {
  const latest = useRef({ stored, written: {} as AiFlags });
  function update(stored: AiFlags, written: AiFlags) {
    const unseen = Object.entries(written).filter(([flag, isOn]) => stored[flag as AiFlag] !== isOn);
    latest.current = { stored, written: Object.fromEntries(unseen) };
  }
  useLayoutEffect(() => update(stored, latest.current.written));
  return {
    get: (): AiFlags => ({ ...latest.current.stored, ...latest.current.written }),
    add: (changes: AiFlags) => update(latest.current.stored, { ...latest.current.written, ...changes }),
  };
}
