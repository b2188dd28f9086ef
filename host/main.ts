import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { FILE_RELAY_PATH } from '../common/fileRelay';
import { PYPILOT_RELAY_PATH } from '../common/pypilotRelay';
import { startApiProxy, stopApiProxy } from './apiProxy';
import { registerIpcHandlers } from './channels';
import { readEnvironment } from './environment';
import { relayFile } from './fileRelay';
import { createWindow } from './mainWindow';
import { PageManager } from './pageManager';
import type { AppWindow } from './platform/appWindow';
import { relayPypilot } from './pypilotRelay';
import { readServices } from './services';
import { SignalKDiscoveryManager } from './signalKDiscovery';
import { laterStarts, showRunningInstance } from './singleInstance';
import { openSettings } from './store';
import { registerTileServer, TileServerManager } from './tileServerManager';
import { createTray } from './tray';

const environment = readEnvironment();
const { userDataFolder, pagePort } = environment;

await mkdir(userDataFolder, { recursive: true });
const settings = await openSettings(userDataFolder);
const services = await readServices(environment.servicesFile);
const page = new PageManager({
  port: pagePort,
  folder: environment.isDev ? null : join(environment.applicationFolder, 'dist/page'),
  services,
  routes: { [FILE_RELAY_PATH]: relayFile, ...laterStarts(userDataFolder, () => void mainWindow?.show()) },
  upgrades: { [PYPILOT_RELAY_PATH]: relayPypilot },
});

let mainWindow: AppWindow | null = null;
const signalKDiscovery = new SignalKDiscoveryManager();
let proxyPort: number | null = null;
let tileServer: TileServerManager | null = null;
let quitting = false;

// A later start only brings the window forward.
if (!(await showRunningInstance(pagePort, userDataFolder))) await start();

async function start(): Promise<void> {
  await page.start();
  if (page.getStatus().state !== 'running') {
    console.error(`Brivanta can't start without port ${pagePort}: what you save in it belongs to that port.`);
    process.exitCode = 1;
    return;
  }
  // A fault in one service must not take the window away, with the alarms that sound there.
  for (const fault of ['uncaughtException', 'unhandledRejection']) {
    process.on(fault, (error) => console.error('[main] Nobody saw to this:', error));
  }
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => void quit());
  await onReady();
}

/** The steps of the start, in their order. One that takes long is begun here and not waited for. */
async function onReady(): Promise<void> {
  const origin = `http://brivanta.localhost:${page.getStatus().port}`;
  tileServer = new TileServerManager({
    port: environment.takesFreePorts ? 0 : 8043,
    pageOrigin: origin,
    settings,
  });
  const answer = registerIpcHandlers({
    environment,
    settings,
    mainWindow: () => mainWindow,
    proxyPort: () => proxyPort,
    signalKDiscovery,
    tileServer,
  });
  const port = environment.takesFreePorts ? 0 : 8082;
  proxyPort = await startApiProxy(port, { services, userDataFolder, pageOrigin: origin }); // the page asks at once
  mainWindow = await createWindow({ environment, settings, services, origin, answer });
  void mainWindow?.closed.then(quit);
  const icon = join(environment.applicationFolder, 'resources/tray-icon.png');
  void createTray(icon, { showWindow: () => void mainWindow?.show(), quit: () => void quit() });
  tileServer.onStatusChange((status) => mainWindow?.send('tileServer:statusChanged', status));
  registerTileServer(tileServer);
  void tileServer.start();
  signalKDiscovery.onServersChanged((servers) => mainWindow?.send('signalk-discovery:changed', servers));
  signalKDiscovery.start();
}

/** Ends everything that the host has started, and waits until it is gone. */
async function onBeforeQuit(): Promise<void> {
  signalKDiscovery.stop();
  await mainWindow?.close();
  await tileServer?.stop();
  await stopApiProxy();
  await page.stop();
}

async function quit(): Promise<void> {
  if (quitting) return;
  quitting = true;
  await onBeforeQuit();
  process.exit();
}
