import { join } from 'node:path';
import type { ConvertedEncChart, EncProgress } from '../../common/encCharts';
import { ENC_OBJECTS_PATH } from '../../common/encObjects';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
import { plainText } from '../loopbackServer';
import { ChartConversions } from './enc/chartConversions';
import { hasGdal } from './enc/gdal';
import { tileServerOf } from './tiles/tileServerOf';

/** Converts electronic chart cells (S-57) into charts of vector tiles, and manages these. */
export const service = (host: Host) => {
  const folder = join(host.environment.userDataFolder, 'enc-charts');
  const conversions = new ChartConversions(folder, tileServerOf(host));
  return {
    runs: conversions,
    bridge: {
      enc: {
        downloadAndConvert: question(
          'enc:downloadAndConvert',
          (catalogId: string, url: string, name: string) => conversions.convert(catalogId, name, { url }),
        ),
        /** Lets the sailor choose cells and archives. Null when they choose none. */
        chooseFiles: question('enc:chooseFiles', async () => {
          const files = (await host.window()?.pickFiles('.zip,.000')) ?? [];
          return files.length > 0 ? { files, chartId: await conversions.chooseId(files) } : null;
        }),
        convertFiles: question('enc:convertFiles', conversions.convertFiles),
        /** Continues a conversion that replaces cells by older ones. */
        replaceByOlder: question('enc:replaceByOlder', (catalogId: string) =>
          conversions.replaceByOlder(catalogId),
        ),
        /** Undoes `replaceByOlder`. False when the replaced chart is already deleted. */
        takeBackNewer: question('enc:takeBackNewer', conversions.restoreReplaced),
        cancel: question('enc:cancel', conversions.cancel),
        /** The running conversions, and those whose end the page hasn't acknowledged. */
        getProgress: question('enc:getProgress', conversions.progress),
        /** Acknowledges the end of a conversion. */
        forgetEnded: question('enc:forgetEnded', (catalogId: string) =>
          conversions.acknowledgeEnd(catalogId),
        ),
        getConvertedCharts: question('enc:getConvertedCharts', conversions.list),
        deleteChart: question('enc:deleteChart', (chartId: string) => conversions.remove(chartId)),
        /** Undoes `deleteChart`. Possible until the next start of the program. */
        restoreChart: question('enc:restoreChart', (chartId: string) => conversions.restore(chartId)),
        /** Whether GDAL is installed, which reads the cells. */
        hasGdal: question('enc:hasGdal', hasGdal),
        onProgress: news<EncProgress>('enc:progress', (tell) => conversions.onProgress(tell)),
        /** Sends the whole list whenever a chart was added, replaced or removed. */
        onChartsChanged: news<ConvertedEncChart[]>('enc:chartsChanged', (tell) =>
          conversions.onChartsChange(tell),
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
