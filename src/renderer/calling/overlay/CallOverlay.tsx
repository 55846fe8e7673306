import clsx from 'clsx';
import { useEffect, useRef } from 'react';
import { useAppSelector } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { disableHotkeyScope, enableHotkeyScope, HotkeyScope } from '@/renderer/ui';
import { usePopoutCallWindow } from '../popout/usePopoutCallWindow';
import { CallCard } from './CallCard';
import styles from './CallOverlay.module.css';
import { getCallOverlayState, hotkeyScopeByOverlayState } from './callOverlayState';
import { useSideStep } from './useSideStep';
import { useStrayClickGuard } from './useStrayClickGuard';
import { useStrayKeyGuard } from './useStrayKeyGuard';

/** The call that runs, rings or has just ended. While it rings it stands above dialogs too. */
export function CallOverlay({ activeCall }: { activeCall: CallView | null | undefined }) {
  const place = useRef<HTMLDivElement>(null);
  useStrayClickGuard(place);
  useStrayKeyGuard();
  // A modal dialog hides all from screen readers but the live regions that exist when it opens.
  return (
    <div ref={place} aria-live="off">
      {activeCall && <PlacedCard activeCall={activeCall} />}
    </div>
  );
}

function PlacedCard({ activeCall }: { activeCall: CallView }) {
  const overlayState = getCallOverlayState(activeCall);
  const place = useRef<HTMLDivElement>(null);
  const hasSlideOver = useAppSelector(({ slideover }) => slideover.currentSlideover !== null);
  const isRinging = overlayState === 'callIncoming';
  const side = useSideStep(place, isRinging ? 'middle' : hasSlideOver ? 'besideSlideOver' : 'corner');
  useOnlyHotkeyScope(hotkeyScopeByOverlayState[overlayState]);
  usePopoutCallWindow(activeCall, overlayState);

  return (
    <div
      ref={place}
      id="content"
      data-side={side}
      className={clsx(styles.overlay, styles[overlayState], hasSlideOver && styles.besideSlideOver)}
    >
      <CallCard call={activeCall} overlayState={overlayState} />
    </div>
  );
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
