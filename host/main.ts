import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { FILE_RELAY_PATH } from '../common/fileRelay';
import { startApiProxy, stopApiProxy } from './apiProxy';
import { registerIpcHandlers } from './channels';
import { readEnvironment } from './environment';
import { relayFile } from './fileRelay';
import { createWindow } from './mainWindow';
import { PageManager } from './pageManager';
import type { AppWindow } from './platform/appWindow';
import { readServices } from './services';
import { laterStarts, showRunningInstance } from './singleInstance';
import { openSettings } from './store';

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
});

let mainWindow: AppWindow | null = null;
let proxyPort: number | null = null;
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
  const answer = registerIpcHandlers({
    environment,
    settings,
    mainWindow: () => mainWindow,
    proxyPort: () => proxyPort,
  });
  const port = environment.takesFreePorts ? 0 : 8082;
  proxyPort = await startApiProxy(port, { services, userDataFolder, pageOrigin: origin }); // the page asks at once
  mainWindow = await createWindow({ environment, settings, services, origin, answer });
  void mainWindow?.closed.then(quit);
}

/** Ends everything that the host has started, and waits until it is gone. */
async function onBeforeQuit(): Promise<void> {
  await mainWindow?.close();
  await stopApiProxy();
  await page.stop();
}

async function quit(): Promise<void> {
  if (quitting) return;
  quitting = true;
  await onBeforeQuit();
  process.exit();
}
