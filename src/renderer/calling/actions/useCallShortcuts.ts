import { isStrayKey } from '@/renderer/core/guardStrayPresses';
import type { CallView } from '@/renderer/telephony/react';
import type { CallActionId } from '@/renderer/telephony/vocabulary';
import { useShortcut } from '@/renderer/ui';
import type { CallAction } from './callActions';
import { trackCallButton } from './trackCallButton';

/** The shortcuts of a running call. They ask whether the call allows the action; a transfer also needs an answered call. */
export function useCallShortcuts(
  { allowedActions, engine }: CallView,
  actions: Record<CallActionId, CallAction>,
  isTypingDigits: boolean,
) {
  // The field of the dial pad has the focus while the pad is open, and none of these types a digit.
  const options = { enableOnFormTags: isTypingDigits };
  /** Takes the first of the actions that the call allows. */
  const press =
    (...candidates: CallActionId[]) =>
    () => {
      const id = candidates.find((candidate) => allowedActions.includes(candidate));
      if (id) trackCallButton(id, 'keyboard_shortcut', engine, actions[id].action)();
    };

  useShortcut('call.mic', press('mute'), options);
  useShortcut('call.switch', press('switchParticipant'), options);
  useShortcut('call.record', press('recording'), options);
  useShortcut('call.addParticipant', press('addParticipant'), {
    ...options,
    enabled: actions.addParticipant.enabled,
  });
  useShortcut('call.hold', press('hold'), options);
  useShortcut('call.conference', press('startConference'), options);
  useShortcut('call.keypad', press('dialpad'), options);
  useShortcut('call.transfer', press('connectTransfer'), options);
  // Whoever was about to connect the customer with a colleague who has just left would hang up on the customer.
  const end = press('connectTransfer', 'hangup');
  useShortcut('call.end', ({ timeStamp }) => isStrayKey(timeStamp) || end(), options);
}
