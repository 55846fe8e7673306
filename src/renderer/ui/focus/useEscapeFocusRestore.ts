import type { KeyboardEvent, RefObject } from 'react';
import { isTextField } from '@/renderer/core/isTyping';

interface EscapeFocusRestoreOptions {
  getTrigger: () => HTMLElement | null | undefined;
  fallbackRef: RefObject<HTMLElement | null>;
  /** Runs first, for what has to close before the focus can go back. */
  onEscape?: () => void;
}

/** A keydown handler: Escape gives the focus back to the trigger, or to the fallback when that is gone. */
export const useEscapeFocusRestore =
  ({ getTrigger, fallbackRef, onEscape }: EscapeFocusRestoreOptions) =>
  ({ key, target, currentTarget }: KeyboardEvent) => {
    // A menu or dialog that was opened from here tells of its keys too, and lies elsewhere in the page.
    const isInside = target instanceof Node && currentTarget.contains(target);
    if (key !== 'Escape' || !isInside || isTextField(target)) return;
    onEscape?.();
    const trigger = getTrigger();
    // In a low window the trigger may have been scrolled out of sight meanwhile.
    if (trigger?.isConnected) trigger.focus();
    else fallbackRef.current?.focus({ preventScroll: true });
  };
