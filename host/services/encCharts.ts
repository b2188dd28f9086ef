import { existsSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import {
  CELLS_DAMAGED,
  CHART_HELD,
  type ConvertedEncChart,
  type EncConversion,
  type EncProgress,
  PUBLISHER_FAILS,
} from '../../common/encCharts';
import { ENC_OBJECTS_PATH } from '../../common/encObjects';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
import { plainText } from '../loopbackServer';
import { FILE_LOCKED } from '../moveFile.mjs';
import { downloadFailure } from '../outgoing';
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
    madeFolderOf: charts.madeFolderOf,
    workFolder: join(workFolders, String(process.pid)),
    converter: join(import.meta.dirname, 'encConverter.js'),
    onProgress: report,
  });

  /** A chart of the same name that lies elsewhere. */
  const otherCalled = (id: string) =>
    server.getMountedCharts().find((chart) => chart.id === id && chart.filePath !== charts.pathOf(id));

  /** Lets go of a chart's file for as long as the work takes. What is there afterwards is shown, also after a failure. */
  async function change<Result>(id: string, work: () => Promise<Result>): Promise<Result> {
    const path = charts.pathOf(id);
    const isOurs = !otherCalled(id);
    if (isOurs) server.closeChart(id);
    try {
      const result = await work();
      if (isOurs && !existsSync(path)) server.unmountChart(id);
      return result;
    } catch (error) {
      const { code = '' } = error as NodeJS.ErrnoException;
      throw FILE_LOCKED.includes(code) ? new Error(CHART_HELD, { cause: error }) : error;
    } finally {
      if (existsSync(path)) server.tryMount(path);
      tellCharts(await charts.list());
    }
  }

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
      const other = otherCalled(id);
      if (other) throw new Error(`Another chart is called ${id} already: ${other.filePath}`);
      await charts.ensureFolder();
      const earlier = (await charts.list()).find((chart) => chart.id === id);
      const days = olderCells ? [] : (earlier?.cells ?? []).map((cell) => [cell.name, cell.date] as const);
      await pipelines.convert(id, name, source, new Map(days));
      const lost = charts.cellsLostBy(id);
      if (lost.length > 0) {
        await charts.forgetMade(id);
        throw new Error(`${CELLS_DAMAGED}: ${lost.join(', ')}`);
      }
      await change(id, () => charts.replace(id));
      const path = charts.pathOf(id);
      const { reason } = server.tryMount(path);
      if (reason) throw new Error(reason);
      report({
        catalogId: id,
        state: 'done',
        message: `Converted: ${id}`,
        outputPath: path,
        chartId: id,
        olderCells,
      });
      return { chartId: id, path };
    } catch (error) {
      if (error instanceof OlderCells) {
        undecided.set(id, { name, source, cells: error.cells });
        report({ catalogId: id, state: 'older', message: error.message, olderCells: error.cells });
        return { error: error.message };
      }
      const message = downloadFailure(error).replace(/^HTTP (\d+) for .*/, `${PUBLISHER_FAILS}: HTTP $1`);
      if (message === CANCELLED) latest.delete(id);
      else report({ catalogId: id, state: 'error', message });
      return { error: message };
    }
  }

  return {
    runs: {
      async start() {
        await Promise.all([charts.deleteRemoved(), deleteLeftWork(workFolders)]);
        for (const { id } of await charts.list()) server.relinkMovedChart(id, charts.pathOf(id));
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
        takeBackNewer: question('enc:takeBackNewer', (chartId: string) =>
          change(chartId, () => charts.takeBack(chartId)),
        ),
        cancel: question('enc:cancel', (catalogId: string) => pipelines.cancel(catalogId)),
        /** The conversions that run, and those that ended unheard. */
        getProgress: question('enc:getProgress', () => [...latest.values()]),
        /** The page has taken note of a conversion's end. */
        forgetEnded: question('enc:forgetEnded', (catalogId: string) => {
          if (/done|error|older/.test(latest.get(catalogId)?.state ?? '')) latest.delete(catalogId);
        }),
        getConvertedCharts: question('enc:getConvertedCharts', () => charts.list()),
        deleteChart: question('enc:deleteChart', async (chartId: string) => {
          if (isPlain(chartId)) await change(chartId, () => charts.remove(chartId));
        }),
        /** Brings back what was deleted since the start. */
        restoreChart: question('enc:restoreChart', async (chartId: string) => {
          if (isPlain(chartId)) await change(chartId, () => charts.restore(chartId));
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
