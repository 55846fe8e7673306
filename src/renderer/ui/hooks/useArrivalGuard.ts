import { type MouseEvent, useLayoutEffect, useRef } from 'react';
import { NOTICE_MS } from '@/renderer/core/guardStrayPresses';

/** A hand that clicks isn't quite still. */
const TREMOR_PX = 10;

/** When the latest of these buttons went. */
let goneAt = Number.NEGATIVE_INFINITY;

/**
 * For buttons that come by themselves, and their shortcuts. Perhaps they come below the pointer: at first they take no click
 * until it has moved, as that was meant for what was there before. A key, or a finger, which never moves on its way, is only
 * held back where other such buttons went just before.
 */
export function useArrivalGuard(id: string) {
  const arrival = useRef({ at: Number.POSITIVE_INFINITY, movedPx: 0, isNext: false });
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each id the buttons are new ones
  useLayoutEffect(() => {
    const at = performance.now();
    const latest = { at, movedPx: 0, isNext: at - goneAt < NOTICE_MS };
    arrival.current = latest;
    const follow = ({ movementX, movementY }: PointerEvent) => {
      // The first one in a page tells no distance.
      latest.movedPx += Math.hypot(movementX, movementY) || TREMOR_PX;
    };
    window.addEventListener('pointermove', follow, true);
    return () => {
      goneAt = performance.now();
      window.removeEventListener('pointermove', follow, true);
    };
  }, [id]);

  return (handler: () => void) => (event: MouseEvent | KeyboardEvent) => {
    const { at, movedPx, isNext } = arrival.current;
    const isStray = isByMouse(event) ? movedPx < TREMOR_PX : isNext;
    if (!isStray || event.timeStamp - at >= NOTICE_MS) handler();
  };
}

/** Clicks by keyboard and assistive technology count 0. */
const isByMouse = (event: MouseEvent | KeyboardEvent) =>
  event.detail > 0 && 'nativeEvent' in event && (event.nativeEvent as PointerEvent).pointerType !== 'touch';
