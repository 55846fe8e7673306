/*
 * Draws the application menu from the groups and labels that the platform's source supplies.
 * Opening the menu asks the source for its content; choosing an entry sends the command back,
 * after the focus has returned to the field it came from. That field is remembered when the
 * trigger receives the focus.
 */
import { Fragment, useRef, useState } from 'react';
import type { ApplicationMenu, MenuCommand } from '@/bridge';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { appLogger } from '@/renderer/core/logging';
import type { Platform } from '@/renderer/core/platform';
import { Menu } from '../controls/menu/Menu';
import { Submenu } from '../controls/menu/Submenu';
import styles from './WindowMenuButton.module.css';

type DrawnWindowMenuProps = { source: NonNullable<Platform['drawnMenu']> };

/** The application menu of a shell that has no native one. The shell says what is in it. */
export function DrawnWindowMenu({ source }: DrawnWindowMenuProps) {
  const [menu, setMenu] = useState<ApplicationMenu>([]);
  const lastField = useRef<HTMLElement>(null);

  // Called at each opening, so labels and enabled states are as of then. Until the answer arrives
  // the list shows what was read last, or nothing the first time; a failed read is logged and
  // leaves it so.
  function read() {
    source.read().then(setMenu, (error) => appLogger.error('Could not read the application menu', error));
  }
  function run(command: MenuCommand) {
    // Cut, copy and paste are meant for the field that the menu took the focus from. It has to have closed first.
    setTimeout(() => {
      lastField.current?.focus();
      source.run(command);
    });
  }

  return (
    <Menu onOpenChange={(isOpen) => isOpen && read()}>
      <Menu.Trigger
        ariaLabel={t(k.global_button_openContextMenu_alt)}
        className={styles.button}
        onFocus={({ relatedTarget }) => {
          // The focus also returns to the trigger from the menu itself, and from nowhere, with no
          // related target. Neither may replace the remembered field.
          if (relatedTarget && !relatedTarget.closest('[role=menu]'))
            lastField.current = relatedTarget as HTMLElement;
        }}
      >
        <Icons.ContextMenuAlt size={20} />
      </Menu.Trigger>
      <Menu.List>
        {menu.map(({ label, groups }) => (
          <Submenu key={label} label={label}>
            {groups.map((entries, index) => (
              <Fragment key={entries[0]?.command}>
                {index > 0 && <Menu.List.Divider />}
                {entries.map((entry) => (
                  <Menu.List.Item
                    key={entry.command}
                    disabled={!entry.isEnabled}
                    onClick={() => run(entry.command)}
                  >
                    {entry.label}
                  </Menu.List.Item>
                ))}
              </Fragment>
            ))}
          </Submenu>
        ))}
      </Menu.List>
    </Menu>
  );
}
