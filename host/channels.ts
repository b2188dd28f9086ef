/*
 * Maps each channel that the page can call to the host object that answers it.
 * `registerIpcHandlers` builds the table once from `Holders` and returns a dispatcher, which takes
 * a channel name and an argument list, looks up the handler and passes on its result. The window
 * and the proxy port are looked up anew at each call, since either may be null at one moment and
 * set at another.
 */
import type { RequestChannels } from '../common/desktopBridge';
import { version } from '../package.json';
import { linkChartsIn } from './chartFolder';
import type { Environment } from './environment';
import { runMenuEntry } from './menu';
import type { AppWindow } from './platform/appWindow';
import {
  killPid,
  listServices,
  reportPorts,
  restartService,
  startService,
  stopService,
} from './servicesRegistry';
import type { SignalKDiscoveryManager } from './signalKDiscovery';
import type { DesktopSettings } from './store';
import type { TileServerManager } from './tileServerManager';

/**
 * A mapped type over `RequestChannels`: a channel without a handler, or with the wrong arguments
 * or result, fails to compile. Handlers may answer directly or with a promise.
 */
type Handlers = {
  [Channel in keyof RequestChannels]: (
    ...args: Parameters<RequestChannels[Channel]>
  ) => ReturnType<RequestChannels[Channel]> | Promise<ReturnType<RequestChannels[Channel]>>;
};

/** What the channels' answers come from. Functions stand for what comes later than the channels, or goes. */
export interface Holders {
  environment: Environment;
  settings: DesktopSettings;
  mainWindow(): AppWindow | null;
  proxyPort(): number | null;
  signalKDiscovery: SignalKDiscoveryManager;
  tileServer: TileServerManager;
}

/** Answers the page's questions, each on its channel. */
export function registerIpcHandlers(holders: Holders) {
  const { environment, settings, mainWindow, proxyPort, signalKDiscovery, tileServer } = holders;
  const handlers: Handlers = {
    'store:get': (key) => settings.get(key),
    'store:set': (key, value) => settings.set(key, value),
    'app:getInfo': () => ({
      version,
      isPackaged: !environment.isDev,
      platform: process.platform,
      arch: process.arch,
      dataPath: environment.userDataFolder,
    }),
    'app:isDarkMode': async () => (await mainWindow()?.prefersDark()) ?? false,
    'menu:run': async (entry) => {
      // Without a window the entry is dropped and the call still resolves.
      const window = mainWindow();
      if (window) await runMenuEntry(entry, window);
    },
    'proxy:getPort': () => proxyPort(),
    'signalk-discovery:getServers': () => signalKDiscovery.getServers(),
    'signalk-discovery:refresh': () => {
      // The answer is the list as it stands right after the start; servers found later need
      // another `getServers` call.
      signalKDiscovery.start();
      return signalKDiscovery.getServers();
    },
    'tileServer:status': () => tileServer.getStatus(),
    'tileServer:getEndpoint': () => tileServer.getEndpoint(),
    'tileServer:mountChart': (filePath) => tileServer.mountChart(filePath),
    'tileServer:unmountChart': (chartId) => tileServer.unmountChart(chartId),
    'tileServer:getMountedCharts': () => tileServer.getMountedCharts(),
    'tileServer:scanFolder': async () => {
      // No window and no chosen folder both end up as `canceled: true`.
      const folder = await mainWindow()?.pickFolder();
      return folder ? linkChartsIn(folder, tileServer) : { charts: [], canceled: true };
    },
    'tileServer:remountCharts': (filePaths) => tileServer.remountCharts(filePaths),
    'services:list': listServices,
    'services:start': startService,
    'services:stop': stopService,
    'services:restart': restartService,
    'services:reportPorts': reportPorts,
    'services:killPid': killPid,
  };
  return async (channel: string, args: unknown[]): Promise<unknown> => {
    // `hasOwn` refuses inherited names such as "toString", which a plain lookup would find. As the
    // function is async, the caller gets a rejection.
    if (!Object.hasOwn(handlers, channel)) throw new Error(`No such channel: ${channel}`);
    return (handlers as Record<string, (...args: unknown[]) => unknown>)[channel]?.(...args);
  };
}
