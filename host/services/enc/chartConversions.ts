import { existsSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import type { ConvertedEncChart, EncConversion, EncProgress } from '../../../common/encCharts';
import { Fault, type FaultReport, reportOf } from '../../../common/fault';
import { FILE_LOCKED } from '../../moveFile.mjs';
import type { TileServerManager } from '../tiles/tileServerManager';
import { ConvertedCharts, chartIdFor, isSafeId } from './convertedCharts';
import {
  Cancelled,
  type CellSource,
  cellsIn,
  deleteStaleWorkFolders,
  type EncPipelines,
  encPipelines,
  OlderCells,
} from './encPipeline';

/** A conversion that would replace cells by older ones. */
interface PendingDecision {
  name: string;
  source: CellSource;
  olderCells: string[];
}

const WORK_FOLDERS = join(tmpdir(), 'enc-pipeline');

/** Converts electronic chart cells, manages the resulting charts, and has the tile server show them. */
export class ChartConversions {
  private readonly server: TileServerManager;
  private readonly charts: ConvertedCharts;
  private readonly pipelines: EncPipelines;
  /**
   * The latest report of each conversion, by the chart's id. The last report stays until the page has acknowledged it, because
   * the page may be reloading when it is sent.
   */
  private readonly latestProgress = new Map<string, EncProgress>();
  /** The cells of the files that the sailor has chosen, by the id of their future chart. */
  private readonly chosenCells = new Map<string, string[]>();
  /** Conversions that wait for the sailor's decision, by the chart's id. */
  private readonly pendingDecisions = new Map<string, PendingDecision>();
  private notifyProgress: (progress: EncProgress) => void = () => {};
  private notifyCharts: (charts: ConvertedEncChart[]) => void = () => {};

  constructor(folder: string, server: TileServerManager) {
    this.server = server;
    this.charts = new ConvertedCharts(folder);
    this.pipelines = encPipelines({
      outputFolderOf: this.charts.newFolderOf,
      workFolder: join(WORK_FOLDERS, String(process.pid)),
      converter: join(import.meta.dirname, 'encConverter.js'),
      onProgress: (progress) => this.report(progress),
    });
  }

  async start(): Promise<void> {
    await Promise.all([this.charts.cleanUp(), deleteStaleWorkFolders(WORK_FOLDERS)]);
    for (const { id } of await this.charts.list()) {
      this.server.relinkMovedChart(id, this.charts.pathOf(id));
    }
  }

  stop = () => this.pipelines.cancelAll();

  onProgress(callback: (progress: EncProgress) => void): void {
    this.notifyProgress = callback;
  }

  /** The callback gets the whole list whenever a chart was added, replaced or removed. */
  onChartsChange(callback: (charts: ConvertedEncChart[]) => void): void {
    this.notifyCharts = callback;
  }

  list = () => this.charts.list();

  /** The marks, dangers and rules in the chart's cells, as JSON. */
  objects = (id: string): Readable | null => this.charts.objects(id);

  /** Converts cells into the chart `id`. `acceptedOlderCells` are those that the sailor agrees to replace by older ones. */
  async convert(
    id: string,
    name: string,
    source: CellSource,
    acceptedOlderCells?: string[],
  ): Promise<EncConversion> {
    try {
      const path = await this.convertAndReplace(id, name, source, acceptedOlderCells);
      this.report({
        catalogId: id,
        state: 'done',
        message: [`Converted: ${id}`, `Convertie : ${id}`],
        outputPath: path,
        chartId: id,
        olderCells: acceptedOlderCells,
      });
      return { chartId: id, path };
    } catch (error) {
      return { fault: this.reportFailure(id, name, source, error) };
    }
  }

  private async convertAndReplace(
    id: string,
    name: string,
    source: CellSource,
    acceptedOlderCells?: string[],
  ): Promise<string> {
    const foreignChart = this.foreignChartCalled(id);
    if (foreignChart)
      throw new Fault([
        `Another chart is called ${id} already: ${foreignChart.filePath}`,
        `Une autre carte s’appelle déjà ${id} : ${foreignChart.filePath}`,
      ]);
    await this.charts.ensureFolder();
    const presentChart = (await this.charts.list()).find((chart) => chart.id === id);
    const presentCells = acceptedOlderCells ? [] : (presentChart?.cells ?? []);
    const presentDates = new Map(presentCells.map((cell) => [cell.name, cell.date]));
    await this.pipelines.convert(id, name, source, presentDates);
    const damagedCells = this.charts.cellsLostBy(id);
    if (damagedCells.length > 0) {
      await this.charts.deleteNew(id);
      const details = damagedCells.join(', ');
      throw new Fault([`Damaged cells: ${details}`, `Cellules endommagées : ${details}`], {
        code: 'cellsDamaged',
        details,
      });
    }
    await this.changeFile(id, () => this.charts.replace(id));
    const path = this.charts.pathOf(id);
    const { reason } = this.server.tryMount(path);
    if (reason) throw new Fault(reason);
    return path;
  }

  private reportFailure(id: string, name: string, source: CellSource, error: unknown): FaultReport {
    const fault = reportOf(error);
    if (error instanceof OlderCells) {
      this.pendingDecisions.set(id, { name, source, olderCells: error.cells });
      this.report({ catalogId: id, state: 'older', message: fault.words, olderCells: error.cells });
      return fault;
    }
    if (error instanceof Cancelled) this.latestProgress.delete(id);
    else this.report({ catalogId: id, state: 'error', message: fault.words, fault });
    return fault;
  }

  /** Reserves an id for the chart of these files, until `convertFiles` has ended. */
  async chooseId(files: string[]): Promise<string> {
    const cells = await cellsIn(files);
    const presentCharts = (await this.charts.list()).map(
      (chart) => [chart.id, chart.cells.map(({ name }) => name)] as const,
    );
    const id = chartIdFor(files, cells, new Map([...presentCharts, ...this.chosenCells]));
    this.chosenCells.set(id, cells);
    return id;
  }

  convertFiles = (id: string, files: string[]) =>
    this.convert(id, id, { files }).finally(() => this.chosenCells.delete(id));

  /** Repeats a conversion that was stopped because it would replace cells by older ones. */
  async replaceByOlder(id: string): Promise<void> {
    const decision = this.pendingDecisions.get(id);
    this.pendingDecisions.delete(id);
    if (decision) await this.convert(id, decision.name, decision.source, decision.olderCells);
  }

  /** Undoes `replaceByOlder`. False when the replaced chart is already deleted. */
  restoreReplaced = (id: string) => this.changeFile(id, () => this.charts.restoreReplaced(id));

  cancel = (id: string) => this.pipelines.cancel(id);

  /** The progress of the running conversions, and the last report of each ended one that the page hasn't acknowledged. */
  progress = () => [...this.latestProgress.values()];

  acknowledgeEnd(id: string): void {
    if (/done|error|older/.test(this.latestProgress.get(id)?.state ?? '')) this.latestProgress.delete(id);
  }

  async remove(id: string): Promise<void> {
    if (isSafeId(id)) await this.changeFile(id, () => this.charts.remove(id));
  }

  /** Undoes `remove`. Possible until the next start of the program. */
  async restore(id: string): Promise<void> {
    if (isSafeId(id)) await this.changeFile(id, () => this.charts.restore(id));
  }

  private report(progress: EncProgress): void {
    this.latestProgress.set(progress.catalogId, progress);
    this.notifyProgress(progress);
  }

  /** A chart with the same id that the sailor has added from a file of his own. */
  private foreignChartCalled(id: string) {
    const ownPath = this.charts.pathOf(id);
    return this.server.getMountedCharts().find((chart) => chart.id === id && chart.filePath !== ownPath);
  }

  /**
   * Closes a chart's file while `work` changes it, because Windows doesn't replace open files. Afterwards the file is shown
   * again if it exists, also after a failure.
   */
  private async changeFile<Result>(id: string, work: () => Promise<Result>): Promise<Result> {
    const path = this.charts.pathOf(id);
    const isOurs = !this.foreignChartCalled(id);
    if (isOurs) this.server.closeChart(id);
    try {
      const result = await work();
      if (isOurs && !existsSync(path)) this.server.unmountChart(id);
      return result;
    } catch (error) {
      const { code = '' } = error as NodeJS.ErrnoException;
      throw FILE_LOCKED.includes(code)
        ? new Fault(
            [
              'Another program has the chart’s file open',
              'Un autre programme a ouvert le fichier de la carte',
            ],
            { code: 'chartHeld', cause: error },
          )
        : error;
    } finally {
      if (existsSync(path)) this.server.tryMount(path);
      this.notifyCharts(await this.charts.list());
    }
  }
}
