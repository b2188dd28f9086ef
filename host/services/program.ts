/*
 * Hands the page a set of calls into the host: stored settings, facts about the program and the
 * computer, menu commands and control of the services. It has no lifecycle and keeps no state of
 * its own, but passes the calls on to the settings, the window or the services registry. The
 * window is looked up at the time of a call, as there may be none: dark mode then counts as false,
 * and a menu command does nothing.
 */
import { uptime } from 'node:os';
import type { HostMenuEntry } from '../../common/menu';
import { version } from '../../package.json';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { runMenuEntry } from '../menu';
import { DOWNLOAD_ENDED, type DownloadEnd } from '../platform/bridgeScript';
import {
  killPid,
  listServices,
  reportPorts,
  restartService,
  startService,
  stopService,
} from '../servicesRegistry';

/** Gives the page access to the program itself: settings, facts about it, menu and services panel. */
export const service = ({ environment, settings, window }: Host) =>
  ({
    bridge: {
      isDesktop: true,
      store: {
        get: bridgeMethod('store:get', (key: string) => settings.get(key)),
        set: bridgeMethod('store:set', (key: string, value: unknown) => settings.set(key, value)),
      },
      app: {
        getInfo: bridgeMethod('app:getInfo', () => ({
          version,
          isPackaged: !environment.isDev,
          /** The operating system and the processor, as Node names them. */
          platform: process.platform as string,
          arch: process.arch as string,
          dataPath: environment.userDataFolder,
        })),
        /** Monotonic milliseconds since the computer booted, sleep included: unaffected when the clock is set. */
        getUptimeMs: bridgeMethod('app:getUptimeMs', () => 1000 * uptime()),
        isDarkMode: bridgeMethod('app:isDarkMode', async () => (await window()?.prefersDark()) ?? false),
      },
      onDownloadEnd: bridgeEvent<DownloadEnd>(DOWNLOAD_ENDED, () => {}), // sent by `appWindow.ts`
      menu: {
        run: bridgeMethod('menu:run', async (entry: HostMenuEntry) => {
          // Looked up once and kept, so that the check and the command use the same window.
          const appWindow = window();
          if (appWindow) await runMenuEntry(entry, appWindow);
        }),
      },
      services: {
        list: bridgeMethod('services:list', listServices),
        start: bridgeMethod('services:start', startService),
        stop: bridgeMethod('services:stop', stopService),
        restart: bridgeMethod('services:restart', restartService),
        reportPorts: bridgeMethod('services:reportPorts', reportPorts),
        killPid: bridgeMethod('services:killPid', killPid),
      },
    },
  }) satisfies LocalService;

/**
 * Types only: the page's view of the bridge is derived from what the service function returns, so
 * a method added or renamed above changes there too.
 */
declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
