import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { stat } from 'node:fs/promises';
import { basename, dirname, extname } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import * as v from 'valibot';
import { hostWordsInFrench } from '../../../common/hostWordsInFrench';
import {
  type MbtilesChartMeta,
  type MountedChart,
  type TileAddress,
  type TileServerStatus,
  tilesAround,
} from '../../../common/mbtiles';
import type { ServiceMessage } from '../../../common/servicesRegistry';
import { type Answer, json, plainText, type Routes, startLoopbackServer } from '../../loopbackServer';
import { isPortTaken } from '../../ports';
import type { DesktopSettings } from '../../store';
import { type Opened, Supervisor } from '../../supervisor';
import { EMPTY_TILE } from './emptyTile';
import { fileStamp, fileStampSoon, type MbtilesFile, openMbtilesFile } from './mbtilesFile';

export interface TileServerOptions {
  port: number;
  /** The only page that may read the tiles. */
  pageOrigin: string;
  settings: DesktopSettings;
}

interface Mounted {
  meta: MbtilesChartMeta;
  file: MbtilesFile;
}

/** How often the linked files are checked for changes. */
const LOOK_MS = 5000;

const LINKED_CHARTS = 'linkedCharts';
const LinkedCharts = v.fallback(v.array(v.object({ path: v.string(), id: v.string() })), []);

const CONTENT_TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  pbf: 'application/x-protobuf',
};

