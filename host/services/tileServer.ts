import type { ChartFolderScanResult, TileAddress, TileServerStatus } from '../../common/mbtiles';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
import { linkChartsIn } from './tiles/chartFolder';
import { tileServerOf } from './tiles/tileServerOf';

/** Serves the tiles of the sailor's own charts, without copying their files. */
export const service = (host: Host) => {
  const server = tileServerOf(host);
  return {
    order: 100,
    runs: server,
    listed: {
      id: 'tiles',
      label: ['MBTiles server', 'Serveur MBTiles'],
      kind: 'host',
      ports: [8043],
      description: ['Serves MBTiles charts (port 8043)', 'Sert les cartes MBTiles (port 8043)'],
      autoStart: true,
    },
    bridge: {
      tileServer: {
        getStatus: question('tileServer:status', () => server.getStatus()),
        /** Resolves once the server has started. */
        getEndpoint: question('tileServer:getEndpoint', () => server.whenServing()),
        mountChart: question('tileServer:mountChart', (filePath: string) => server.mountChart(filePath)),
        /** Removes the link, not the file. */
        unmountChart: question('tileServer:unmountChart', (chartId: string) => server.unmountChart(chartId)),
        getMountedCharts: question('tileServer:getMountedCharts', () => server.getMountedCharts()),
        /** Lets the sailor choose a folder, and links every chart below it. */
        scanFolder: question('tileServer:scanFolder', async (): Promise<ChartFolderScanResult> => {
          const folder = await host.window()?.pickFolder();
          return folder ? linkChartsIn(folder, server) : { charts: [], canceled: true };
        }),
        /** Links several charts. One result for each path: null when the file is missing or not a chart. */
        remountCharts: question('tileServer:remountCharts', (filePaths: string[]) =>
          server.remountCharts(filePaths),
        ),
        closestZooms: question(
          'tileServer:closestZooms',
          (chartId: string, tiles: TileAddress[], levels: number) =>
            server.closestZooms(chartId, tiles, levels),
        ),
        onStatusChanged: news<TileServerStatus>('tileServer:statusChanged', (tell) =>
          server.onStatusChange(tell),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
