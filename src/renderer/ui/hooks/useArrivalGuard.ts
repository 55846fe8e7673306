import { type MouseEvent, useLayoutEffect, useRef } from 'react';

/** As long as it takes to see what has come, and to hold back a click that was on its way. */
const ARRIVAL_MS = 800;
/** A hand that clicks isn't quite still. */
const TREMOR_PX = 10;

/**
 * For buttons that come by themselves, perhaps below the pointer: at first they take no click until it has moved, as that
 * was meant for what was there before. Clicks by keyboard and assistive technology count 0, and a finger never moves on
 * its way.
 */
export function useArrivalGuard(id: string) {
  const arrival = useRef({ at: Number.POSITIVE_INFINITY, movedPx: 0 });
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each id the buttons are new ones
  useLayoutEffect(() => {
    const latest = { at: performance.now(), movedPx: 0 };
    arrival.current = latest;
    const follow = ({ movementX, movementY }: PointerEvent) => {
      // The first one in a page tells no distance.
      latest.movedPx += Math.hypot(movementX, movementY) || TREMOR_PX;
    };
    window.addEventListener('pointermove', follow, true);
    return () => window.removeEventListener('pointermove', follow, true);
  }, [id]);

  return (handler: () => void) =>
    ({ detail, timeStamp, nativeEvent }: MouseEvent) => {
      const { at, movedPx } = arrival.current;
      const isPointer = detail > 0 && (nativeEvent as PointerEvent).pointerType !== 'touch';
      const isStray = isPointer && movedPx < TREMOR_PX && timeStamp - at < ARRIVAL_MS;
      if (!isStray) handler();
    };
}
