import { once } from 'node:events';
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { readEnvironment } from './environment';
import { ignoreOutputErrors } from './ignoreOutputErrors.mjs';
import { inSystemLanguage } from './inSystemLanguage.mjs';
import { createServices, listServicesInPanel, startServices, stopServices } from './localServices';
import { createWindow } from './mainWindow';
import { readServices } from './outsideServices';
import { connectPage } from './pageBridge';
import { PageManager } from './pageManager';
import type { AppWindow } from './platform/appWindow';
import { howToFreePort, whoHoldsPort } from './ports';
import { restartPacer } from './restartPacer.mjs';
import { showRunningInstance, showWindowRoute } from './singleInstance';
import { openSettings } from './store';
import { createTray } from './tray';
import { replaceDeadLauncher, tellLauncher } from './updates/tellLauncher';
import { createWatches } from './watches';
import { watchHeartbeat } from './watchHeartbeat';

// The start of the desktop program: serves the page, starts the services and opens the window.

ignoreOutputErrors();
const environment = readEnvironment();
const { userDataFolder, pagePort } = environment;

await mkdir(userDataFolder, { recursive: true });
const settings = await openSettings(userDataFolder);
const outsideServices = await readServices(environment.servicesFile);

/** Null before the window opens, while a lost one is replaced, and if none can be opened. */
let mainWindow: AppWindow | null = null;
const heartbeat = watchHeartbeat(userDataFolder);
const { diedAt } = environment;
const watches = createWatches(diedAt ?? (await heartbeat.lastBeatMs()), heartbeat, diedAt !== null);
const host = { environment, settings, outsideServices, window: () => mainWindow, watches };
const services = createServices(host);
const page = new PageManager({
  port: pagePort,
  folder: environment.isDev ? null : environment.pageFolder,
  services: outsideServices,
  routes: Object.assign(showWindowRoute(userDataFolder, showWindow), ...services.map(({ routes }) => routes)),
  upgrades: Object.assign({}, ...services.map(({ upgrades }) => upgrades)),
});
let isQuitting = false;
const pacer = restartPacer();
/** Aborted when the user asks for the window, so that a crashed one is reopened without a pause. */
let showRequest = new AbortController();

// If the program is running already, this brings its window to the front, and this process ends.
if (await showRunningInstance(pagePort, userDataFolder)) await tellLauncher('undecided');
else await start();

async function start(): Promise<void> {
  await page.start();
  if (page.getStatus().state !== 'running') {
    console.error(
      inSystemLanguage(
        `Brivanta can't start without port ${pagePort}: your saved data are tied to that port.`,
        `Brivanta ne peut pas démarrer sans le port ${pagePort} : vos données enregistrées y sont liées.`,
      ),
    );
    console.error(await whoHoldsPort(pagePort));
    if (process.platform === 'win32') console.error(howToFreePort(pagePort));
    process.exitCode = 1;
    await tellLauncher('undecided'); // no version can start without the port, so an update isn't rolled back
    return;
  }
  // An error in one service must not end the program: the sailor's alarms run in its window.
  for (const event of ['uncaughtException', 'unhandledRejection']) {
    process.on(event, (error) => console.error('[main] Uncaught error:', error));
  }
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => void quit());
  replaceDeadLauncher();
  await onReady();
}

async function onReady(): Promise<void> {
  const bridge = connectPage(services, host);
  listServicesInPanel(services);
  await startServices(services.filter(({ beforeWindow }) => beforeWindow));
  const openWindow = () =>
    createWindow({
      environment,
      settings,
      services: outsideServices,
      ...bridge,
      async crashed() {
        watches.interrupt();
        await pacer.wait(showRequest.signal, watches.areOn());
      },
      isWatching: watches.areOn,
      hung: watches.interrupt,
    });
  mainWindow = await openWindow();
  void keepWindow(openWindow);
  const icon = join(environment.applicationFolder, 'resources/tray-icon.png');
  void createTray(icon, { showWindow, quit: quitWhenAllowed });
  void startServices(services.filter(({ beforeWindow }) => !beforeWindow));
}

/**
 * Quits when the user has closed the window, or reopens it if a watch was on or it has crashed. If no window can be opened, tries
 * again during a watch. Otherwise the program ends with its last window, or waits until the user asks for the first.
 */
async function keepWindow(openWindow: () => Promise<AppWindow | null>): Promise<void> {
  for (;;) {
    const hadWindow = mainWindow !== null;
    if (mainWindow) {
      void tellLauncher('opened');
      const end = await mainWindow.closed;
      if (isQuitting) return;
      if (!watches.needWindowAfter(end)) return quit();
      await mainWindow.close(); // the browser may still run without its window
      mainWindow = null;
      if (end === 'crashed') await pacer.wait(showRequest.signal, watches.areOn());
    } else if (watches.areOn()) await pacer.wait(showRequest.signal);
    else await once(showRequest.signal, 'abort');
    mainWindow = await openWindow();
    if (hadWindow && !mainWindow && !watches.areOn()) return quit(); // the user has logged out, for example
  }
}

/** Brings the window to the front, or reopens a lost one at once. A second start of the program does this too. */
function showWindow(): void {
  showRequest.abort();
  showRequest = new AbortController();
  void mainWindow?.show();
}

/** Quits, unless a watch is on: then the page asks the sailor first. */
function quitWhenAllowed(): void {
  if (watches.mayEnd()) void quit();
  else showWindow();
}

/** Stops everything that the host has started. */
async function onBeforeQuit(): Promise<void> {
  await mainWindow?.close();
  await stopServices(services);
  await page.stop();
}

async function quit(): Promise<void> {
  if (isQuitting) return;
  isQuitting = true;
  await tellLauncher('idle');
  await onBeforeQuit();
  await heartbeat.remove(); // last, because the page may report its watches until it has closed
  process.exit();
}
