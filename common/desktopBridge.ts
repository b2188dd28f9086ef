import type { ChartFolderScanResult, MbtilesChartMeta, MountedChart, TileServerStatus } from './mbtiles';
import type { HostMenuEntry } from './menu';
import type { ListedService, PortReport, ServiceActionResult } from './servicesRegistry';
import type { SignalKServerInfo } from './signalKServer';

export interface DesktopAppInfo {
  version: string;
  isPackaged: boolean;
  /** The operating system and the processor, as Node names them. */
  platform: string;
  arch: string;
  /** Where the host keeps its files. */
  dataPath: string;
}

/** What the page may ask of the host: each channel with its arguments and its answer. */
export interface RequestChannels {
  'store:get': (key: string) => unknown;
  'store:set': (key: string, value: unknown) => void;
  'app:getInfo': () => DesktopAppInfo;
  'app:isDarkMode': () => boolean;
  'menu:run': (entry: HostMenuEntry) => void;
  /** Null while no caching proxy listens: then the public addresses serve. */
  'proxy:getPort': () => number | null;
  'signalk-discovery:getServers': () => SignalKServerInfo[];
  /** Searches anew, from an empty list. */
  'signalk-discovery:refresh': () => SignalKServerInfo[];
  'tileServer:status': () => TileServerStatus;
  /** Where the tiles of linked charts are served. */
  'tileServer:getEndpoint': () => string;
  'tileServer:mountChart': (filePath: string) => MbtilesChartMeta | null;
  /** The file stays where it is. */
  'tileServer:unmountChart': (chartId: string) => void;
  'tileServer:getMountedCharts': () => MbtilesChartMeta[];
  /** Lets the sailor choose a folder, and links every chart below it. */
  'tileServer:scanFolder': () => ChartFolderScanResult;
  /** One answer for each path: null for a file that is missing or no chart. */
  'tileServer:remountCharts': (filePaths: string[]) => (MountedChart | null)[];
  'services:list': () => ListedService[];
  'services:start': (id: string) => ServiceActionResult;
  'services:stop': (id: string) => ServiceActionResult;
  'services:restart': (id: string) => ServiceActionResult;
  'services:reportPorts': () => PortReport[];
  'services:killPid': (pid: number, signal?: string) => ServiceActionResult;
}

/** What the host tells the page of its own accord: each event with what it carries. */
export interface HostEvents {
  /** All servers, whenever one was found or lost. */
  'signalk-discovery:changed': SignalKServerInfo[];
  'tileServer:statusChanged': TileServerStatus;
}

/**
 * The bridge, member by member, with the channel or event behind each. A member whose name begins with "on" takes a
 * listener; every other one asks. The bridge on the page is built from this table, and nothing else can be reached.
 */
export const BRIDGE = {
  store: { get: 'store:get', set: 'store:set' },
  app: { getInfo: 'app:getInfo', isDarkMode: 'app:isDarkMode' },
  menu: { run: 'menu:run' },
  tileServer: {
    getStatus: 'tileServer:status',
    getEndpoint: 'tileServer:getEndpoint',
    mountChart: 'tileServer:mountChart',
    unmountChart: 'tileServer:unmountChart',
    getMountedCharts: 'tileServer:getMountedCharts',
    scanFolder: 'tileServer:scanFolder',
    remountCharts: 'tileServer:remountCharts',
    onStatusChanged: 'tileServer:statusChanged',
  },
  signalkDiscovery: {
    getServers: 'signalk-discovery:getServers',
    refresh: 'signalk-discovery:refresh',
    onServersChanged: 'signalk-discovery:changed',
  },
  services: {
    list: 'services:list',
    start: 'services:start',
    stop: 'services:stop',
    restart: 'services:restart',
    reportPorts: 'services:reportPorts',
    killPid: 'services:killPid',
  },
  isDesktop: true,
  getProxyPort: 'proxy:getPort',
} as const;

type Member<T> = T extends keyof RequestChannels
  ? (...args: Parameters<RequestChannels[T]>) => Promise<Awaited<ReturnType<RequestChannels[T]>>>
  : T extends keyof HostEvents
    ? (listener: (payload: HostEvents[T]) => void) => () => void
    : T extends object
      ? { readonly [Name in keyof T]: Member<T[Name]> }
      : T;

/** The page's only way to the host, found as `desktopBridge` on the window. */
export type DesktopBridge = Member<typeof BRIDGE>;
