import clsx from 'clsx';
import type { MouseEvent, ReactNode } from 'react';
import styles from './SettingsSidebarItem.module.css';
import { ShortcutTooltip } from './ShortcutTooltip';

type SettingsSidebarItemProps = {
  icon: ReactNode;
  label: string;
  /** Without an event when the shortcut was pressed. */
  onClick: (event?: MouseEvent) => void;
  shortcut?: string;
  active: boolean;
  /** Only the icon is shown, and the label as its tooltip. */
  isCollapsed?: boolean;
  /** Of the button. */
  className?: string;
};

const MOBILE_AGENT = /Android|webOS|iPhone|iPad/i;

/** An entry in a list of pages, in the settings and in the main window. */
export function SettingsSidebarItem({
  icon,
  label,
  onClick,
  shortcut,
  active,
  isCollapsed,
  className,
}: SettingsSidebarItemProps) {
  return (
    <li>
      <ShortcutTooltip
        label={label}
        shortcut={MOBILE_AGENT.test(navigator.userAgent) ? undefined : shortcut}
        onShortcut={onClick}
        showTooltip={isCollapsed}
      >
        {/* biome-ignore lint/a11y/useSemanticElements: a real link would lead on without the guard for unsaved changes. */}
        <button
          type="button"
          role="link"
          aria-label={label}
          aria-current={active ? 'page' : undefined}
          className={clsx(styles.item, isCollapsed && styles.collapsed, className)}
          onClick={onClick}
        >
          {icon}
          {!isCollapsed && <span className={styles.label}>{label}</span>}
        </button>
      </ShortcutTooltip>
    </li>
  );
}
