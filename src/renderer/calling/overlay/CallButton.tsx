/*
 * Renders a call button in three sizes, with an icon, a label where there is room for it and an
 * optional key hint. The caller's other attributes are spread after the defaults and can override
 * them, while className is merged with the button's own styles.
 */
import clsx from 'clsx';
import { type ComponentPropsWithRef, type ReactNode, useId } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import styles from './CallButton.module.css';

type CallButtonProps = Omit<ComponentPropsWithRef<'button'>, 'children'> & {
  variant: 'accept' | 'decline' | 'call';
  size?: 'medium' | 'small' | 'icon';
  /** In place of the variant's own. */
  label?: string;
  /** The keys that do the same, shown in the medium size. */
  shortcut?: ReactNode;
};

const labels = {
  accept: k.global_button_acceptCall_label,
  decline: k.call_button_decline_label,
  call: k.call_button_dial_label,
};

/** The large button that answers, refuses or starts a call. */
export function CallButton({
  variant,
  size = 'medium',
  label = t(labels[variant]),
  shortcut,
  className,
  ...attributes
}: CallButtonProps) {
  const Icon = variant === 'decline' ? SolidIcons.EndCall : SolidIcons.Call;
  const shortcutId = useId();
  // The hint is hidden from screen readers as content but still read as the button's description,
  // since aria-describedby may point to a hidden element. The smaller sizes ignore a shortcut.
  const hasShortcut = size === 'medium' && !!shortcut;
  return (
    <button
      type="button"
      name={label}
      aria-label={size === 'icon' ? label : undefined}
      aria-describedby={hasShortcut ? shortcutId : undefined}
      title={size === 'medium' ? undefined : label}
      {...attributes}
      className={clsx(styles.button, styles[variant], styles[size], className)}
    >
      <Icon />
      {size !== 'icon' && <span className={styles.label}>{label}</span>}
      {hasShortcut && (
        <span id={shortcutId} aria-hidden className={styles.shortcut}>
          {shortcut}
        </span>
      )}
    </button>
  );
}
