import { once } from 'node:events';
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { restartPacer } from './comeBack.mjs';
import { readEnvironment } from './environment';
import { createServices, listServicesInPanel, startServices, stopServices } from './localServices';
import { createWindow } from './mainWindow';
import { outliveOutput } from './outliveOutput.mjs';
import { readServices } from './outsideServices';
import { connectPage } from './pageBridge';
import { PageManager } from './pageManager';
import type { AppWindow } from './platform/appWindow';
import { howToFreePort } from './ports';
import { laterStarts, showRunningInstance } from './singleInstance';
import { openSettings } from './store';
import { createTray } from './tray';
import { replaceDeadLauncher, tellLauncher } from './updates/tellLauncher';
import { watchesAtStart } from './watches';
import { watchMark } from './watchMark';

outliveOutput();
const environment = readEnvironment();
const { userDataFolder, pagePort } = environment;

await mkdir(userDataFolder, { recursive: true });
const settings = await openSettings(userDataFolder);
const outsideServices = await readServices(environment.servicesFile);

let mainWindow: AppWindow | null = null;
const mark = watchMark(userDataFolder);
const watches = watchesAtStart(environment.diedAt ?? (await mark.leftAt()), mark);
const host = { environment, settings, outsideServices, window: () => mainWindow, watches };
const services = createServices(host);
const page = new PageManager({
  port: pagePort,
  folder: environment.isDev ? null : environment.pageFolder,
  services: outsideServices,
  routes: Object.assign(laterStarts(userDataFolder, showWindow), ...services.map(({ routes }) => routes)),
  upgrades: Object.assign({}, ...services.map(({ upgrades }) => upgrades)),
});
let quitting = false;
const pacer = restartPacer();
/** Aborted when somebody wants to see the window: what was lost then comes back without a pause. */
let wish = new AbortController();

// When the program runs already, its window has come to the front, and this start ends here.
if (await showRunningInstance(pagePort, userDataFolder)) await tellLauncher('undecided');
else await start();

async function start(): Promise<void> {
  await page.start();
  if (page.getStatus().state !== 'running') {
    console.error(`Brivanta can't start without port ${pagePort}: what you save in it belongs to that port.`);
    if (process.platform === 'win32') console.error(howToFreePort(pagePort));
    process.exitCode = 1;
    await tellLauncher('undecided'); // another version can't start either
    return;
  }
  // An error in one service must not end the program: alarms sound in its window.
  for (const fault of ['uncaughtException', 'unhandledRejection']) {
    process.on(fault, (error) => console.error('[main] Nobody saw to this:', error));
  }
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => void quit());
  replaceDeadLauncher();
  await onReady();
}

async function onReady(): Promise<void> {
  const page = connectPage(services, host);
  listServicesInPanel(services);
  await startServices(services.filter(({ beforeWindow }) => beforeWindow));
  const openWindow = () =>
    createWindow({
      environment,
      settings,
      services: outsideServices,
      ...page,
      async crashed() {
        watches.interrupt();
        await pacer.wait(wish.signal, watches.areOn());
      },
    });
  mainWindow = await openWindow();
  void keepWindow(openWindow);
  const icon = join(environment.applicationFolder, 'resources/tray-icon.png');
  void createTray(icon, { showWindow, quit: quitWhenAllowed });
  void startServices(services.filter(({ beforeWindow }) => !beforeWindow));
}

/**
 * The program ends with its window, unless that keeps a watch: then it comes back. Where no window opened at the start, the
 * program waits until somebody wants one.
 */
async function keepWindow(openWindow: () => Promise<AppWindow | null>): Promise<void> {
  for (;;) {
    if (mainWindow) {
      void tellLauncher('opened');
      const end = await mainWindow.closed;
      if (quitting) return;
      if (!watches.needWindowAfter(end)) return quit();
      await mainWindow.close(); // a browser without its window may still run
      mainWindow = null;
      if (end === 'by death') await pacer.wait(wish.signal);
    } else if (watches.areOn()) await pacer.wait(wish.signal);
    else await once(wish.signal, 'abort');
    mainWindow = await openWindow();
  }
}

/** For a second start too: whoever wants to see a lost window doesn't wait for the next try. */
function showWindow(): void {
  wish.abort();
  wish = new AbortController();
  void mainWindow?.show();
}

function quitWhenAllowed(): void {
  if (watches.mayEnd()) void quit();
  else showWindow();
}

/** Ends everything that the host has started, and waits until it is gone. */
async function onBeforeQuit(): Promise<void> {
  await mainWindow?.close();
  await stopServices(services);
  await page.stop();
}

async function quit(): Promise<void> {
  if (quitting) return;
  quitting = true;
  await tellLauncher('idle');
  await onBeforeQuit();
  await mark.remove(); // after the page's last word
  process.exit();
}
