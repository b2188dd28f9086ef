import type { ChartFolderScanResult, TileAddress, TileServerStatus } from '../../common/mbtiles';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { linkChartsIn } from './tiles/chartFolder';
import { tileServerOf } from './tiles/tileServerOf';

/** Serves the tiles of the sailor's own charts, without copying their files. */
export const service = (host: Host) => {
  const server = tileServerOf(host);
  return {
    order: 100,
    lifecycle: server,
    panelEntry: {
      id: 'tiles',
      label: ['MBTiles server', 'Serveur MBTiles'],
      kind: 'host',
      ports: [8043],
      description: ['Serves MBTiles charts (port 8043)', 'Sert les cartes MBTiles (port 8043)'],
      autoStart: true,
    },
    bridge: {
      tileServer: {
        getStatus: bridgeMethod('tileServer:status', () => server.getStatus()),
        /** Resolves once the server has started. */
        getEndpoint: bridgeMethod('tileServer:getEndpoint', () => server.whenServing()),
        /** Links a chart: from now on its tiles are served from the file, wherever that lies. */
        mountChart: bridgeMethod('tileServer:mountChart', (filePath: string) => server.mountChart(filePath)),
        /** Removes the link, not the file. */
        unmountChart: bridgeMethod('tileServer:unmountChart', (chartId: string) =>
          server.unmountChart(chartId),
        ),
        getMountedCharts: bridgeMethod('tileServer:getMountedCharts', () => server.getMountedCharts()),
        /** Lets the sailor choose a folder, and links every chart below it. */
        scanFolder: bridgeMethod('tileServer:scanFolder', async (): Promise<ChartFolderScanResult> => {
          const folder = await host.window()?.pickFolder();
          return folder ? linkChartsIn(folder, server) : { charts: [], canceled: true };
        }),
        /** Links several charts. One result for each path: null when the file is missing or not a chart. */
        remountCharts: bridgeMethod('tileServer:remountCharts', (filePaths: string[]) =>
          server.remountCharts(filePaths),
        ),
        closestZooms: bridgeMethod(
          'tileServer:closestZooms',
          (chartId: string, tiles: TileAddress[], levels: number) =>
            server.closestZooms(chartId, tiles, levels),
        ),
        onStatusChanged: bridgeEvent<TileServerStatus>('tileServer:statusChanged', (emit) =>
          server.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
