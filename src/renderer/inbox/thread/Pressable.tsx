import { type KeyboardEvent, type ReactNode, useRef } from 'react';

type PressableProps = { onPress: () => void; isCurrent?: boolean; className?: string; children: ReactNode };

const isPressKey = ({ key, target, currentTarget }: KeyboardEvent) =>
  target === currentTarget && (key === 'Enter' || key === ' ');

/** A button around headings and lists, which a real one may not hold. */
export function Pressable({ onPress, isCurrent, className, children }: PressableProps) {
  // A key that closed something else comes up here when the focus returns.
  const isKeyDown = useRef(false);
  return (
    // biome-ignore lint/a11y/useSemanticElements: see above
    <div
      role="button"
      tabIndex={0}
      aria-current={isCurrent || undefined}
      className={className}
      onClick={({ target }) => {
        // A link in a note leads elsewhere.
        if (!(target instanceof Element && target.closest('a'))) onPress();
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
