/*
 * Puts an icon with a menu into a Linux panel by exporting two objects on the session bus, one for
 * the icon and one for its menu, and then announcing the icon to the panel's watcher. The caller's
 * `show` replaces the tooltip and the menu lines and signals the change. The panel then asks for
 * the layout, and reports clicks by the number of the line, which leads back to that line's `run`.
 * The handlers share the current lines and a revision number.
 */
import { access } from 'node:fs/promises';

/** A line of the tray's menu. One without `run` is only text; one without a label is a separator. */
export interface TrayLine {
  label?: string;
  run?: () => void;
}

/**
 * Each call of `show` replaces the whole menu, so pass all lines, not just the changed ones.
 */
export interface TrayIcon {
  show(tooltip: string, lines: TrayLine[]): void;
}

/** The part of the D-Bus library that is used here. Its own types only cover the connection. */
interface Bus {
  connection: NodeJS.EventEmitter;
  exportInterface(object: object, path: string, description: object): void;
  sendSignal(path: string, name: string, member: string, signature?: string, body?: unknown[]): void;
  invoke(message: object, callback: (error: { message: string } | null) => void): void;
}
interface Library {
  default: { sessionBus(): Bus };
}

const ITEM = { path: '/StatusNotifierItem', name: 'org.kde.StatusNotifierItem' };
const MENU = { path: '/MenuBar', name: 'com.canonical.dbusmenu' };
/**
 * The watcher belongs to the desktop and is only called here; the item and the menu above are
 * served by this program.
 */
const WATCHER = { path: '/StatusNotifierWatcher', name: 'org.kde.StatusNotifierWatcher' };

/**
 * Shows an icon in the panel of a Linux desktop, by the StatusNotifierItem protocol: the panel reads the icon and its menu over
 * the session bus. Null on systems without such a panel.
 */
export async function openTrayIcon(iconFile: string): Promise<TrayIcon | null> {
  if (process.platform !== 'linux' || !process.env.DBUS_SESSION_BUS_ADDRESS) return null;
  try {
    await access(iconFile);
    // Loaded only here, so that other systems never need the library.
    const { default: dbus } = (await import('@homebridge/dbus-native')) as unknown as Library;
    const bus = dbus.sessionBus();
    // Exported before registering, because the panel may read the item as soon as it learns of it.
    const tray = exportTray(bus, iconFile);
    await register(bus);
    return tray;
  } catch {
    // No icon file, no bus or no watcher: the host runs on without an icon.
    return null;
  }
}

/**
 * Resolves when the watcher has answered, and rejects when it returns an error or the connection
 * fails.
 */
function register(bus: Bus): Promise<void> {
  const { path, name } = WATCHER;
  const message = { destination: name, path, interface: name, member: 'RegisterStatusNotifierItem' };
  return new Promise((resolve, reject) => {
    bus.connection.on('error', reject); // never removed: an error at the end of the session must not crash the host
    bus.invoke({ ...message, signature: 's', body: [ITEM.path] }, (error) =>
      error ? reject(new Error(error.message)) : resolve(),
    );
  });
}

