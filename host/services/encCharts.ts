import { join } from 'node:path';
import type { ConvertedEncChart, EncProgress } from '../../common/encCharts';
import { ENC_OBJECTS_PATH } from '../../common/encObjects';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { plainText } from '../loopbackServer';
import { ChartConversions } from './enc/chartConversions';
import { hasGdal } from './enc/gdal';
import { tileServerOf } from './tiles/tileServerOf';

/** Converts electronic chart cells (S-57) into charts of vector tiles, and manages these. */
export const service = (host: Host) => {
  const folder = join(host.environment.userDataFolder, 'enc-charts');
  const conversions = new ChartConversions(folder, tileServerOf(host));
  return {
    lifecycle: conversions,
    bridge: {
      enc: {
        downloadAndConvert: bridgeMethod(
          'enc:downloadAndConvert',
          (catalogId: string, url: string, name: string) => conversions.convert(catalogId, name, { url }),
        ),
        /** Lets the sailor choose cells and archives. Null when they choose none. */
        chooseFiles: bridgeMethod('enc:chooseFiles', async () => {
          const files = (await host.window()?.pickFiles('.zip,.000')) ?? [];
          return files.length > 0 ? { files, chartId: await conversions.chooseId(files) } : null;
        }),
        convertFiles: bridgeMethod('enc:convertFiles', conversions.convertFiles),
        /** Repeats a conversion that stopped because it would replace cells by older ones. Called when the sailor agrees. */
        replaceByOlder: bridgeMethod('enc:replaceByOlder', (catalogId: string) =>
          conversions.replaceByOlder(catalogId),
        ),
        /** Undoes `replaceByOlder`. False when the replaced chart is already deleted. */
        takeBackNewer: bridgeMethod('enc:takeBackNewer', conversions.restoreReplaced),
        cancel: bridgeMethod('enc:cancel', conversions.cancel),
        /** The running conversions, and those whose end the page hasn't acknowledged. */
        getProgress: bridgeMethod('enc:getProgress', conversions.progress),
        /** Acknowledges the end of a conversion. */
        forgetEnded: bridgeMethod('enc:forgetEnded', (catalogId: string) =>
          conversions.acknowledgeEnd(catalogId),
        ),
        getConvertedCharts: bridgeMethod('enc:getConvertedCharts', conversions.list),
        deleteChart: bridgeMethod('enc:deleteChart', (chartId: string) => conversions.remove(chartId)),
        /** Undoes `deleteChart`. Possible until the next start of the program. */
        restoreChart: bridgeMethod('enc:restoreChart', (chartId: string) => conversions.restore(chartId)),
        /** Whether GDAL is installed, which reads the cells. */
        hasGdal: bridgeMethod('enc:hasGdal', hasGdal),
        onProgress: bridgeEvent<EncProgress>('enc:progress', (emit) => conversions.onProgress(emit)),
        /** Sends the whole list whenever a chart was added, replaced or removed. */
        onChartsChanged: bridgeEvent<ConvertedEncChart[]>('enc:chartsChanged', (emit) =>
          conversions.onChartsChange(emit),
        ),
      },
    },
    routes: {
      [ENC_OBJECTS_PATH]({ path }) {
        const objects = conversions.objects(decodeURIComponent(path.slice(ENC_OBJECTS_PATH.length)));
        if (!objects) return plainText(404, 'No such chart');
        const headers = { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' };
        return { status: 200, headers, body: objects };
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
