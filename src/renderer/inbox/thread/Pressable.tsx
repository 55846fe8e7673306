import { type KeyboardEvent, type ReactNode, useRef } from 'react';

type PressableProps = { onPress: () => void; isCurrent?: boolean; className?: string; children: ReactNode };

const isPressKey = ({ key, target, currentTarget }: KeyboardEvent) =>
  target === currentTarget && (key === 'Enter' || key === ' ');

const getMarkedText = () => String(getSelection() ?? '');

/** A button around headings and lists, which a real one may not hold. */
export function Pressable({ onPress, isCurrent, className, children }: PressableProps) {
  // A key that closed something else comes up here when the focus returns.
  const isKeyDown = useRef(false);
  const markedBefore = useRef('');
  return (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <div
      role="button"
      tabIndex={0}
      aria-current={isCurrent || undefined}
      className={className}
      onMouseDown={() => {
        markedBefore.current = getMarkedText();
      }}
      onClick={({ target }) => {
        // A link in a note leads elsewhere, and whoever marks text wants to copy it.
        const isLink = target instanceof Element && target.closest('a');
        const hasMarked = !['', markedBefore.current].includes(getMarkedText());
        if (!isLink && !hasMarked) onPress();
      }}
      onBlur={() => {
        isKeyDown.current = false;
      }}
      onKeyDown={(event) => {
        if (!isPressKey(event)) return;
        event.preventDefault();
        isKeyDown.current = true;
      }}
      onKeyUp={(event) => {
        if (!isPressKey(event) || !isKeyDown.current) return;
        isKeyDown.current = false;
        onPress();
      }}
    >
      {children}
    </div>
  );
}
