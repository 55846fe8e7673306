/*
 * Exports two D-Bus objects, an icon item and its menu, and registers the item with the panel's
 * watcher. Their handlers read `content` and `revision` at the time of each call, so `show` only
 * swaps the content and emits two signals, and the panel fetches the rest. Registration waits for
 * the first `show`. Clicks come back as method calls and run the callbacks of the latest content.
 */
import dbus, { type MessageBus } from 'dbus-native';
import { onSignal } from './dbus';
import type { Host, TrayContent } from './host';

const WATCHER = 'org.kde.StatusNotifierWatcher';
const ITEM_PATH = '/StatusNotifierItem';
const MENU_PATH = '/Menu';
const MENU_NODE = '(ia{sv}av)';

const readOnly = (type: string, get: () => unknown) => ({ type, access: 'read' as const, get });

/** An icon in the panel, by the StatusNotifierItem and dbusmenu protocols. */
export async function createTray(bus: MessageBus, name: string): Promise<Host['tray']> {
  let content: TrayContent | undefined;
  let revision = 0;
  let isVisible = false;

  // The menu's root has the id 0, and its entries count on from there.
  const listEntries = () => (content?.entries ?? []).map(({ label }, index) => [index + 1, { label }]);
  // Undoes the numbering from above: id 2 runs `entries[1]`. The root's id 0 and ids beyond the
  // end find no entry and do nothing.
  const click = (id: number, event: string) => event === 'clicked' && content?.entries[id - 1]?.onClick();

  const item = dbus.defineInterface({
    name: 'org.kde.StatusNotifierItem',
    properties: {
      Category: readOnly('s', () => 'Communications'),
      Id: readOnly('s', () => name),
      Title: readOnly('s', () => name),
      Status: readOnly('s', () => 'Active'),
      IconName: readOnly('s', () => content?.iconFile ?? ''),
      ToolTip: readOnly('(sa(iiay)ss)', () => ['', [], name, '']),
      ItemIsMenu: readOnly('b', () => false),
      Menu: readOnly('o', () => MENU_PATH),
    },
    methods: { Activate: { in: { x: 'i', y: 'i' }, handler: () => void content?.onClick() } },
    signals: { NewIcon: {} },
  });
  const menu = dbus.defineInterface({
    name: 'com.canonical.dbusmenu',
    properties: { Version: readOnly('u', () => 3), Status: readOnly('s', () => 'normal') },
    methods: {
      GetLayout: {
        in: { parentId: 'i', depth: 'i', names: 'as' },
        out: { revision: 'u', layout: MENU_NODE },
        handler: () => {
          // A node is id, properties and children, so `[1, { label }]` becomes `[1, { label },
          // []]`. The signature `av` wants each child inside a variant.
          const children = listEntries().map((entry) => new dbus.Variant(MENU_NODE, [...entry, []]));
          return { revision, layout: [0, { 'children-display': 'submenu' }, children] };
        },
      },
      GetGroupProperties: {
        in: { ids: 'ai', names: 'as' },
        out: { properties: 'a(ia{sv})' },
        handler: listEntries,
      },
      AboutToShow: { in: { id: 'i' }, out: { needsUpdate: 'b' }, handler: () => false },
      Event: {
        in: { id: 'i', event: 's', data: 'v', time: 'u' },
        handler: ({ id, event }) => void click(id, event),
      },
      EventGroup: {
        in: { events: 'a(isvu)' },
        out: { unknownIds: 'ai' },
        handler: ({ events }) => {
          for (const [id, event] of events) click(id, event);
          return [];
        },
      },
    },
    signals: { LayoutUpdated: { args: { revision: 'u', parentId: 'i' } } },
  });
  // Both objects are in place before any registration, so a panel that hears of the item can read
  // it at once.
  await bus.export(ITEM_PATH, item);
  await bus.export(MENU_PATH, menu);

  async function register() {
    // A failed call resolves to false instead of rejecting, which is why callers needn't catch
    // anything.
    isVisible = await bus
      .invoke({
        destination: WATCHER,
        path: '/StatusNotifierWatcher',
        interface: WATCHER,
        member: 'RegisterStatusNotifierItem',
        signature: 's',
        body: [bus.name],
      })
      .then(
        () => true,
        () => false,
      );
  }
  // A panel can start after the app, and can be restarted.
  const ownerChange = {
    sender: 'org.freedesktop.DBus',
    interface: 'org.freedesktop.DBus',
    member: 'NameOwnerChanged',
  };
  // The signal also comes when the watcher goes away. An attempt that fails then turns `isVisible`
  // back to false.
  await onSignal(bus, ownerChange, ([owned]) => owned === WATCHER && content && register());

  return {
    isVisible: () => isVisible,
    show(newContent) {
      // Tested before the assignment below, so only the first `show` registers. The content is set
      // in the same tick, before a panel's question can be handled.
      if (!content) void register();
      content = newContent;
      item.emit.NewIcon?.();
      // The first `show` sends revision 1, and `GetLayout` then answers with 1 too. Parent 0 is
      // the root: the whole menu has changed.
      menu.emit.LayoutUpdated?.(++revision, 0);
    },
  };
}
