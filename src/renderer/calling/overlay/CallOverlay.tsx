import clsx from 'clsx';
import { useEffect, useRef, useState } from 'react';
import { useAppSelector, useDialogState } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { disableHotkeyScope, enableHotkeyScope, HotkeyScope, PortalRootContext } from '@/renderer/ui';
import { usePopoutCallWindow } from '../popout/usePopoutCallWindow';
import { CallCard } from './CallCard';
import styles from './CallOverlay.module.css';
import { getCallOverlayState, hotkeyScopeByOverlayState } from './callOverlayState';
import { useSideStep } from './useSideStep';

/** A menu or tooltip of the card that lay in the dialog below would be hidden by the card. */
const PAGE = { current: null };

/** The call that runs, rings or has just ended. While it rings it stands above dialogs too. */
export function CallOverlay({ activeCall }: { activeCall: CallView | null | undefined }) {
  // A modal dialog hides all from screen readers but the live regions that exist when it opens.
  return <div aria-live="off">{activeCall && <PlacedCard activeCall={activeCall} />}</div>;
}

function PlacedCard({ activeCall }: { activeCall: CallView }) {
  const overlayState = getCallOverlayState(activeCall);
  const place = useRef<HTMLDivElement>(null);
  const hasSlideOver = useAppSelector(({ slideover }) => slideover.currentSlideover !== null);
  const isRinging = overlayState === 'callIncoming';
  const side = useSideStep(place, isRinging ? 'middle' : hasSlideOver ? 'besideSlideOver' : 'corner');
  const isAboveDialogs = useIsAboveDialogs(isRinging);
  const hasQuestion = useDialogState().confirmDialog !== null;
  useOnlyHotkeyScope(hotkeyScopeByOverlayState[overlayState]);
  usePopoutCallWindow(activeCall, overlayState);

  return (
    <div
      ref={place}
      id="content"
      data-side={side}
      data-above-dialogs={isRinging ? 'ringing' : isAboveDialogs || undefined}
      className={clsx(
        styles.overlay,
        styles[overlayState],
        hasSlideOver && styles.besideSlideOver,
        isAboveDialogs && styles.aboveDialogs,
        isAboveDialogs && hasQuestion && styles.aboveQuestion,
      )}
    >
      <PortalRootContext value={PAGE}>
        <CallCard call={activeCall} overlayState={overlayState} />
      </PortalRootContext>
    </div>
  );
}

/**
 * A ringing call is. Once accepted, it stays above the dialog that was open, or nobody could mute it or hang up, until the user
 * goes on there or opens another one, such as that for a transfer.
 */
function useIsAboveDialogs(isRinging: boolean): boolean {
  const { confirmDialog, currentDialog } = useDialogState();
  const dialog = confirmDialog ?? currentDialog;
  // Both, as a question can close by itself and leave the dialog that has asked it.
  const [below, setBelow] = useState<unknown[]>([null, null]);
  if (isRinging && (below[0] !== confirmDialog || below[1] !== currentDialog)) {
    setBelow([confirmDialog, currentDialog]);
  }
  useEffect(() => {
    if (isRinging) return;
    const giveWay = (event: Event) => {
      // Whoever only passes through it may come back to the card.
      if (event instanceof KeyboardEvent && /^(Tab|Shift)$/.test(event.key)) return;
      const { target } = event;
      const isInDialog = target instanceof Element && target.closest('[role=dialog]');
      // A question that the call has asked is another dialog, and above the card.
      if (isInDialog) setBelow((below) => (below.includes(dialog) ? [] : below));
    };
    const types = ['pointerdown', 'keydown'] as const;
    for (const type of types) document.addEventListener(type, giveWay, true);
    return () => {
      for (const type of types) document.removeEventListener(type, giveWay, true);
    };
  }, [isRinging, dialog]);
  return isRinging || (dialog !== null && below.includes(dialog));
}

function useOnlyHotkeyScope(scope: HotkeyScope | null) {
  useEffect(() => {
    for (const other of Object.values(HotkeyScope)) {
      if (other !== scope) disableHotkeyScope(other);
    }
    if (!scope) return;
    enableHotkeyScope(scope);
    return () => disableHotkeyScope(scope);
  }, [scope]);
}
