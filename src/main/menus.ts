/*
 * Builds the tray and application menus as plain data and carries out the command that a chosen
 * entry stands for. Entries hold a command, a translated label and whether they can be used, so
 * whoever draws a menu needs to send back just the command. Both menus are put together afresh on
 * each call, from the page's state at that moment. Commands that would end the page go through a
 * question to the page first, and run once they come back confirmed.
 */
import { type ApplicationMenu, type MenuCommand, type MenuEntry, SIDEBAR_COLLAPSABLE_WIDTH } from '@/bridge';
import { k, type TranslationEntry, t } from '@/i18n';
import { PRODUCT_NAME } from './environment';
import type { Shell } from './Shell';

/**
 * Holds translation entries, not finished texts, so the language is looked up whenever a menu is
 * built. The Record type makes a command without a label a compile error.
 */
const LABELS: Record<MenuCommand, TranslationEntry> = {
  show: k.appMenu_contextButton_show,
  about: k.about_about,
  settings: k.appMenu_contextButton_settings,
  close: k.appMenu_contextButton_closeTavix,
  quit: k.appMenu_contextButton_quit,
  cut: k.appMenu_contextButton_cut,
  copy: k.appMenu_contextButton_copy,
  paste: k.appMenu_contextButton_paste,
  selectAll: k.appMenu_contextButton_selectAll,
  'toggle-sidebar': k.appMenu_contextButton_toggleSidebar,
  reload: k.appMenu_contextButton_reload,
  zoomIn: k.appMenu_contextButton_zoomIn,
  zoomOut: k.appMenu_contextButton_zoomOut,
  zoomReset: k.appMenu_contextButton_zoomReset,
  exportLog: k.appMenu_contextButton_exportLog,
  deleteCache: k.appMenu_contextButton_deleteCache,
  devTools: k.appMenu_contextButton_devTools,
};

const toEntry = (command: MenuCommand, isEnabled = true): MenuEntry => ({
  command,
  label: t(LABELS[command], PRODUCT_NAME),
  isEnabled,
});
/**
 * The arrow function matters: map also passes the index, which toEntry would take for isEnabled,
 * with 0 for the first entry.
 */
const toGroup = (...commands: MenuCommand[]) => commands.map((command) => toEntry(command));

export const getTrayMenu = () => toGroup('show', 'about', 'quit');

export async function getApplicationMenu({ main: { window }, hasDevTools }: Shell): Promise<ApplicationMenu> {
  // The settings command does nothing but send this message, so without a listener in the page the
  // entry would have no effect.
  const settings = toEntry('settings', window.isListening('onSettingsShortcut'));
  const isWide = (await window.getPageWidth()) >= SIDEBAR_COLLAPSABLE_WIDTH;
  // Needs a listening page as well as the width; a page exactly as wide as the limit counts as
  // wide.
  const toggleSidebar = toEntry('toggle-sidebar', isWide && settings.isEnabled);
  return [
    { label: PRODUCT_NAME, groups: [toGroup('about'), [settings], toGroup('close'), toGroup('quit')] },
    { label: t(k.global_text_edit), groups: [toGroup('cut', 'copy', 'paste', 'selectAll')] },
    {
      label: t(k.appMenu_contextButton_View),
      groups: [[toggleSidebar], toGroup('reload'), toGroup('zoomIn', 'zoomOut', 'zoomReset')],
    },
    { label: t(k.appMenu_contextButton_help), groups: [toGroup('exportLog', 'deleteCache')] },
    ...(hasDevTools ? [{ label: 'Debug', groups: [toGroup('devTools')] }] : []),
  ];
}

/**
 * With these the current page goes away, and with it whatever the user is doing there.
 */
const ENDS_PAGE: ReadonlySet<MenuCommand> = new Set(['reload', 'deleteCache', 'quit']);

export async function runMenuCommand(shell: Shell, command: MenuCommand, isConfirmed = false): Promise<void> {
  const { main } = shell;
  // A page that doesn't listen, such as one still loading, can't ask, so the command then runs at
  // once.
  const isToBeAsked = !isConfirmed && ENDS_PAGE.has(command) && main.window.isListening('onEndRequested');
  // A frozen page couldn't ask, and must not keep the user from getting rid of it.
  if (isToBeAsked && (await main.window.isResponding())) {
    // The entry goes along with its label, so the page can name what it asks about. Nothing has
    // ended yet: only a call with isConfirmed gets past this point.
    main.window.send('onEndRequested', toEntry(command));
    return main.window.show();
  }
  switch (command) {
    case 'show':
      return main.window.show();
    case 'about':
      return shell.about.show();
    case 'settings':
      return main.window.send('onSettingsShortcut');
    case 'close':
      return main.putAway();
    case 'quit':
      return shell.quit();
    case 'cut':
    case 'copy':
    case 'paste':
    case 'selectAll':
      return main.window.edit(command);
    case 'toggle-sidebar':
      return main.window.send('onToggleSidebar');
    case 'reload':
      return shell.reload();
    case 'zoomIn':
    case 'zoomOut':
    case 'zoomReset':
      return main.window.zoom(command);
    case 'exportLog':
      return shell.exportLog(main.window);
    case 'deleteCache':
      return shell.clearCache();
    case 'devTools':
      // Checked here too, as a command can arrive without its menu entry having been offered.
      if (shell.hasDevTools) await main.window.openDevTools();
  }
}
