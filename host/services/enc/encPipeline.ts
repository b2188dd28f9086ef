import { createWriteStream, existsSync } from 'node:fs';
import { copyFile, mkdir, readdir, rm } from 'node:fs/promises';
import { totalmem } from 'node:os';
import { basename, dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { crc32 } from 'node:zlib';
import { type Entry, openPromise } from 'yauzl';
import { boundedAnswer } from '../../../common/boundedAnswer';
import { type EncProgress, NO_CELLS } from '../../../common/encCharts';
import { endWithHost, startProgram } from '../../childProgram';
import { ensureRoom } from '../../diskRoom.mjs';
import { downloadFile, request } from '../../download';
import { failureReason } from '../../outgoing';
import { unpackedBytes } from '../../unpackZip.mjs';
import { olderCells } from './exchangeFile';

const MIB = 1024 ** 2;
const USER_AGENT = 'Brivanta-ENC-Downloader';

export const CANCELLED = 'Cancelled';

/** A cell's base file, or one of its updates, which belong beside it. */
const CELL_FILE = /\.\d{3}$/;
const BASE_CELL = /\.000$/;

/** Names of charts name files. */
const PLAIN_NAME = /^[\w-]+$/;

/** Ends a conversion that would replace cells by older copies. */
export class OlderCells extends Error {
  readonly cells: string[];

  constructor(cells: string[]) {
    super(`Older than in the chart that is there: ${cells.join(', ')}`);
    this.cells = cells;
  }
}

/** A pack to download, or files that the sailor has. */
export type CellSource = { url: string } | { files: readonly string[] };

export interface EncPipelines {
  /**
   * Leaves the chart and its objects in the folder that `madeFolderOf` names. Throws `OlderCells` when the cells are older
   * than on `days`, by their names.
   */
  convert(id: string, name: string, source: CellSource, days?: ReadonlyMap<string, string>): Promise<void>;
  cancel(id: string): void;
  cancelAll(): Promise<void>;
}

export interface PipelineOptions {
  madeFolderOf(id: string): string;
  /** Where each pipeline has a folder while it runs. */
  workFolder: string;
  /** The converter's own file. */
  converter: string;
  onProgress(progress: EncProgress): void;
}

/** Turns packs of S-57 cells into charts. Those of different ids may run at the same time. */
export function encPipelines({
  madeFolderOf,
  workFolder,
  converter,
  onProgress,
}: PipelineOptions): EncPipelines {
  const active = new Map<string, { cancel: AbortController; ended: Promise<unknown> }>();

  async function run(
    id: string,
    name: string,
    source: CellSource,
    days: ReadonlyMap<string, string>,
    signal: AbortSignal,
  ) {
    const tell = (state: EncProgress['state'], message: string, more: Partial<EncProgress> = {}) =>
      onProgress({ catalogId: id, state, message, ...more });
    const work = join(workFolder, id);
    const cells = join(work, id);
    const made = madeFolderOf(id);
    try {
      await rm(work, { recursive: true, force: true });
      await mkdir(cells, { recursive: true });
      let files: readonly string[];
      if ('url' in source) {
        tell('downloading', `Downloading ${name}...`);
        const archive = join(work, `${id}.zip`);
        await download(await newestEdition(source.url, signal), archive, signal, (message) =>
          tell('downloading', message),
        );
        files = [archive];
      } else files = source.files;
      tell('extracting', 'Extracting .000 cells...');
      const count = await collectCells(files, cells, signal, (cellCurrent, cellTotal) =>
        tell('extracting', `${cellCurrent}/${cellTotal} cells`, { cellCurrent, cellTotal }),
      );
      if ('url' in source) await rm(files[0] as string).catch(() => {}); // else it goes with the folder
      const older = await olderCells(cells, days);
      if (older.length > 0) throw new OlderCells(older);
      tell('converting', `Converting ${count} cells...`, { cellCurrent: 0, cellTotal: count });
      await rm(made, { recursive: true, force: true });
      await runConverter(converter, cells, made, signal, (message) => tell('converting', message));
      if (!existsSync(join(made, `${id}.mbtiles`))) {
        throw new Error('Conversion completed but output file not found');
      }
    } catch (error) {
      await rm(made, { recursive: true, force: true }).catch(() => {});
      if (error instanceof OlderCells) throw error;
      throw signal.aborted ? new Error(CANCELLED) : new Error(failureReason(error));
    } finally {
      await rm(work, { recursive: true, force: true }).catch(() => {});
    }
  }

  return {
    async convert(id, name, source, days = new Map()) {
      if (!PLAIN_NAME.test(id)) throw new Error(`Not a chart's id: ${id}`);
      if (active.has(id)) throw new Error(`${name} is being converted already`);
      const cancel = new AbortController();
      const result = run(id, name, source, days, cancel.signal);
      active.set(id, { cancel, ended: result.catch(() => {}) });
      return result.finally(() => active.delete(id));
    },
    cancel: (id) => active.get(id)?.cancel.abort(),
    async cancelAll() {
      const running = [...active.values()];
      for (const { cancel } of running) cancel.abort();
      await Promise.all(running.map(({ ended }) => ended));
    },
  };
}

/** Deletes the work folders of programs that were killed. Each is named after its program's process. */
export async function deleteLeftWork(folder: string): Promise<void> {
  for (const name of await readdir(folder).catch(() => [])) {
    if (!/^\d+$/.test(name) || isRunning(Number(name))) continue;
    await rm(join(folder, name), { recursive: true }).catch(() => {}); // it may be another user's
  }
}

function isRunning(processId: number): boolean {
  try {
    return process.kill(processId, 0);
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== 'ESRCH';
  }
}

/** River charts have the date of their edition in their address, which ends with the next one. */
const DATED_RIVER_CHART = /^(.*\/)([^/]*file=)(WW\d+_)\d{4}-\d\d-\d\d(_\d+_\d+)$/;

/** The address in the publisher's list that differs by its date only; without one, the address as it is. */
async function newestEdition(url: string, signal: AbortSignal): Promise<string> {
  const [, page, ask, river, stretch] = DATED_RIVER_CHART.exec(url) ?? [];
  if (!page) return url;
  const answer = await request(page, { headers: { 'User-Agent': USER_AGENT }, signal }).catch(() => null);
  const list = answer?.ok ? await boundedAnswer(answer).text() : '';
  const editions = list.match(new RegExp(`${river}\\d{4}-\\d\\d-\\d\\d${stretch}(?!\\d)`, 'g')) ?? [];
  const newest = editions.sort().at(-1);
  return newest ? page + ask + newest : url;
}

async function download(url: string, path: string, signal: AbortSignal, tell: (message: string) => void) {
  let told = '';
  await downloadFile({
    url,
    path,
    signal,
    userAgent: USER_AGENT,
    onProgress(received, total) {
      const percent = total ? Math.round((100 * received) / total) : 0;
      const totalMb = total ? (total / MIB).toFixed(1) : '?';
      const message = `${(received / MIB).toFixed(1)} / ${totalMb} MB (${percent}%)`;
      if (message !== told) tell(message);
      told = message;
    },
  });
}

/** The names of the cells in files and archives. An archive that can't be read has none: its conversion says why. */
export async function cellsIn(files: readonly string[]): Promise<string[]> {
  const names = new Set<string>();
  const add = (path: string) => BASE_CELL.test(path) && names.add(basename(path).replace(BASE_CELL, ''));
  for (const file of files) {
    if (add(file)) continue;
    const archive = await openPromise(file).catch(() => null);
    try {
      if (archive) for await (const { fileName } of archive.eachEntry()) add(fileName);
    } catch {}
  }
  return [...names];
}

/** Lays all cells with their updates into one folder, from archives and from where they lie. Gives their number. */
async function collectCells(
  files: readonly string[],
  folder: string,
  signal: AbortSignal,
  onCell: (current: number, total: number) => void,
): Promise<number> {
  const found = new Map<string, () => Promise<unknown>>();
  const archives = [];
  const packed: Entry[] = [];
  try {
    for (const file of files) {
      if (CELL_FILE.test(file)) {
        for (const path of await withUpdates(file)) {
          found.set(basename(path), () => copyFile(path, join(folder, basename(path))));
        }
        continue;
      }
      const archive = await openPromise(file, { autoClose: false });
      archives.push(archive);
      for await (const entry of archive.eachEntry()) {
        const name = basename(entry.fileName);
        // Each name stands twice in an archive. A cell whose name is damaged in the list would be missing in silence.
        const own = (await archive.readLocalFileHeaderPromise(entry)).fileName;
        if (!own.equals(entry.fileNameRaw) && CELL_FILE.test(own.toString())) {
          throw new Error(`${basename(file)} is damaged`);
        }
        if (!CELL_FILE.test(name)) continue;
        packed.push(entry);
        found.set(name, async () => {
          let checksum = 0;
          async function* checked(chunks: AsyncIterable<Buffer>) {
            for await (const chunk of chunks) {
              checksum = crc32(chunk, checksum);
              yield chunk;
            }
          }
          const bytes = await archive.openReadStreamPromise(entry);
          bytes.on('error', () => {}); // of a cut entry it can come after the last byte, when nobody listens any more
          await pipeline(bytes, checked, createWriteStream(join(folder, name)));
          if (checksum !== entry.crc32) throw new Error(`${name} is damaged in ${basename(file)}`);
        });
      }
    }
    for (const name of found.keys()) if (!found.has(name.replace(CELL_FILE, '.000'))) found.delete(name); // lists
    const total = [...found.keys()].filter((name) => BASE_CELL.test(name)).length;
    if (total === 0) throw new Error(NO_CELLS);
    await ensureRoom(join(folder, 'any'), unpackedBytes(packed));
    let current = 0;
    for (const [name, extract] of found) {
      signal.throwIfAborted();
      await extract();
      if (BASE_CELL.test(name)) onCell(++current, total);
    }
    return total;
  } finally {
    for (const archive of archives) archive.close();
  }
}

/** A cell's updates lie beside it, and the sailor rarely thinks of choosing them too. */
async function withUpdates(cell: string): Promise<string[]> {
  if (!BASE_CELL.test(cell)) return [cell];
  const folder = dirname(cell);
  const stem = basename(cell).slice(0, -3);
  const beside = await readdir(folder);
  return beside
    .filter((name) => name.startsWith(stem) && CELL_FILE.test(name))
    .map((name) => join(folder, name));
}

/**
 * Cells are read over and over: with little room for what is young, half the time goes into clearing up. By itself Node takes
 * a quarter of a small computer's memory, which is too little for the cells of a whole state.
 */
const MEMORY = ['--max-semi-space-size=128', `--max-old-space-size=${Math.round(totalmem() / MIB / 2)}`];

async function runConverter(
  converter: string,
  cells: string,
  folder: string,
  signal: AbortSignal,
  tell: (message: string) => void,
): Promise<void> {
  if (!existsSync(converter)) throw new Error(`${basename(converter)} not found`);
  signal.throwIfAborted();
  const own = dirname(cells); // what it leaves there when it is stopped goes with the pipeline's folder
  const program = startProgram(process.execPath, [...MEMORY, converter, cells, '-o', folder], {
    env: { ...process.env, TMPDIR: own, TEMP: own, TMP: own },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  endWithHost(program);
  let failure = '';
  program.process.stdout?.on('data', (chunk) => {
    const line = String(chunk).trim().split('\n').at(-1);
    if (line) tell(line);
  });
  program.process.stderr?.on('data', (chunk) => {
    failure += chunk;
  });
  const stop = () => void program.stop(3000);
  signal.addEventListener('abort', stop, { once: true });
  const { code, error } = await program.exited;
  signal.removeEventListener('abort', stop);
  signal.throwIfAborted();
  if (error) throw new Error(`Failed to start conversion: ${error.message}`);
  if (code !== 0) throw new Error(failure.trim() || `Conversion failed (exit code ${code})`);
}