/** Puts the icon and its menu on the bus. */
function exportTray(bus: Bus, iconFile: string): TrayIcon {
  const item = {
    Category: 'ApplicationStatus',
    Id: 'brivanta',
    Title: 'Brivanta',
    Status: 'Active',
    WindowId: 0,
    IconName: iconFile,
    IconThemePath: '',
    IconPixmap: [],
    OverlayIconName: '',
    OverlayIconPixmap: [],
    AttentionIconName: '',
    AttentionIconPixmap: [],
    AttentionMovieName: '',
    ToolTip: ['', [], 'Brivanta', ''],
    ItemIsMenu: true,
    Menu: MENU.path,
    // The panel may call these four, but `ItemIsMenu` tells it that the item offers just its menu.
    Activate() {},
    SecondaryActivate() {},
    ContextMenu() {},
    Scroll() {},
  };
  let lines: TrayLine[] = [];
  // Grows with each `show`, so that the panel can tell a new layout from an old one: the first
  // call announces 2.
  let revision = 1;
  // Properties are pairs of a name and a variant, which is itself a type and a value: "a_b"
  // becomes ['label', ['s', 'a__b']].
  const properties = ({ label, run }: TrayLine) =>
    label === undefined
      ? [['type', ['s', 'separator']]]
      : [
          ['label', ['s', label.replaceAll('_', '__')]], // a single underscore underlines the next letter
          ['enabled', ['b', !!run]],
        ];
  // Ids start at 1 because 0 is the menu's root: id 3 is `lines[2]`. An unknown id, as from a menu
  // that has since become shorter, gives an empty line, which does nothing when clicked.
  const lineOf = (id: number) => lines[id - 1] ?? {};
  const onEvent = (id: number, event: string) => {
    if (event === 'clicked') lineOf(id).run?.();
  };
  const menu = {
    Version: 3,
    TextDirection: 'ltr',
    Status: 'normal',
    IconThemePath: [],
    // The menu is flat: the root has all lines as children, and a line has none. Each child is a
    // variant, so it carries its own type.
    GetLayout(parent: number) {
      if (parent !== 0) return [revision, [parent, properties(lineOf(parent)), []]];
      const children = lines.map((line, i) => ['(ia{sv}av)', [i + 1, properties(line), []]]);
      return [revision, [0, [['children-display', ['s', 'submenu']]], children]];
    },
    // An empty list of ids asks for all lines.
    GetGroupProperties: (ids: number[]) =>
      (ids.length ? ids : lines.map((_, i) => i + 1)).map((id) => [id, properties(lineOf(id))]),
    GetProperty: (id: number, name: string) =>
      properties(lineOf(id)).find(([property]) => property === name)?.[1] ?? ['s', ''],
    Event: onEvent,
    // The reply lists the ids that weren't found; none are reported.
    EventGroup(events: [number, string][]) {
      for (const [id, event] of events) onEvent(id, event);
      return [];
    },
    // False means that the panel needn't fetch the layout again before it opens the menu.
    AboutToShow: () => false,
    AboutToShowGroup: () => [[], []],
  };
  bus.exportInterface(item, ITEM.path, ITEM_DESCRIPTION);
  bus.exportInterface(menu, MENU.path, MENU_DESCRIPTION);
  return {
    // The new state is set before the signals go out, since the panel reads it in response. The 0
    // names the root: the whole menu has changed.
    show(tooltip, newLines) {
      lines = newLines;
      revision++;
      item.ToolTip = ['', [], tooltip, ''];
      bus.sendSignal(ITEM.path, ITEM.name, 'NewToolTip');
      bus.sendSignal(MENU.path, MENU.name, 'LayoutUpdated', 'ui', [revision, 0]);
    },
  };
}

/**
 * D-Bus types of the item: the arguments and result of each method, and the type of each property.
 * A property added to `item` needs its type here too.
 */
const ITEM_DESCRIPTION = {
  name: ITEM.name,
  methods: {
    Activate: ['ii', ''],
    SecondaryActivate: ['ii', ''],
    ContextMenu: ['ii', ''],
    Scroll: ['is', ''],
  },
  signals: { NewToolTip: [''], NewIcon: [''], NewStatus: ['s'] },
  properties: {
    Category: 's',
    Id: 's',
    Title: 's',
    Status: 's',
    WindowId: 'i',
    IconName: 's',
    IconThemePath: 's',
    IconPixmap: 'a(iiay)',
    OverlayIconName: 's',
    OverlayIconPixmap: 'a(iiay)',
    AttentionIconName: 's',
    AttentionIconPixmap: 'a(iiay)',
    AttentionMovieName: 's',
    ToolTip: '(sa(iiay)ss)',
    ItemIsMenu: 'b',
    Menu: 'o',
  },
};

/**
 * The types must fit what the handlers in `exportTray` take and return: "a(ia{sv})" is a list of
 * ids, each with its properties.
 */
const MENU_DESCRIPTION = {
  name: MENU.name,
  methods: {
    GetLayout: ['iias', 'u(ia{sv}av)'],
    GetGroupProperties: ['aias', 'a(ia{sv})'],
    GetProperty: ['is', 'v'],
    Event: ['isvu', ''],
    EventGroup: ['a(isvu)', 'ai'],
    AboutToShow: ['i', 'b'],
    AboutToShowGroup: ['ai', 'aiai'],
  },
  signals: { LayoutUpdated: ['ui'], ItemsPropertiesUpdated: ['a(ia{sv})a(ias)'] },
  properties: { Version: 'u', TextDirection: 's', Status: 's', IconThemePath: 'as' },
};
