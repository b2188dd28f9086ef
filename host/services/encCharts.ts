import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { ConvertedEncChart, EncConversion, EncProgress } from '../../common/encCharts';
import { ENC_OBJECTS_PATH } from '../../common/encObjects';
import { messageOf } from '../../common/messageOf';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
import { plainText } from '../loopbackServer';
import { ConvertedCharts, chartIdFor, isPlain } from './enc/convertedCharts';
import {
  CANCELLED,
  type CellSource,
  cellsIn,
  deleteLeftWork,
  encPipelines,
  OlderCells,
} from './enc/encPipeline';
import { hasGdal } from './enc/gdal';
import { tileServerOf } from './tiles/tileServerOf';

/** Turns electronic chart cells (S-57) into charts of vector tiles, and keeps them. */
export const service = (host: Host) => {
  const server = tileServerOf(host);
  const charts = new ConvertedCharts(join(host.environment.userDataFolder, 'enc-charts'));
  let tellProgress: (progress: EncProgress) => void = () => {};
  /** How each conversion is getting on, or has ended as long as the page hasn't taken note: it may be reloading. */
  const latest = new Map<string, EncProgress>();
  const report = (progress: EncProgress) => {
    latest.set(progress.catalogId, progress);
    tellProgress(progress);
  };
  /** The cells that are being converted, by their chart's id. */
  const chosen = new Map<string, string[]>();
  let tellCharts: (list: ConvertedEncChart[]) => void = () => {};
  const workFolders = join(tmpdir(), 'enc-pipeline');
  const pipelines = encPipelines({
    chartsFolder: charts.folder,
    workFolder: join(workFolders, String(process.pid)),
    converter: join(import.meta.dirname, 'encConverter.js'),
    onProgress: report,
  });

  /** The conversions that would make cells older, until the sailor has decided. */
  const undecided = new Map<string, { name: string; source: CellSource; cells: string[] }>();

  /** `olderCells` are those that the sailor accepts to grow older. */
  async function convert(
    id: string,
    name: string,
    source: CellSource,
    olderCells?: string[],
  ): Promise<EncConversion> {
    try {
      const taken = server.getMountedCharts().find((chart) => chart.id === id);
      if (taken && taken.filePath !== charts.pathOf(id)) {
        throw new Error(`Another chart is called ${id} already: ${taken.filePath}`);
      }
      await charts.ensureFolder();
      const earlier = (await charts.list()).find((chart) => chart.id === id);
      if (olderCells) await charts.keepBeside(id);
      const days = olderCells ? [] : (earlier?.cells ?? []).map((cell) => [cell.name, cell.date] as const);
      const { chartId, path } = await pipelines.convert(id, name, source, new Map(days));
      server.unmountChart(chartId); // an earlier one, whose file is gone
      const { reason } = server.tryMount(path);
      if (reason) throw new Error(reason);
      tellCharts(await charts.list());
      report({
        catalogId: id,
        state: 'done',
        message: `Converted: ${chartId}`,
        outputPath: path,
        chartId,
        olderCells,
      });
      return { chartId, path };
    } catch (error) {
      if (error instanceof OlderCells) {
        undecided.set(id, { name, source, cells: error.cells });
        report({ catalogId: id, state: 'older', message: error.message, olderCells: error.cells });
        return { error: error.message };
      }
      const message = messageOf(error).replace(/^HTTP (\d+) for .*/, 'The publisher answers with HTTP $1');
      if (message === CANCELLED) latest.delete(id);
      else report({ catalogId: id, state: 'error', message });
      return { error: message };
    }
  }

  return {
    runs: {
      async start() {
        await Promise.all([charts.deleteRemoved(), deleteLeftWork(workFolders)]);
      },
      stop: () => pipelines.cancelAll(),
    },
    bridge: {
      enc: {
        downloadAndConvert: question(
          'enc:downloadAndConvert',
          (catalogId: string, url: string, name: string) => convert(catalogId, name, { url }),
        ),
        /** Lets the sailor choose cells and archives. Null when they choose none. */
        chooseFiles: question('enc:chooseFiles', async () => {
          const files = (await host.window()?.pickFiles('.zip,.000')) ?? [];
          if (files.length === 0) return null;
          const cells = await cellsIn(files);
          const known = new Map(
            (await charts.list()).map((chart) => [chart.id, chart.cells.map(({ name }) => name)]),
          );
          const chartId = chartIdFor(files, cells, new Map([...known, ...chosen]));
          chosen.set(chartId, cells);
          return { files, chartId };
        }),
        convertFiles: question('enc:convertFiles', (chartId: string, files: string[]) =>
          convert(chartId, chartId, { files }).finally(() => chosen.delete(chartId)),
        ),
        /** Goes on with a conversion that makes cells older. */
        replaceByOlder: question('enc:replaceByOlder', async (catalogId: string) => {
          const { name, source, cells } = undecided.get(catalogId) ?? {};
          undecided.delete(catalogId);
          if (name !== undefined && source && cells) await convert(catalogId, name, source, cells);
        }),
        /** Puts back the chart that had newer cells. False when it has gone. */
        takeBackNewer: question('enc:takeBackNewer', async (chartId: string) => {
          server.unmountChart(chartId);
          const isBack = await charts.takeBack(chartId);
          server.mountChart(charts.pathOf(chartId));
          tellCharts(await charts.list());
          return isBack;
        }),
        cancel: question('enc:cancel', (catalogId: string) => pipelines.cancel(catalogId)),
        /** The conversions that run, and those that ended unheard. */
        getProgress: question('enc:getProgress', () => [...latest.values()]),
        /** The page has taken note of a conversion's end. */
        forgetEnded: question('enc:forgetEnded', (catalogId: string) => {
          if (/done|error|older/.test(latest.get(catalogId)?.state ?? '')) latest.delete(catalogId);
        }),
        getConvertedCharts: question('enc:getConvertedCharts', () => charts.list()),
        deleteChart: question('enc:deleteChart', async (chartId: string) => {
          if (!isPlain(chartId)) return;
          const { filePath } = server.getMountedCharts().find(({ id }) => id === chartId) ?? {};
          if (filePath === undefined || filePath === charts.pathOf(chartId)) server.unmountChart(chartId);
          await charts.remove(chartId);
          tellCharts(await charts.list());
        }),
        /** Brings back what was deleted since the start. */
        restoreChart: question('enc:restoreChart', async (chartId: string) => {
          await charts.restore(chartId);
          server.mountChart(charts.pathOf(chartId));
          tellCharts(await charts.list());
        }),
        /** Whether the program is there that reads the cells. */
        hasGdal: question('enc:hasGdal', hasGdal),
        onProgress: news<EncProgress>('enc:progress', (tell) => {
          tellProgress = tell;
        }),
        /** Tells all converted charts whenever one has come, was replaced or has gone. */
        onChartsChanged: news<ConvertedEncChart[]>('enc:chartsChanged', (tell) => {
          tellCharts = tell;
        }),
      },
    },
    routes: {
      [ENC_OBJECTS_PATH]({ path }) {
        const objects = charts.objects(decodeURIComponent(path.slice(ENC_OBJECTS_PATH.length)));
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
