/*
 * Draws the entries of a menu: one that runs a callback and one that opens an address in a new
 * window. An ordinary entry closes the menu on its click. An animated one runs its callback at
 * once, blinks, and closes the menu through MenuCloseContext when the blink has ended;
 * `isBlinking` locks it in between.
 */
import { Menu as MenuPrimitive } from '@base-ui/react/menu';
import clsx from 'clsx';
import { type MouseEvent, type ReactNode, useContext, useId, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { isSafeAddress } from '@/renderer/core/platform';
import { MenuCloseContext } from './MenuCloseContext';
import styles from './MenuItem.module.css';

type MenuItemProps = {
  /** The entry's identity in its list. */
  value?: string;
  children: ReactNode;
  className?: string;
  /**
   * Without it the entry is drawn disabled.
   */
  onClick?: (event: MouseEvent) => void;
  title?: string;
  disabled?: boolean;
  critical?: boolean;
  /** For what copies: confirms the click by a blink, then closes the menu. */
  animate?: boolean;
};

export function MenuItem({
  value,
  children,
  className,
  onClick,
  title,
  disabled,
  critical = false,
  animate = false,
}: MenuItemProps) {
  const closeMenu = useContext(MenuCloseContext);
  const [isBlinking, setIsBlinking] = useState(false);

  const handleClick = (event: MouseEvent) => {
    event.stopPropagation();
    // The second click of a double click lands here, so a copy runs once.
    if (isBlinking) return;
    if (animate) setIsBlinking(true);
    onClick?.(event);
  };
  return (
    <MenuPrimitive.Item
      data-value={value}
      title={title}
      disabled={disabled || !onClick}
      closeOnClick={!animate}
      onClick={handleClick}
      data-blinking={isBlinking || undefined}
      onAnimationEnd={(event) => {
        // The event bubbles, so an animation that ends on an icon inside must not count as the end
        // of the blink.
        if (event.target !== event.currentTarget) return;
        setIsBlinking(false);
        // `closeOnClick` is off for an animated entry, so its click leaves the closing to this
        // call.
        closeMenu?.();
      }}
      className={clsx(styles.item, critical && styles.critical, className)}
      data-critical={critical || undefined}
    >
      {children}
      {animate && (
        <span className="sr-only" role="status">
          {isBlinking && t(k.global_button_copy_done)}
        </span>
      )}
    </MenuPrimitive.Item>
  );
}

type MenuLinkItemProps = { to: string; children: ReactNode; className?: string };

export function MenuLinkItem({ to, children, className }: MenuLinkItemProps) {
  const hintId = useId();
  // An address that fails the check gets an entry without `onClick`, which MenuItem disables: the
  // label stays visible but leads nowhere.
  if (!isSafeAddress(to)) return <MenuItem className={className}>{children}</MenuItem>;
  return (
    <MenuPrimitive.LinkItem
      href={to}
      target="_blank"
      rel="noreferrer"
      closeOnClick
      aria-describedby={hintId}
      className={clsx(styles.item, styles.link, className)}
    >
      {children}
      <Icons.ExternalLink />
      <span id={hintId} hidden>
        {t(k.global_externalLink_ariaDescription)}
      </span>
    </MenuPrimitive.LinkItem>
  );
}
