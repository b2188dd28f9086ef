import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { stat } from 'node:fs/promises';
import { basename, dirname, extname } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import * as v from 'valibot';
import { Fault, type Words, wordsOf } from '../../../common/fault';
import {
  type MbtilesChartMeta,
  type MountedChart,
  NO_TILE,
  type TileAddress,
  type TileServerStatus,
  tileAndParents,
} from '../../../common/mbtiles';
import type { ServiceMessage } from '../../../common/servicesRegistry';
import {
  decodePath,
  type HttpResponse,
  json,
  plainText,
  type Routes,
  startLoopbackServer,
} from '../../loopbackServer';
import { isPortTaken } from '../../ports';
import type { DesktopSettings } from '../../store';
import { type Opened, Supervisor } from '../../supervisor';
import { EMPTY_TILE } from './emptyTile';
import { fileStamp, fileStampSync, type MbtilesFile, openMbtilesFile } from './mbtilesFile';

export interface TileServerOptions {
  port: number;
  /** The only page that may read the tiles. */
  pageOrigin: string;
  settings: DesktopSettings;
}

/** A linked chart whose file is open. */
interface Mounted {
  meta: MbtilesChartMeta;
  file: MbtilesFile;
}

/** Interval at which the linked files are checked for changes. */
const CHECK_FILES_MS = 5000;

/** Settings key of the linked charts. */
const LINKED_CHARTS = 'linkedCharts';
const LinkedCharts = v.fallback(v.array(v.object({ path: v.string(), id: v.string() })), []);

const CONTENT_TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  pbf: 'application/x-protobuf',
};

/**
 * Serves the tiles of chart files, wherever these lie on disk. A linked chart is listed in the settings. It is mounted while its
 * file is open, and stays linked while the file is missing, as on an unplugged disk.
 */
export class TileServerManager extends Supervisor<TileServerStatus> {
  private readonly options: TileServerOptions;
  private readonly mounted = new Map<string, Mounted>();
  /** The result of `fileStamp` for each linked file when it was last opened, successfully or not. By chart id. */
  private readonly stamps = new Map<string, string | null>();
  private checking: Promise<void> | null = null;
  private port: number;
  private resolveBegun = () => {};
  /** Resolves when the first start begins: the page may ask for tiles before that. */
  private readonly begun = new Promise<void>((resolve) => {
    this.resolveBegun = resolve;
  });

  constructor(options: TileServerOptions) {
    super('tile-server', {
      state: 'stopped',
      message: ['Tile server not started', 'Serveur de tuiles pas encore démarré'],
      chartCount: 0,
      port: options.port,
    });
    this.options = options;
    this.port = options.port;
  }

  protected override setStatus(status: TileServerStatus) {
    super.setStatus({
      ...status,
      chartCount: status.state === 'running' ? this.mounted.size : 0,
      port: this.port,
    });
  }

  protected override stoppedMessage(): ServiceMessage {
    return ['Tile server stopped', 'Serveur de tuiles arrêté'];
  }

  protected override failureMessage([english, french]: Words): ServiceMessage {
    return [`Tile server startup failed: ${english}`, `Échec du démarrage du serveur de tuiles : ${french}`];
  }

  protected override async open(signal: AbortSignal): Promise<Opened<TileServerStatus>> {
    this.setStatus({
      ...this.getStatus(),
      state: 'starting',
      message: ['Starting tile server...', 'Démarrage du serveur de tuiles...'],
    });
    this.resolveBegun();
    const allowed = { methods: 'GET, OPTIONS', requestHeaders: '*', exposedHeaders: NO_TILE };
    const sharing = { origin: this.options.pageOrigin, ...allowed };
    const routes: Routes = {
      '/health': () => json({ status: 'ok', charts: this.getMountedCharts() }),
      '/charts': () => json(this.getMountedCharts()),
      '/tiles/': ({ path }) => this.answerTile(path),
    };
    const server = await startLoopbackServer(this.port, routes, sharing).catch((error) => {
      if (!isPortTaken(error)) throw error;
      return startLoopbackServer(0, routes, sharing);
    });
    this.port = server.port;
    for (const { path, id } of this.linkedCharts()) {
      if (signal.aborted) break;
      this.openLinked(path, id);
      await setImmediate(); // yields between two charts, because a slow disk may hold hundreds
    }
    const timer = setInterval(() => void this.checkFiles(), CHECK_FILES_MS);
    return {
      message: [`Tile server running on port ${server.port}`, `Serveur de tuiles sur le port ${server.port}`],
      chartCount: this.mounted.size,
      port: server.port,
      stop: async () => {
        clearInterval(timer);
        for (const { file } of this.mounted.values()) file.close();
        this.mounted.clear();
        await server.close();
      },
    };
  }

