/*
 * A controlled row of tabs on top of Base UI. It holds no panels: the owner stores the picked
 * value and draws what belongs to it. A `Tab` has to stand inside `Tabs`, whose root tells it
 * whether it is the active one.
 */
import { Tabs as TabsPrimitive } from '@base-ui/react/tabs';
import type { ReactNode, Ref } from 'react';
import { nodeText } from '../button/nodeText';
import styles from './Tabs.module.css';

type TabsProps = {
  value: string;
  onValueChange: (value: string) => void;
  ariaLabel?: string;
  dataTestId?: string;
  children: ReactNode;
};

/** It measures the tabs whenever it renders. As the same element it does so only for another tab or size. */
const INDICATOR = <TabsPrimitive.Indicator className={styles.indicator} />;

export function Tabs({ value, onValueChange, ariaLabel, dataTestId, children }: TabsProps) {
  // Base UI can report null when no tab is active, which the owner never hears of. Other values
  // are turned into strings to fit the callback.
  return (
    <TabsPrimitive.Root
      value={value}
      onValueChange={(chosen) => chosen !== null && onValueChange(String(chosen))}
      data-tabs={dataTestId}
    >
      <TabsPrimitive.List className={styles.list} aria-label={ariaLabel}>
        {children}
        {INDICATOR}
      </TabsPrimitive.List>
    </TabsPrimitive.Root>
  );
}

type TabProps = {
  value: string;
  disabled?: boolean;
  'aria-label'?: string;
  ref?: Ref<HTMLButtonElement>;
  children: ReactNode;
};

export function Tab({ value, disabled, 'aria-label': ariaLabel, ref, children }: TabProps) {
  // Without an `aria-label` the name is what `nodeText` makes of the children.
  return (
    <TabsPrimitive.Tab
      ref={ref}
      className={styles.tab}
      value={value}
      disabled={disabled}
      aria-label={ariaLabel ?? nodeText(children)}
    >
      {children}
    </TabsPrimitive.Tab>
  );
}

Tabs.Tab = Tab;
