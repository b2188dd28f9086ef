/*
 * Runs the real tray code against a private D-Bus session bus, with the test itself in the role of
 * the desktop panel. The setup publishes a watcher object; when the tray registers there, its bus
 * name lands in `item`, and `ask` sends the later calls to that name. The test then reads
 * properties and menu as a panel would, and clicks an entry. Without `dbus-daemon` the setup ends
 * early and the test is skipped.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { createTray, updateTrayStatus } from './tray';

type Call = (member: string, signature: string, body: unknown[]) => Promise<unknown[]>;

const WATCHER = 'org.kde.StatusNotifierWatcher';
let daemon: ChildProcess | null = null;
let item: { service: string; path: string } | null = null;
let panel: {
  invoke(message: object, callback: (error: { message: string } | null, ...results: unknown[]) => void): void;
  invokeDbus(message: object, callback: () => void): void;
  exportInterface(object: object, path: string, description: object): void;
  connection: { end(): void };
};

/** Simulates the panel of a Linux desktop, on a separate session bus. */
beforeAll(async () => {
  daemon = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  // A failed spawn emits 'error', which would be thrown as an uncaught exception if nothing
  // listened.
  daemon.on('error', () => {});
  if (!daemon.stdout || !daemon.pid) return;
  const [address] = await once(daemon.stdout, 'data');
  // Has to come before `sessionBus()`, which gets no address as an argument, and before the tray
  // is created. The daemon ends the printed address with a newline, hence the trim.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', String(address).trim());
  const library = (await import('@homebridge/dbus-native')) as unknown as {
    default: { sessionBus(): typeof panel };
  };
  panel = library.default.sessionBus();
  const watcher = {
    RegisterStatusNotifierItem(path: string, { sender }: { sender: string }) {
      item = { service: sender, path };
    },
  };
  const methods = { RegisterStatusNotifierItem: ['s', ''] };
  panel.exportInterface(watcher, '/StatusNotifierWatcher', { name: WATCHER, methods });
  // The name is requested after the export, so whoever finds the name on the bus finds the object
  // too.
  await new Promise<void>((resolve) =>
    panel.invokeDbus({ member: 'RequestName', signature: 'su', body: [WATCHER, 0] }, resolve),
  );
});
afterAll(() => {
  // `panel` is still undefined here if the setup returned early, although its type doesn't say so.
  panel?.connection.end();
  daemon?.kill();
});

const ask = (path: string, name: string, member: string, signature: string, body: unknown[]) =>
  new Promise<unknown[]>((resolve, reject) =>
    panel.invoke(
      { destination: item?.service, path, interface: name, member, signature, body },
      (error, ...results) => (error ? reject(new Error(error.message)) : resolve(results)),
    ),
  );
const menu: Call = (member, signature, body) =>
  ask('/MenuBar', 'com.canonical.dbusmenu', member, signature, body);

/** All texts in a D-Bus response, at any depth. */
const textsIn = (results: unknown): string[] =>
  Array.isArray(results) ? results.flatMap(textsIn) : typeof results === 'string' ? [results] : [];

test('the panel shows the state of the language model, and its menu opens the window', async ({ skip }) => {
  if (!daemon?.pid) skip('dbus-daemon is not installed');
  const actions = { showWindow: vi.fn(), quit: vi.fn() };
  updateTrayStatus('running'); // the model can start before the tray exists
  await createTray(join(import.meta.dirname, '../resources/tray-icon.png'), actions);
  const propertiesOf = () =>
    ask('/StatusNotifierItem', 'org.freedesktop.DBus.Properties', 'GetAll', 's', [
      'org.kde.StatusNotifierItem',
    ]);
  // The initial state is 'stopped', so "Active" proves that `createTray` shows the state stored
  // before it ran.
  expect(textsIn(await propertiesOf())).toContainEqual(expect.stringMatching(/^Brivanta — (AI|IA ): Active/));
  updateTrayStatus('downloading');
  const properties = await propertiesOf();
  const state = expect.stringMatching(/^(AI: Downloading|IA : Téléchargement)…$/);
  expect(textsIn(properties)).toContainEqual(expect.stringMatching(/^Brivanta — (AI: Down|IA : Téléch)/));
  // Asks for the layout from the root (0), at all depths (-1) and with all properties (empty
  // list).
  const layout = textsIn(await menu('GetLayout', 'iias', [0, -1, []]));
  // The filter drops the other strings of the response, such as property names, and keeps the
  // labels in menu order.
  expect(layout.filter((text) => /^(Brivanta|AI|IA|Open|Ouvrir|Quit)/.test(text))).toEqual([
    'Brivanta',
    state,
    expect.stringMatching(/^(Open|Ouvrir) Brivanta$/),
    expect.stringMatching(/^Quit/),
  ]);
  await menu('Event', 'isvu', [5, 'clicked', ['s', ''], 0]); // the fifth entry, "Open Brivanta"
  expect([actions.showWindow.mock.calls.length, actions.quit.mock.calls.length]).toEqual([1, 0]);
});
