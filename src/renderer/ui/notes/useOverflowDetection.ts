/*
 * Measures an element before the first paint and again whenever its size changes, and reports
 * whether it passes a height limit.
 */
import { type DependencyList, useLayoutEffect, useRef, useState } from 'react';

const TOLERANCE_PX = 10;

/** Tells whether the element is about as tall as `maxHeight`, or taller. */
export function useOverflowDetection(maxHeight: number, deps: DependencyList = []) {
  const ref = useRef<HTMLDivElement>(null);
  const [isOverflowing, setIsOverflowing] = useState(false);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    // With a limit of 192, a height of 183 px counts as overflowing and 182 does not.
    const measure = () => setIsOverflowing(element.offsetHeight > maxHeight - TOLERANCE_PX);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [maxHeight, ...deps]);
  return { isOverflowing, ref };
}
