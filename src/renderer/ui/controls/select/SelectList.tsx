/*
 * The popup of a select, with its items, groups and dividers attached as properties. It is mounted
 * through a portal into the root that the context names, and placed below the trigger's start edge
 * by Base UI. The items find their select through Base UI's context, which a portal doesn't
 * interrupt.
 */
import { Select as SelectPrimitive } from '@base-ui/react/select';
import clsx from 'clsx';
import { type ReactNode, useContext } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { PortalRootContext } from '../theme/getPortalRoot';
import { useTheme } from '../theme/ThemeContext';
import styles from './SelectList.module.css';

type SelectListProps = { avoidCollisions?: boolean; children: ReactNode };

export function SelectList({ avoidCollisions = true, children }: SelectListProps) {
  const theme = useTheme();
  // With `flip` the popup changes to the opposite side when its own has no room; with `none` it
  // keeps its side.
  const side = avoidCollisions ? 'flip' : 'none';
  // The portal takes the popup out of its place in the DOM, so the theme is repeated on it.
  // `alignItemWithTrigger` is off because Base UI would otherwise lay the chosen item over the
  // trigger instead of keeping the 4 pixel gap.
  return (
    <SelectPrimitive.Portal container={useContext(PortalRootContext)}>
      <SelectPrimitive.Positioner
        className={styles.positioner}
        align="start"
        sideOffset={4}
        collisionPadding={8}
        collisionAvoidance={{ side }}
        alignItemWithTrigger={false}
      >
        <SelectPrimitive.Popup className={styles.popup} data-theme={theme}>
          {children}
        </SelectPrimitive.Popup>
      </SelectPrimitive.Positioner>
    </SelectPrimitive.Portal>
  );
}

type PartProps = { disabled?: boolean; className?: string; children: ReactNode };

/**
 * The check stands outside `ItemText`, so it isn't part of the item's text. The indicator renders
 * for the chosen item, while the span around it is there in every row.
 */
const SelectItem = ({ value, disabled, className, children }: PartProps & { value: string }) => (
  <SelectPrimitive.Item value={value} disabled={disabled} className={clsx(styles.item, className)}>
    <SelectPrimitive.ItemText className={styles.text}>{children}</SelectPrimitive.ItemText>
    <span className={styles.check}>
      <SelectPrimitive.ItemIndicator>
        <Icons.Check size={16} />
      </SelectPrimitive.ItemIndicator>
    </span>
  </SelectPrimitive.Item>
);

/**
 * `disabled` marks the group for assistive technology; whether an item can be picked depends on
 * that item's own `disabled`.
 */
const SelectItemGroup = ({ label, disabled, className, children }: PartProps & { label?: ReactNode }) => (
  <SelectPrimitive.Group aria-disabled={disabled} className={clsx(styles.group, className)}>
    {label && <SelectPrimitive.GroupLabel className={styles.label}>{label}</SelectPrimitive.GroupLabel>}
    {children}
  </SelectPrimitive.Group>
);

const SelectDivider = ({ className }: { className?: string }) => (
  <SelectPrimitive.Separator className={clsx(styles.divider, className)} />
);

SelectList.Item = SelectItem;
SelectList.ItemGroup = SelectItemGroup;
SelectList.Divider = SelectDivider;
