import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import * as v from 'valibot';
import { BRIDGE } from '../common/desktopBridge';
import { FILE_RELAY_PATH } from '../common/fileRelay';
import { PYPILOT_RELAY_PATH } from '../common/pypilotRelay';
import type { Service } from '../common/services';
import { registerIpcHandlers } from './channels';
import { readEnvironment } from './environment';
import { relayFile } from './fileRelay';
import { PageManager } from './pageManager';
import { type AppWindow, openAppWindow } from './platform/appWindow';
import { findBrowser } from './platform/findBrowser.mjs';
import { relayPypilot } from './pypilotRelay';
import { readServices } from './services';
import { SignalKDiscoveryManager } from './signalKDiscovery';
import { laterStarts, showRunningInstance } from './singleInstance';
import { FIRST_BOUNDS, openSettings, type WindowBounds } from './store';

const environment = readEnvironment();
const { userDataFolder } = environment;

await mkdir(userDataFolder, { recursive: true });
const settings = await openSettings(userDataFolder);
const services = await readServices(environment.servicesFile);
const page = new PageManager({
  port: environment.pagePort,
  folder: environment.isDev ? null : join(environment.applicationFolder, 'dist/page'),
  services,
  routes: { [FILE_RELAY_PATH]: relayFile, ...laterStarts(userDataFolder, () => void mainWindow?.show()) },
  upgrades: { [PYPILOT_RELAY_PATH]: relayPypilot },
});

let mainWindow: AppWindow | null = null;
const signalKDiscovery = new SignalKDiscoveryManager();
const proxyPort: number | null = null;
let quitting = false;

// A later start only brings the window forward.
if (!(await showRunningInstance(environment.pagePort, userDataFolder))) await start();

async function start(): Promise<void> {
  await page.start();
  if (page.getStatus().state !== 'running') {
    const port = environment.pagePort;
    console.error(
      `Brivanta can't start without port ${port}, to which everything belongs that you save in it.`,
    );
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

async function onReady(): Promise<void> {
  const answer = registerIpcHandlers({
    environment,
    settings,
    mainWindow: () => mainWindow,
    proxyPort: () => proxyPort,
    signalKDiscovery,
  });
  await createWindow(answer);
  signalKDiscovery.onServersChanged((servers) => mainWindow?.send('signalk-discovery:changed', servers));
  signalKDiscovery.start();
}

/** Without a window the page is served all the same, for any browser. */
async function createWindow(answer: ReturnType<typeof registerIpcHandlers>): Promise<void> {
  const origin = `http://brivanta.localhost:${page.getStatus().port}`;
  const browser = findBrowser();
  const hasDisplay = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  try {
    if (!browser) throw new Error('Chromium, Chrome or Edge is needed for it');
    if (!environment.headless && !hasDisplay) throw new Error('there is no display');
    mainWindow = await openAppWindow({
      browser,
      profileFolder: join(userDataFolder, 'window'),
      headless: environment.headless,
      bounds: savedBounds(),
      origin,
      bridge: BRIDGE,
      answer,
      referer: refererRule(services.osmTiles),
      boundsChanged: (bounds) => {
        settings.set('windowBounds', bounds).catch((error: Error) => {
          console.error(`[main] The window's place can't be saved: ${error.message}`);
        });
      },
    });
  } catch (error) {
    console.log(`No window: ${(error as Error).message}. Brivanta is at ${origin}`);
    return;
  }
  void mainWindow.closed.then(() => quit());
}

function savedBounds(): WindowBounds {
  const Pixels = v.pipe(v.number(), v.integer());
  const Bounds = v.object({ x: v.optional(Pixels), y: v.optional(Pixels), width: Pixels, height: Pixels });
  const saved = v.safeParse(Bounds, settings.get('windowBounds'));
  return saved.success ? saved.output : FIRST_BOUNDS;
}

/** For the tile host itself and everything below it. */
function refererRule({ url, referer }: Service) {
  const [, scheme, host] = /^(https?):\/\/([^/]+)/.exec(url) ?? [];
  if (!referer || !host) return undefined;
  return { patterns: [`${scheme}://${host}/*`, `${scheme}://*.${host}/*`], value: referer };
}

async function quit(): Promise<void> {
  if (quitting) return;
  quitting = true;
  await onBeforeQuit();
  process.exit();
}

/** Ends everything that the host has started, and waits until it is gone. */
async function onBeforeQuit(): Promise<void> {
  signalKDiscovery.stop();
  await mainWindow?.close();
  await page.stop();
}
