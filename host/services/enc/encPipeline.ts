import { createWriteStream, existsSync } from 'node:fs';
import { copyFile, mkdir, readdir, rm } from 'node:fs/promises';
import { totalmem } from 'node:os';
import { basename, dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { crc32 } from 'node:zlib';
import { type Entry, openPromise, type ZipFile } from 'yauzl';
import { boundedResponse } from '../../../common/boundedResponse';
import type { EncProgress } from '../../../common/encCharts';
import { Fault, type FaultReport, type Words } from '../../../common/fault';
import { endWithHost, isRunning, startProgram } from '../../childProgram';
import { ensureRoom } from '../../diskRoom.mjs';
import { downloadFile, request } from '../../download';
import { unpackedBytes } from '../../unpackZip.mjs';
import { olderCells } from './exchangeFile';

const MIB = 1024 ** 2;
const USER_AGENT = 'Brivanta-ENC-Downloader';

/** The sailor has cancelled the conversion. */
export class Cancelled extends Error {}

/** A cell's base file (.000), or one of its updates. */
const CELL_FILE = /\.\d{3}$/;
const BASE_CELL = /\.000$/;

/** A valid chart id: it becomes a file name. */
const CHART_ID = /^[\w-]+$/;

/** Thrown by a conversion that would replace cells by older ones. */
export class OlderCells extends Fault {
  readonly cells: string[];

  constructor(cells: string[]) {
    const names = cells.join(', ');
    super([
      `Older than in the chart that is there: ${names}`,
      `Plus anciennes que dans la carte présente : ${names}`,
    ]);
    this.cells = cells;
  }
}

/** A pack to download, or the sailor's own files. */
export type CellSource = { url: string } | { files: readonly string[] };

export interface EncPipelines {
  /**
   * Writes the chart and its objects to `outputFolderOf(id)`. `presentDates` has the dates of the cells in the present chart, by
   * name: throws `OlderCells` if a new cell is older.
   */
  convert(
    id: string,
    name: string,
    source: CellSource,
    presentDates?: ReadonlyMap<string, string>,
  ): Promise<void>;
  cancel(id: string): void;
  cancelAll(): Promise<void>;
}

export interface PipelineOptions {
  outputFolderOf(id: string): string;
  /** Contains a temporary folder for each conversion. */
  workFolder: string;
  /** Path of the program `encConverter`. */
  converter: string;
  onProgress(progress: EncProgress): void;
}

/**
 * Converts packs of S-57 cells into charts: downloads and unpacks them, and runs the converter. Charts with different ids can be
 * converted at the same time.
 */
export function encPipelines({
  outputFolderOf,
  workFolder,
  converter,
  onProgress,
}: PipelineOptions): EncPipelines {
  const active = new Map<string, { cancel: AbortController; ended: Promise<unknown> }>();

  async function run(
    id: string,
    name: string,
    source: CellSource,
    presentDates: ReadonlyMap<string, string>,
    signal: AbortSignal,
  ) {
    const report = (state: EncProgress['state'], message: Words, more: Partial<EncProgress> = {}) =>
      onProgress({ catalogId: id, state, message, ...more });
    const work = join(workFolder, id);
    const cells = join(work, id);
    const outputFolder = outputFolderOf(id);
    try {
      await rm(work, { recursive: true, force: true });
      await mkdir(cells, { recursive: true });
      let files: readonly string[];
      if ('url' in source) {
        report('downloading', [`Downloading ${name}...`, `Téléchargement de ${name}...`]);
        const archive = join(work, `${id}.zip`);
        await download(await newestEdition(source.url, signal), archive, signal, (message) =>
          report('downloading', message),
        );
        files = [archive];
      } else files = source.files;
      report('extracting', ['Extracting .000 cells...', 'Extraction des cellules .000...']);
      const count = await collectCells(files, cells, signal, (cellCurrent, cellTotal) =>
        report('extracting', [`${cellCurrent}/${cellTotal} cells`, `${cellCurrent}/${cellTotal} cellules`], {
          cellCurrent,
          cellTotal,
        }),
      );
      if ('url' in source) await rm(files[0] as string).catch(() => {}); // frees disk space early
      const older = await olderCells(cells, presentDates);
      if (older.length > 0) throw new OlderCells(older);
      report('converting', [`Converting ${count} cells...`, `Conversion de ${count} cellules...`], {
        cellCurrent: 0,
        cellTotal: count,
      });
      await rm(outputFolder, { recursive: true, force: true });
      await runConverter(converter, cells, outputFolder, signal, (message) => report('converting', message));
      if (!existsSync(join(outputFolder, `${id}.mbtiles`))) {
        throw new Fault([
          'Conversion completed but output file not found',
          'La conversion s’est terminée sans laisser de carte',
        ]);
      }
    } catch (error) {
      await rm(outputFolder, { recursive: true, force: true }).catch(() => {});
      if (error instanceof OlderCells) throw error;
      throw signal.aborted ? new Cancelled('Cancelled') : error;
    } finally {
      await rm(work, { recursive: true, force: true }).catch(() => {});
    }
  }

  return {
    async convert(id, name, source, presentDates = new Map()) {
      if (!CHART_ID.test(id)) throw new Error(`Not a chart's id: ${id}`);
      if (active.has(id))
        throw new Fault([`${name} is being converted already`, `${name} est déjà en cours de conversion`]);
      const cancel = new AbortController();
      const result = run(id, name, source, presentDates, cancel.signal);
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

/** Deletes the work folders of programs that were killed. Each is named by its program's process id. */
export async function deleteStaleWorkFolders(folder: string): Promise<void> {
  for (const name of await readdir(folder).catch(() => [])) {
    if (!/^\d+$/.test(name) || isRunning(Number(name))) continue;
    await rm(join(folder, name), { recursive: true }).catch(() => {}); // it may belong to another user
  }
}

/** The address of a river chart contains the date of its edition, and is only valid until the next one. */
const DATED_RIVER_CHART = /^(.*\/)([^/]*file=)(WW\d+_)\d{4}-\d\d-\d\d(_\d+_\d+)$/;

/** Finds the address of a river chart's newest edition in the publisher's list. Returns all other addresses unchanged. */
async function newestEdition(url: string, signal: AbortSignal): Promise<string> {
  const [, page, query, river, stretch] = DATED_RIVER_CHART.exec(url) ?? [];
  if (!page) return url;
  const response = await request(page, { headers: { 'User-Agent': USER_AGENT }, signal }).catch(() => null);
  const list = response?.ok ? await boundedResponse(response).text() : '';
  const editions = list.match(new RegExp(`${river}\\d{4}-\\d\\d-\\d\\d${stretch}(?!\\d)`, 'g')) ?? [];
  const newest = editions.sort().at(-1);
  return newest ? page + query + newest : url;
}

async function download(url: string, path: string, signal: AbortSignal, report: (message: Words) => void) {
  let lastEnglish = '';
  await downloadFile({
    url,
    path,
    signal,
    userAgent: USER_AGENT,
    onProgress(received, total) {
      const percent = total ? Math.round((100 * received) / total) : 0;
      const totalMb = total ? (total / MIB).toFixed(1) : '?';
      const sizes = `${(received / MIB).toFixed(1)} / ${totalMb}`;
      const english = `${sizes} MB (${percent}%)`;
      if (english !== lastEnglish) report([english, `${sizes.replaceAll('.', ',')} Mo (${percent} %)`]);
      lastEnglish = english;
    },
  });
}

/** The names of the cells in files and archives. An unreadable archive is skipped here: its conversion reports the reason. */
export async function cellsIn(files: readonly string[]): Promise<string[]> {
  const names = new Set<string>();
  const addCell = (path: string) => {
    if (BASE_CELL.test(path)) names.add(basename(path).replace(BASE_CELL, ''));
  };
  for (const file of files) {
    addCell(file);
    if (BASE_CELL.test(file)) continue;
    const archive = await openPromise(file).catch(() => null);
    try {
      if (archive) for await (const { fileName } of archive.eachEntry()) addCell(fileName);
    } catch {}
  }
  return [...names];
}

/** Copies and unpacks all cells with their updates into one folder. Returns the number of cells. */
async function collectCells(
  files: readonly string[],
  folder: string,
  signal: AbortSignal,
  onCell: (current: number, total: number) => void,
): Promise<number> {
  /** The function that copies or unpacks each file, by file name. */
  const copies = new Map<string, () => Promise<unknown>>();
  const archives: ZipFile[] = [];
  const archivedFiles: Entry[] = [];
  try {
    for (const file of files) {
      if (CELL_FILE.test(file)) {
        for (const path of await withUpdates(file)) {
          copies.set(basename(path), () => copyFile(path, join(folder, basename(path))));
        }
        continue;
      }
      const archive = await openPromise(file, { autoClose: false });
      archives.push(archive);
      for await (const entry of archive.eachEntry()) {
        const name = basename(entry.fileName);
        // A ZIP archive has each file name twice: in its directory, and in front of the file. If only the name in the directory
        // is damaged, the cell would be skipped without an error.
        const nameInHeader = (await archive.readLocalFileHeaderPromise(entry)).fileName;
        if (!nameInHeader.equals(entry.fileNameRaw) && CELL_FILE.test(nameInHeader.toString())) {
          throw new Fault([`${basename(file)} is damaged`, `${basename(file)} est endommagé`]);
        }
        if (!CELL_FILE.test(name)) continue;
        archivedFiles.push(entry);
        copies.set(name, async () => {
          const isIntact = await unpack(archive, entry, join(folder, name));
          if (!isIntact)
            throw new Fault([
              `${name} is damaged in ${basename(file)}`,
              `${name} est endommagé dans ${basename(file)}`,
            ]);
        });
      }
    }
    // A numbered file without a cell of the same name, such as CATALOG.031, isn't an update.
    for (const name of copies.keys()) {
      if (!copies.has(name.replace(CELL_FILE, '.000'))) copies.delete(name);
    }
    const total = [...copies.keys()].filter((name) => BASE_CELL.test(name)).length;
    if (total === 0)
      throw new Fault(['No .000 files found in ZIP', 'Aucun fichier .000 dans l’archive'], {
        code: 'noCells',
      });
    await ensureRoom(join(folder, 'any'), unpackedBytes(archivedFiles));
    let current = 0;
    for (const [name, copy] of copies) {
      signal.throwIfAborted();
      await copy();
      if (!BASE_CELL.test(name)) continue;
      current++;
      onCell(current, total);
    }
    return total;
  } finally {
    for (const archive of archives) archive.close();
  }
}

/** Unpacks a file. Returns whether its checksum is right. */
async function unpack(archive: ZipFile, entry: Entry, path: string): Promise<boolean> {
  let checksum = 0;
  async function* withChecksum(chunks: AsyncIterable<Buffer>) {
    for await (const chunk of chunks) {
      checksum = crc32(chunk, checksum);
      yield chunk;
    }
  }
  const bytes = await archive.openReadStreamPromise(entry);
  bytes.on('error', () => {}); // a truncated entry can fail after its last byte, when `pipeline` no longer listens
  await pipeline(bytes, withChecksum, createWriteStream(path));
  return checksum === entry.crc32;
}

/** Adds the updates that lie beside a cell, because sailors tend to choose the cell alone. */
async function withUpdates(cell: string): Promise<string[]> {
  if (!BASE_CELL.test(cell)) return [cell];
  const folder = dirname(cell);
  const stem = basename(cell).slice(0, -3);
  const names = await readdir(folder);
  return names
    .filter((name) => name.startsWith(stem) && CELL_FILE.test(name))
    .map((name) => join(folder, name));
}

/**
 * Memory options for Node. The converter creates so many short-lived objects that garbage collection takes half its
 * time without a larger young generation. The default heap, a quarter of a small computer's memory, is too small for
 * the chart cells of a whole US state.
 */
const MEMORY_OPTIONS = [
  '--max-semi-space-size=128',
  `--max-old-space-size=${Math.round(totalmem() / MIB / 2)}`,
];

async function runConverter(
  converter: string,
  cells: string,
  folder: string,
  signal: AbortSignal,
  report: (message: Words) => void,
): Promise<void> {
  if (!existsSync(converter)) throw new Error(`${basename(converter)} not found`);
  signal.throwIfAborted();
  const temporaryFolder = dirname(cells); // deleted after the conversion, also if the converter was killed
  const program = startProgram(
    process.execPath,
    [...MEMORY_OPTIONS, converter, cells, '-o', folder, '--json'],
    {
      env: { ...process.env, TMPDIR: temporaryFolder, TEMP: temporaryFolder, TMP: temporaryFolder },
      stdio: ['ignore', 'pipe', 'pipe'],
    },
  );
  endWithHost(program);
  let failure = '';
  program.process.stdout?.on('data', (chunk) => {
    const line = String(chunk).trim().split('\n').at(-1);
    const message = line && parsed<Words>(line);
    if (message) report(message);
  });
  program.process.stderr?.on('data', (chunk) => {
    failure += chunk;
  });
  const stop = () => void program.stop(3000);
  signal.addEventListener('abort', stop, { once: true });
  const { code, error } = await program.exited;
  signal.removeEventListener('abort', stop);
  signal.throwIfAborted();
  if (error) {
    throw new Fault([
      `Failed to start conversion: ${error.message}`,
      `La conversion n’a pas pu démarrer : ${error.message}`,
    ]);
  }
  if (code === 0) return;
  const fault = parsed<FaultReport>(failure.trim().split('\n').at(-1) ?? '');
  if (fault) throw new Fault(fault.words, fault);
  console.error('[enc] The converter has ended:', failure);
  throw new Fault([`Conversion failed (exit code ${code})`, `La conversion a échoué (code ${code})`]);
}

/** Parses the converter's output. Null for what Node itself has written there, for instance when its memory was full. */
function parsed<T>(output: string): T | null {
  try {
    return JSON.parse(output);
  } catch {
    return null;
  }
}