/** Serves the tiles of charts that stay where they are on disk. The list of these charts is kept in the settings. */
export class TileServerManager extends Supervisor<TileServerStatus> {
  private readonly options: TileServerOptions;
  private readonly mounted = new Map<string, Mounted>();
  /** The stamp of each linked file when it was last opened, readable or not. */
  private readonly stamps = new Map<string, string | null>();
  private looking: Promise<void> | null = null;
  private port: number;
  private tellBegun = () => {};
  /** Resolves with the first start: the page may ask for tiles before the services are started. */
  private readonly begun = new Promise<void>((resolve) => {
    this.tellBegun = resolve;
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

  protected override failureMessage(reason: string): ServiceMessage {
    return [
      `Tile server startup failed: ${reason}`,
      `Échec du démarrage du serveur de tuiles : ${hostWordsInFrench(reason)}`,
    ];
  }

  protected override async open(signal: AbortSignal): Promise<Opened<TileServerStatus>> {
    this.setStatus({
      ...this.getStatus(),
      state: 'starting',
      message: ['Starting tile server...', 'Démarrage du serveur de tuiles...'],
    });
    this.tellBegun();
    const sharing = { origin: this.options.pageOrigin, methods: 'GET, OPTIONS', requestHeaders: '*' };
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
      await setImmediate(); // lets other work go on between two charts: a slow disk may hold hundreds
    }
    const watch = setInterval(() => void this.look(), LOOK_MS);
    return {
      message: [`Tile server running on port ${server.port}`, `Serveur de tuiles sur le port ${server.port}`],
      chartCount: this.mounted.size,
      port: server.port,
      stop: async () => {
        clearInterval(watch);
        for (const { file } of this.mounted.values()) file.close();
        this.mounted.clear();
        await server.close();
      },
    };
  }

  getEndpoint(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  /** Its address as soon as it listens: before that another program may answer there. Rejects when it doesn't run. */
  async whenServing(): Promise<string> {
    await this.begun;
    if (this.getStatus().state === 'starting') await this.start();
    const { state, message } = this.getStatus();
    if (state !== 'running') throw new Error([message].flat()[0]);
    return this.getEndpoint();
  }

  getMountedCharts(): MbtilesChartMeta[] {
    return [...this.mounted.values()].map(({ meta }) => ({ ...meta }));
  }

  /** Links a chart, also for later starts; null when the file is no chart. */
  mountChart(filePath: string): MbtilesChartMeta | null {
    const { chart } = this.tryMount(filePath);
    return chart ?? null;
  }

  /** Like `mountChart`, but says why a file is no chart. */
  tryMount(filePath: string): { chart?: MbtilesChartMeta; reason?: string } {
    const linked = this.linkedCharts();
    const known = linked.find(({ path }) => path === filePath);
    const id = known?.id ?? freeId(filePath, [...linked.map((chart) => chart.id), ...this.mounted.keys()]);
    const opened = this.openLinked(filePath, id);
    if (typeof opened === 'string') return { reason: opened };
    if (!known) this.remember([...linked, { path: filePath, id }]);
    this.tellCount();
    return { chart: { ...opened } };
  }

  /** Closes a chart's file, which Windows then lets move. It stays linked, and `tryMount` opens it again. */
  letGoOf(chartId: string): void {
    this.mounted.get(chartId)?.file.close();
    this.mounted.delete(chartId);
    this.tellCount();
  }

  /** Links a chart of the program's own folder where that lies now: the sailor may have a new computer, or a new name on it. */
  followFolder(chartId: string, path: string): void {
    const linked = this.linkedCharts();
    const known = linked.find(({ id }) => id === chartId);
    const isMoved =
      known !== undefined &&
      known.path !== path &&
      basename(dirname(known.path)) === basename(dirname(path)) &&
      !existsSync(known.path);
    if (!isMoved) return;
    this.remember(linked.map((chart) => (chart === known ? { path, id: chartId } : chart)));
    if (this.getStatus().state !== 'running') return; // a server that is starting finds it at its next look
    this.openLinked(path, chartId);
    this.tellCount();
  }

  unmountChart(chartId: string): void {
    this.letGoOf(chartId);
    this.remember(this.linkedCharts().filter(({ id }) => id !== chartId));
    this.tellCount();
  }

  /** Waits until the server has started: before that all charts would seem to be missing. */
  async remountCharts(filePaths: string[]): Promise<(MountedChart | null)[]> {
    await this.start();
    await this.look();
    return Promise.all(
      filePaths.map(async (filePath) => {
        const chart = this.mountChart(filePath);
        return chart && { chart, sizeBytes: await sizeOf(filePath) };
      }),
    );
  }

  /** The chart, or why it isn't one. */
  private openLinked(filePath: string, id: string): MbtilesChartMeta | string {
    const open = this.mounted.get(id);
    if (open) return open.meta;
    this.stamps.set(id, fileStamp(filePath));
    try {
      const file = openMbtilesFile(filePath);
      const meta = { id, filePath, ...file.description };
      this.mounted.set(id, { meta, file });
      return meta;
    } catch (error) {
      console.warn(`[tile-server] Failed to mount ${filePath}: ${(error as Error).message}`);
      return (error as Error).message;
    }
  }

  /** Finds out which linked files have gone, come back or been replaced since the last look. */
  private look(): Promise<void> {
    this.looking ??= this.lookAtFiles().finally(() => {
      this.looking = null;
    });
    return this.looking;
  }

  private async lookAtFiles() {
    let changed = false;
    for (const { path, id } of this.linkedCharts()) {
      const stamp = await fileStampSoon(path); // one at a time: a dead disk must not keep other files waiting
      if (this.getStatus().state !== 'running') return;
      if (stamp === this.stamps.get(id) || !this.linkedCharts().some((chart) => chart.id === id)) continue;
      changed = true;
      const open = this.mounted.get(id);
      if (!open) {
        this.openLinked(path, id);
        continue;
      }
      // A replaced chart is opened at the next look, so that the page first lets go of the old one's tiles.
      open.file.close();
      this.mounted.delete(id);
      this.stamps.set(id, null);
    }
    if (changed) this.tellCount();
  }

  private async tellDamage(chart: Mounted) {
    if (chart.meta.damaged) return;
    await this.look();
    if (this.mounted.get(chart.meta.id) !== chart || chart.meta.damaged) return;
    chart.meta.damaged = true;
    this.tellCount();
  }

  private linkedCharts() {
    return v.parse(LinkedCharts, this.options.settings.get(LINKED_CHARTS, []));
  }

  private remember(charts: v.InferOutput<typeof LinkedCharts>) {
    this.options.settings.set(LINKED_CHARTS, charts).catch((error: Error) => {
      console.error(`[tile-server] The linked charts can't be saved: ${error.message}`);
    });
  }

  private tellCount() {
    if (this.getStatus().state !== 'running') return;
    const count = this.mounted.size;
    const message = [
      `Tile server: ${count} chart(s) mounted`,
      `Serveur de tuiles : ${count} carte(s)`,
    ] as const;
    this.setStatus({ ...this.getStatus(), message });
  }

  /** For each tile the zoom of the closest one that the chart has there, at most so many levels farther out. */
  closestZooms(chartId: string, tiles: TileAddress[], levels: number): (number | null)[] {
    const mounted = this.mounted.get(chartId);
    try {
      return tiles.map((tile) => {
        const closest = tilesAround(tile, levels).find(({ z, x, y }) => mounted?.file.tile(z, x, y));
        return closest?.z ?? null;
      });
    } catch {
      if (mounted) void this.tellDamage(mounted);
      return tiles.map(() => null);
    }
  }

  private answerTile(path: string): Answer {
    const [, chart = '', ...numbers] = /^\/tiles\/([^/]+)\/(\d+)\/(\d+)\/(\d+)$/.exec(path) ?? [];
    if (!chart) return plainText(404, 'Not found');
    const mounted = this.mounted.get(decoded(chart));
    const [zoom = 0, column = 0, row = 0] = numbers.map(Number);
    if (!mounted) return image(EMPTY_TILE, 'no-store');
    let tile: Uint8Array | null;
    try {
      tile = mounted.file.tile(zoom, column, row);
    } catch {
      void this.tellDamage(mounted);
      return image(EMPTY_TILE, 'no-store');
    }
    if (!tile) return image(EMPTY_TILE, 'public, max-age=3600');
    const packed = tile[0] === 0x1f && tile[1] === 0x8b;
    const type = CONTENT_TYPES[mounted.meta.format] ?? 'image/png';
    return image(tile, 'public, max-age=86400', type, packed);
  }
}

function image(body: Uint8Array, cacheControl: string, type = 'image/png', packed = false): Answer {
  return {
    status: 200,
    headers: {
      'Content-Type': type,
      'Cache-Control': cacheControl,
      'Content-Length': String(body.length),
      ...(packed && { 'Content-Encoding': 'gzip' }),
    },
    body,
  };
}

function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return '';
  }
}

/** The file's name; for a second file of the same name, with a mark made of its path. */
function freeId(filePath: string, taken: readonly string[]): string {
  const name = basename(filePath, extname(filePath));
  if (!taken.includes(name)) return name;
  return `${name} ${createHash('sha256').update(filePath).digest('hex').slice(0, 8)}`;
}

export const sizeOf = (filePath: string): Promise<number> =>
  stat(filePath).then(
    ({ size }) => size,
    () => 0,
  );
