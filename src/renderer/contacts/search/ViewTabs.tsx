/*
 * Draws one tab per entry of a record and hands a change of tab to the callback of the entry
 * chosen.
 */
import type { Ref } from 'react';
import { k, t } from '@/i18n';
import { Tabs } from '@/renderer/ui';

type ViewTabsProps<Key extends string> = {
  /**
   * The key order of this object is the order of the tabs.
   */
  views: Record<Key, { name: string; onChange: () => void; ref?: Ref<HTMLButtonElement> }>;
  defaultView: Key;
};

export const ViewTabs = <Key extends string>({ views, defaultView }: ViewTabsProps<Key>) => (
  <Tabs
    value={defaultView}
    onValueChange={(key) => views[key as Key].onChange()}
    ariaLabel={t(k.contactList_text_pageTitle)}
  >
    {(Object.keys(views) as Key[]).map((key) => (
      <Tabs.Tab key={key} value={key} ref={views[key].ref}>
        {views[key].name}
      </Tabs.Tab>
    ))}
  </Tabs>
);
