import { uptime } from 'node:os';
import type { HostMenuEntry } from '../../common/menu';
import { version } from '../../package.json';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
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
        get: question('store:get', (key: string) => settings.get(key)),
        set: question('store:set', (key: string, value: unknown) => settings.set(key, value)),
      },
      app: {
        getInfo: question('app:getInfo', () => ({
          version,
          isPackaged: !environment.isDev,
          /** The operating system and the processor, as Node names them. */
          platform: process.platform as string,
          arch: process.arch as string,
          dataPath: environment.userDataFolder,
        })),
        /** Monotonic milliseconds since the computer booted, sleep included: unaffected when the clock is set. */
        getUptimeMs: question('app:getUptimeMs', () => 1000 * uptime()),
        isDarkMode: question('app:isDarkMode', async () => (await window()?.prefersDark()) ?? false),
      },
      onDownloadEnd: news<DownloadEnd>(DOWNLOAD_ENDED, () => {}), // sent by `appWindow.ts`
      menu: {
        run: question('menu:run', async (entry: HostMenuEntry) => {
          const appWindow = window();
          if (appWindow) await runMenuEntry(entry, appWindow);
        }),
      },
      services: {
        list: question('services:list', listServices),
        start: question('services:start', startService),
        stop: question('services:stop', stopService),
        restart: question('services:restart', restartService),
        reportPorts: question('services:reportPorts', reportPorts),
        killPid: question('services:killPid', killPid),
      },
    },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
