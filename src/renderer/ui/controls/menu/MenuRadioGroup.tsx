/*
 * Lets a menu offer one choice out of several. The caller holds the chosen value: a click reports
 * the new one through `onValueChange`, and the check mark moves when `value` comes back changed.
 */
import { Menu as MenuPrimitive } from '@base-ui/react/menu';
import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import styles from './MenuItem.module.css';

type MenuRadioGroupProps = {
  value: string;
  /**
   * Gets the value alone, without the event details that Base UI adds.
   */
  onValueChange: (value: string) => void;
  children: ReactNode;
};

export function MenuRadioGroup({ value, onValueChange, children }: MenuRadioGroupProps) {
  return (
    <MenuPrimitive.RadioGroup
      className={styles.group}
      value={value}
      onValueChange={(chosen) => onValueChange(chosen)}
    >
      {children}
    </MenuPrimitive.RadioGroup>
  );
}

/**
 * Asks for `closeOnClick`, since Base UI keeps the menu open after a choice by default.
 */
function MenuRadioItem({ value, label }: { value: string; label: ReactNode }) {
  return (
    <MenuPrimitive.RadioItem className={styles.item} value={value} closeOnClick>
      <span className={styles.radioLabel}>{label}</span>
      <MenuPrimitive.RadioItemIndicator className={styles.indicator}>
        <Icons.Check />
      </MenuPrimitive.RadioItemIndicator>
    </MenuPrimitive.RadioItem>
  );
}

MenuRadioGroup.Item = MenuRadioItem;
