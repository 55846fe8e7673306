import type { MouseEvent, ReactNode } from 'react';
import { ignoreRepeatClick, SpokenAs } from '@/renderer/ui';

type PointerButtonProps = {
  label: string;
  isDisabled?: boolean;
  className?: string;
  onClick?: (event: MouseEvent) => void;
  children: ReactNode;
};

/** A button inside an option. The keys belong to the text field above, so it never takes the focus. */
export const PointerButton = ({ label, isDisabled, className, onClick, children }: PointerButtonProps) => (
  // biome-ignore lint/a11y/useSemanticElements: a real button could take the focus
  // biome-ignore lint/a11y/useFocusableInteractive: see above
  // biome-ignore lint/a11y/useKeyWithClickEvents: the text field has the keys
  <span
    role="button"
    aria-disabled={isDisabled || undefined}
    className={className}
    onClick={isDisabled || !onClick ? undefined : ignoreRepeatClick(onClick)}
  >
    <SpokenAs text={label}>{children}</SpokenAs>
  </span>
);