  getEndpoint(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /** Resolves with the address once the server listens there. Rejects when it doesn't run. */
  async whenServing(): Promise<string> {
    await this.begun;
    if (this.getStatus().state === 'starting') await this.start();
    const { state, message } = this.getStatus();
    if (state !== 'running') throw new Fault(typeof message === 'string' ? [message, message] : message);
    return this.getEndpoint();
  }

  getMountedCharts(): MbtilesChartMeta[] {
    return [...this.mounted.values()].map(({ meta }) => ({ ...meta }));
  }

  /** Links a chart and opens its file. Null when the file isn't a chart. */
  mountChart(filePath: string): MbtilesChartMeta | null {
    const { chart } = this.tryMount(filePath);
    return chart ?? null;
  }

  /** Like `mountChart`, but gives the reason when the file isn't a chart. */
  tryMount(filePath: string): { chart: MbtilesChartMeta; reason?: never } | { chart?: never; reason: Words } {
    const linked = this.linkedCharts();
    const existing = linked.find(({ path }) => path === filePath);
    const id =
      existing?.id ?? unusedId(filePath, [...linked.map((chart) => chart.id), ...this.mounted.keys()]);
    const opened = this.openLinked(filePath, id);
    if (!('id' in opened)) return { reason: opened };
    if (!existing) this.saveLinkedCharts([...linked, { path: filePath, id }]);
    this.reportCount();
    return { chart: { ...opened } };
  }

  /** Closes a chart's file, so that it can be replaced on Windows too. It stays linked, and `tryMount` opens it again. */
  closeChart(chartId: string): void {
    this.mounted.get(chartId)?.file.close();
    this.mounted.delete(chartId);
    this.reportCount();
  }

  /**
   * Updates the link of a converted chart when the program's data folder has moved, as to a new computer. Does nothing if the
   * old file still exists.
   */
  relinkMovedChart(chartId: string, path: string): void {
    const linked = this.linkedCharts();
    const oldLink = linked.find(({ id }) => id === chartId);
    const isMoved =
      oldLink !== undefined &&
      oldLink.path !== path &&
      basename(dirname(oldLink.path)) === basename(dirname(path)) &&
      !existsSync(oldLink.path);
    if (!isMoved) return;
    this.saveLinkedCharts(linked.map((chart) => (chart === oldLink ? { path, id: chartId } : chart)));
    if (this.getStatus().state !== 'running') return; // a server that is starting finds it at its next check
    this.openLinked(path, chartId);
    this.reportCount();
  }

  /** Closes a chart's file and removes its link. */
  unmountChart(chartId: string): void {
    this.closeChart(chartId);
    this.saveLinkedCharts(this.linkedCharts().filter(({ id }) => id !== chartId));
    this.reportCount();
  }

  /**
   * Links several charts, and mounts linked ones whose disk has been connected since. Starts the server first, because files are
   * checked only while it runs.
   */
  async remountCharts(filePaths: string[]): Promise<(MountedChart | null)[]> {
    await this.start();
    await this.checkFiles();
    return Promise.all(
      filePaths.map(async (filePath) => {
        const chart = this.mountChart(filePath);
        return chart && { chart, sizeBytes: await sizeOf(filePath) };
      }),
    );
  }

  /** Returns the chart, or the reason why it can't be opened. */
  private openLinked(filePath: string, id: string): MbtilesChartMeta | Words {
    const open = this.mounted.get(id);
    if (open) return open.meta;
    this.stamps.set(id, fileStampSync(filePath));
    try {
      const file = openMbtilesFile(filePath);
      const meta = { id, filePath, ...file.description };
      this.mounted.set(id, { meta, file });
      return meta;
    } catch (error) {
      const reason = wordsOf(error);
      console.warn(`[tile-server] Failed to mount ${filePath}: ${reason[0]}`);
      return reason;
    }
  }

  /** Detects linked files that have gone, returned or been replaced. A call during a check waits for that one. */
  private checkFiles(): Promise<void> {
    this.checking ??= this.reopenChangedFiles().finally(() => {
      this.checking = null;
    });
    return this.checking;
  }

  private async reopenChangedFiles() {
    let hasChanged = false;
    for (const { path, id } of this.linkedCharts()) {
      const stamp = await fileStamp(path); // one at a time, so that a dead disk blocks only a single thread of Node's pool
      if (this.getStatus().state !== 'running') return;
      if (stamp === this.stamps.get(id) || !this.linkedCharts().some((chart) => chart.id === id)) continue;
      hasChanged = true;
      const open = this.mounted.get(id);
      if (!open) {
        this.openLinked(path, id);
        continue;
      }
      // A replaced chart is opened at the next check. Until then the page sees it gone, and drops the old tiles.
      open.file.close();
      this.mounted.delete(id);
      this.stamps.set(id, null); // differs from the new file's stamp, so the next check opens it
    }
    if (hasChanged) this.reportCount();
  }

  /** Marks a chart as damaged after a read error, unless its file has only gone or changed. */
  private async reportDamage(chart: Mounted) {
    if (chart.meta.damaged) return;
    await this.checkFiles();
    if (this.mounted.get(chart.meta.id) !== chart || chart.meta.damaged) return;
    chart.meta.damaged = true;
    this.reportCount();
  }

  private linkedCharts() {
    return v.parse(LinkedCharts, this.options.settings.get(LINKED_CHARTS, []));
  }

  private saveLinkedCharts(charts: v.InferOutput<typeof LinkedCharts>) {
    this.options.settings.set(LINKED_CHARTS, charts).catch((error: Error) => {
      console.error(`[tile-server] The linked charts can't be saved: ${error.message}`);
    });
  }

  /** Publishes a new status. Its listeners then read the list of charts again. */
  private reportCount() {
    if (this.getStatus().state !== 'running') return;
    const count = this.mounted.size;
    const message = [
      `Tile server: ${count} chart(s) mounted`,
      `Serveur de tuiles : ${count} carte(s)`,
    ] as const;
    this.setStatus({ ...this.getStatus(), message });
  }

  /**
   * For each tile, the highest zoom at which the chart covers it: the tile's zoom, or one of the `levels` below it, where a
   * less detailed tile contains it. Null if there is none.
   */
  closestZooms(chartId: string, tiles: TileAddress[], levels: number): (number | null)[] {
    const mounted = this.mounted.get(chartId);
    try {
      return tiles.map((tile) => {
        const closest = tileAndParents(tile, levels).find(({ z, x, y }) => mounted?.file.tile(z, x, y));
        return closest?.z ?? null;
      });
    } catch {
      if (mounted) void this.reportDamage(mounted);
      return tiles.map(() => null);
    }
  }

  private answerTile(path: string): HttpResponse {
    const [, chart = '', ...numbers] = /^\/tiles\/([^/]+)\/(\d+)\/(\d+)\/(\d+)$/.exec(path) ?? [];
    if (!chart) return plainText(404, 'Not found');
    const mounted = this.mounted.get(decodePath(chart) ?? '');
    const [zoom = 0, column = 0, row = 0] = numbers.map(Number);
    if (!mounted) return image(EMPTY_TILE, 'no-store');
    let tile: Uint8Array | null;
    try {
      tile = mounted.file.tile(zoom, column, row);
    } catch {
      void this.reportDamage(mounted);
      return image(EMPTY_TILE, 'no-store');
    }
    if (!tile) return image(EMPTY_TILE, 'public, max-age=3600');
    const isGzip = tile[0] === 0x1f && tile[1] === 0x8b;
    const type = CONTENT_TYPES[mounted.meta.format] ?? 'image/png';
    return image(tile, 'public, max-age=86400', type, isGzip);
  }
}

function image(body: Uint8Array, cacheControl: string, type = 'image/png', isGzip = false): HttpResponse {
  return {
    status: 200,
    headers: {
      'Content-Type': type,
      'Cache-Control': cacheControl,
      'Content-Length': String(body.length),
      ...(isGzip && { 'Content-Encoding': 'gzip' }),
      ...(body === EMPTY_TILE && { [NO_TILE]: '1' }),
    },
    body,
  };
}

/** An unused id for a chart: its file's name, followed by a hash of its path if that is in use. */
function unusedId(filePath: string, usedIds: readonly string[]): string {
  const name = basename(filePath, extname(filePath));
  if (!usedIds.includes(name)) return name;
  return `${name} ${createHash('sha256').update(filePath).digest('hex').slice(0, 8)}`;
}

/** The size of a file in bytes; 0 when it is missing. */
export const sizeOf = (filePath: string): Promise<number> =>
  stat(filePath).then(
    ({ size }) => size,
    () => 0,
  );
