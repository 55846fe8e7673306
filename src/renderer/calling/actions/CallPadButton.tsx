/*
 * Draws one action of the call as a round button, as a button with a tooltip or as a button that
 * opens a menu. CallPadButton picks the form from the action's own fields, and all forms share the
 * same look and content helpers. Reports and effects are in the callbacks that come with the
 * action.
 */
import clsx from 'clsx';
import type { CSSProperties } from 'react';
import { Menu, Tooltip } from '@/renderer/ui';
import styles from './CallPadButton.module.css';
import type { CallAction } from './callActions';

type CallPadButtonProps = CallAction & {
  row?: number;
  column?: number;
};

/** One round button of a running call. */
export function CallPadButton({ row, column, ...action }: CallPadButtonProps) {
  const position = { gridRow: row, gridColumn: column };
  // An empty list falls through to a normal button. The menu form takes no grid position.
  if (action.menuItems?.length) return <MoreMenu {...action} />;
  // With a tooltip, the position goes to the wrapper instead of the button, because the wrapper is
  // then the item in the grid.
  if (!action.tooltip) return <PadButton {...action} style={position} />;
  return (
    <Tooltip content={action.tooltip} usePortal style={position}>
      <PadButton {...action} />
    </Tooltip>
  );
}

const getLook = ({ look, isActiveWhen }: CallAction) =>
  clsx(styles.pad, look && styles[look], isActiveWhen && styles.on);

function PadButton(props: CallAction & { style?: CSSProperties }) {
  // An action that leaves `enabled` out counts as enabled.
  const { id, ariaLabel, enabled = true, isActiveWhen, action, hoverAction, style } = props;
  return (
    <button
      type="button"
      id={`call-pad-button-${id}`}
      className={getLook(props)}
      style={style}
      aria-label={ariaLabel}
      aria-disabled={!enabled || undefined}
      // The other button that can be on says so by its changing label.
      aria-pressed={id === 'mute' ? isActiveWhen : undefined}
      onClick={(event) => {
        // The button is marked with aria-disabled rather than disabled, so it keeps focus and
        // hover, and clicks still arrive. The check below is what stops them.
        event.preventDefault();
        if (enabled) action();
      }}
      onPointerEnter={() => hoverAction?.(true)}
      onPointerLeave={() => hoverAction?.(false)}
      onFocus={() => hoverAction?.(true)}
      onBlur={() => hoverAction?.(false)}
    >
      <PadContent {...props} />
    </button>
  );
}

function MoreMenu({ menuItems = [], enabled = true, action, ...look }: CallAction) {
  // The callback also hears about closing, so the action runs on opening alone.
  return (
    <Menu onOpenChange={(isOpen) => isOpen && action()}>
      {/* The text inside is the name. */}
      <Menu.Trigger
        id={`call-pad-button-${look.id}`}
        ariaLabel=""
        disabled={!enabled}
        className={getLook({ ...look, action })}
      >
        <PadContent {...look} />
      </Menu.Trigger>
      <Menu.List side="left" align="start" sideOffset={-122} className={styles.menu}>
        {menuItems.map((item) => (
          <Menu.List.Item key={item.id} onClick={item.action}>
            {item.renderIcon(16)}
            {item.description}
          </Menu.List.Item>
        ))}
      </Menu.List>
    </Menu>
  );
}

const PadContent = ({ renderIcon, description }: Pick<CallAction, 'renderIcon' | 'description'>) => (
  <>
    <span className={styles.disc}>{renderIcon(20)}</span>
    {description && <span className={styles.label}>{description}</span>}
  </>
);
