/*
 * Mirrors the shown call to the popout window through PlatformBridge and carries out the commands
 * that come back. Each render builds a plain state object, and an effect sends it when its text
 * has changed. Commands arrive through one subscription, and follow turns them into calls on the
 * current call, depending on its state.
 */
import { useEffect, useEffectEvent } from 'react';
import type { PopoutCallWindowState, PopoutCommand } from '@/bridge';
import { t } from '@/i18n';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import { hasAnonymousNumber } from '@/renderer/core/numbers/participantNumbers';
import { PlatformBridge } from '@/renderer/core/platform';
import { useCurrentUser } from '@/renderer/store';
import { type CallView, showCallErrorSnackbar } from '@/renderer/telephony/react';
import { CallError, RejectionReason } from '@/renderer/telephony/vocabulary';
import { useSnackbar, useTheme } from '@/renderer/ui';
import { getCallEndedText } from '../overlay/callEndedText';
import type { CallOverlayState } from '../overlay/callOverlayState';

/** The popout window has an origin of its own. */
const toWholeAddress = (address: string | null | undefined) =>
  address && URL.canParse(address, location.href) ? new URL(address, location.href).href : undefined;

/** Tells the desktop shell's popout window about the call that is shown, and follows its buttons. */
export function usePopoutCallWindow(call: CallView, callState: CallOverlayState): void {
  const region = useCurrentUser().getPhoneNumberRegion();
  const theme = useTheme();
  const snackbar = useSnackbar();

  const { participants } = call;
  // Whom the call began with may have left it.
  const party =
    participants.find(({ isActiveLine }) => isActiveLine) ?? participants[0] ?? call.initialParticipant;
  const { title, subTitle } = displayTitleFor(party.phoneNumber, party.contact, null, region);
  const unknownType = hasAnonymousNumber(party) ? 'anonymous' : 'unknown';
  const state: PopoutCallWindowState = {
    callState,
    direction: call.direction,
    title,
    subTitle: callState === 'callEnded' ? t(getCallEndedText(call)) : subTitle,
    theme,
    avatarUrl: toWholeAddress(party.contact?.avatarUrl),
    avatarType: party.contact ? 'contact' : unknownType,
    establishedAt: party.establishedAt ?? undefined,
    terminatedAt: call.terminatedAt ?? undefined,
  };
  // As a text, so that only a real change is sent.
  const stateText = JSON.stringify(state);
  // Depends on the text alone, as the state object is a new one on each render. Undefined fields
  // drop out of the text and so are missing from what is sent.
  useEffect(() => PlatformBridge.setPopoutCallWindowState(JSON.parse(stateText)), [stateText]);
  // Kept apart from the effect above: as a cleanup there, null would go out before each change and
  // not just at the end.
  useEffect(() => () => PlatformBridge.setPopoutCallWindowState(null), []);

  // An effect event sees the call and the state of the latest render, though the subscription
  // below isn't renewed.
  const follow = useEffectEvent(async (command: PopoutCommand) => {
    try {
      // While the call rings, each command other than 'accept' rejects it as busy, 'hangUp'
      // included. The await is needed, as a failed promise would otherwise slip past the catch.
      if (callState === 'callIncoming') {
        await (command === 'accept' ? call.accept() : call.reject(RejectionReason.BUSY));
      } else if (command === 'hangUp' && callState === 'callActive') await call.terminate();
    } catch (error) {
      showCallErrorSnackbar(snackbar, CallError.wrapError(error));
    }
  });
  useEffect(() => PlatformBridge.onPopoutCommand((command) => void follow(command)), []);
}
