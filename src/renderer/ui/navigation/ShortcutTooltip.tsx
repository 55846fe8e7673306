import type { ReactNode } from 'react';
import { Tooltip } from '../controls/tooltip/Tooltip';
import { useHotkey } from '../shortcuts/useHotkey';

type ShortcutTooltipProps = {
  children: ReactNode;
  label: string;
  /** A key text such as `mod+1`. */
  shortcut?: string;
  onShortcut?: () => void;
  showTooltip?: boolean;
};

/** Names an entry of a sidebar, and holds the hotkey that leads to it. */
export function ShortcutTooltip({
  children,
  label,
  shortcut = '',
  onShortcut,
  showTooltip = true,
}: ShortcutTooltipProps) {
  useHotkey(shortcut, () => onShortcut?.(), { enabled: onShortcut !== undefined, preventDefault: true });
  return (
    <Tooltip content={label} placement="right" offset={2} disabled={!showTooltip} usePortal>
      {children}
    </Tooltip>
  );
}
