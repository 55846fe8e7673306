import type { Ref } from 'react';
import { Tabs } from '@/renderer/ui';

type ViewTabsProps<Key extends string> = {
  views: Record<Key, { name: string; onChange: () => void; ref?: Ref<HTMLButtonElement> }>;
  defaultView: Key;
  /** What the tabs choose between, for assistive technology. */
  groupName: string;
};

export const ViewTabs = <Key extends string>({ views, defaultView, groupName }: ViewTabsProps<Key>) => (
  <Tabs value={defaultView} onValueChange={(key) => views[key as Key].onChange()} ariaLabel={groupName}>
    {(Object.keys(views) as Key[]).map((key) => (
      <Tabs.Tab key={key} value={key} ref={views[key].ref}>
        {views[key].name}
      </Tabs.Tab>
    ))}
  </Tabs>
);
