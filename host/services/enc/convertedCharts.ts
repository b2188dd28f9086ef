import { createReadStream, existsSync } from 'node:fs';
import { mkdir, readdir, rm, stat } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import type { Readable } from 'node:stream';
import { DatabaseSync } from '@photostructure/sqlite';
import type { ConvertedEncChart } from '../../../common/encCharts';
import { moveFile } from '../../moveFile.mjs';
import { ALL_RULES } from './chartFile';

const CHART = '.mbtiles';

/**
 * The states of a chart and its objects. Each state is a suffix of the file names, empty for the shown chart. New files lie in a
 * folder with the suffix instead.
 */
const SHOWN = '';
const REMOVED = '.removed';
const REPLACED = '.former';
const NEW = '.part';
type State = typeof SHOWN | typeof REMOVED | typeof REPLACED | typeof NEW;

const isLeftover = (file: string) => /\.(removed|former|part|part-journal)$/.test(file);

/** The converted charts in a folder, each with a second file for the objects of its cells. */
export class ConvertedCharts {
  readonly folder: string;

  constructor(folder: string) {
    this.folder = folder;
  }

  pathOf = (id: string, state: State = SHOWN) => this.pathIn(state, id, id + CHART);
  private readonly objectsPathOf = (id: string, state: State = SHOWN) =>
    this.pathIn(state, id, `${id}.objects.json`);
  /** The folder to which the converter writes a new chart and its objects. */
  newFolderOf = (id: string) => join(this.folder, id + NEW);

  private pathIn(state: State, id: string, file: string): string {
    return state === NEW ? join(this.newFolderOf(id), file) : join(this.folder, file + state);
  }

  async list(): Promise<ConvertedEncChart[]> {
    const entries = await readdir(this.folder, { withFileTypes: true }).catch(() => []);
    const ids = entries.flatMap((entry) =>
      entry.isFile() && entry.name.endsWith(CHART) ? entry.name.slice(0, -CHART.length) : [],
    );
    return Promise.all(
      ids.map(async (id) => {
        const { size, mtimeMs } = await stat(this.pathOf(id));
        return {
          id,
          name: id,
          sizeMb: size / 1024 ** 2,
          convertedAt: mtimeMs,
          ...readDescription(this.pathOf(id)),
        };
      }),
    );
  }

  async ensureFolder(): Promise<string> {
    await mkdir(this.folder, { recursive: true });
    return this.folder;
  }

  /** The objects of a chart's cells, as JSON; null when there are none. */
  objects(id: string): Readable | null {
    const path = this.objectsPathOf(id);
    return isSafeId(id) && existsSync(path) ? createReadStream(path) : null;
  }

  /** The cells of the shown chart that the new one lacks because their files are damaged. */
  cellsLostBy(id: string): string[] {
    const { unread } = readDescription(this.pathOf(id, NEW));
    return readDescription(this.pathOf(id)).cells.flatMap(({ name }) => (unread.includes(name) ? name : []));
  }

  /** Removes a chart and its objects. They can be restored until the next start. */
  remove = (id: string) => this.move(id, SHOWN, REMOVED);

  /** Undoes `remove`, unless there is a new chart with the same id. */
  restore = async (id: string) => existsSync(this.pathOf(id)) || this.move(id, REMOVED, SHOWN);

  /** Replaces a chart by the new one. If that fails, the old one stays. */
  async replace(id: string): Promise<void> {
    for (const path of [this.pathOf(id, REPLACED), this.objectsPathOf(id, REPLACED)])
      await rm(path, { force: true });
    try {
      await this.move(id, SHOWN, REPLACED);
      await this.move(id, NEW, SHOWN);
    } catch (error) {
      await this.rollBack(id); // before the new files are deleted, because it checks which of them exist
      await this.deleteNew(id);
      throw error;
    }
    await this.deleteNew(id);
  }

  /** Undoes the last `replace`; a second call redoes it. False when the replaced chart is already deleted. */
  async restoreReplaced(id: string): Promise<boolean> {
    if (!isSafeId(id) || !existsSync(this.pathOf(id, REPLACED))) return false;
    await mkdir(this.newFolderOf(id), { recursive: true });
    await this.move(id, REPLACED, NEW);
    await this.replace(id);
    return true;
  }

  deleteNew = (id: string) => rm(this.newFolderOf(id), { recursive: true, force: true });

  /** At the start: rolls back a replacement that was killed with the program, and deletes removed and replaced charts. */
  async cleanUp(): Promise<void> {
    const files = await readdir(this.folder).catch(() => []);
    for (const file of files) {
      if (file.endsWith(CHART + REPLACED)) await this.rollBack(file.slice(0, -(CHART + REPLACED).length));
    }
    for (const file of files.filter(isLeftover)) {
      await rm(join(this.folder, file), { recursive: true, force: true });
    }
  }

  /** Undoes an unfinished replacement, so that the marks of one edition never appear over the depths of another. */
  private async rollBack(id: string): Promise<void> {
    if (existsSync(this.pathOf(id))) return;
    // If the new objects file is no longer in its folder, it has already been moved into place.
    if (!existsSync(this.objectsPathOf(id, NEW))) await rm(this.objectsPathOf(id), { force: true });
    await this.move(id, REPLACED, SHOWN);
  }

  /** Moves both files in such an order that a chart is never shown without its objects. */
  private async move(id: string, from: State, to: State): Promise<void> {
    if (!isSafeId(id)) return;
    const paths = [this.objectsPathOf, this.pathOf].map(
      (pathOf) => [pathOf(id, from), pathOf(id, to)] as const,
    );
    for (const [source, target] of to === SHOWN ? paths : paths.reverse()) {
      await moveFile(source, target).catch((error: NodeJS.ErrnoException) => {
        if (error.code !== 'ENOENT') throw error;
      });
    }
  }
}

/** Whether an id is safe as part of a path: it comes from the page. */
export const isSafeId = (id: string) => id !== '' && id !== '.' && id !== '..' && !/[/\\]/.test(id);

/** Reads a chart's metadata. */
function readDescription(path: string): Pick<ConvertedEncChart, 'cells' | 'unread' | 'view' | 'lacksRules'> {
  try {
    const chart = new DatabaseSync(path, { readOnly: true });
    try {
      const find = chart.prepare('SELECT value FROM metadata WHERE name = ?');
      const list = (name: string) =>
        (find.get(name) as { value?: string } | undefined)?.value?.split(',').filter(Boolean) ?? [];
      const [west = 0, south = 0, east = 0, north] = list('view').map(Number);
      return {
        cells: list('cells').map((cell) => {
          const [name = '', date = ''] = cell.split(' ');
          return { name, date };
        }),
        unread: list('unread'),
        lacksRules: list('cells').length > 0 && list('rules')[0] !== ALL_RULES,
        ...(north !== undefined && { view: [west, south, east, north] }),
      };
    } finally {
      chart.close();
    }
  } catch {
    return { cells: [], unread: [], lacksRules: false }; // not made by this program: the sailor has put the file there
  }
}

/** Maximum share of a chart's cells that a newer edition may lack. Files that lack more become a separate chart. */
const MAX_WITHDRAWN_SHARE = 0.1;

/**
 * The id of the chart for the sailor's own files, made of the first file's name. The same files, or a newer edition of them,
 * get the id of their earlier chart, and so replace it. Files with other cells often have the same name; their id gets a number
 * at the end. `cellsOf` has the cells of all present and planned charts, by their ids.
 */
export function chartIdFor(
  files: readonly string[],
  cells: readonly string[],
  cellsOf: ReadonlyMap<string, readonly string[]>,
): string {
  const [first = ''] = [...files].sort();
  const name = basename(first, extname(first))
    .replace(/[^\w-]+/g, '-')
    .slice(0, 60);
  const id = files.length > 1 ? `${name}-and-${files.length - 1}-more` : name;
  const hasOtherCells = (chartId: string) => {
    const chartCells = cellsOf.get(chartId) ?? [];
    const missing = chartCells.filter((cell) => !cells.includes(cell));
    return missing.length > MAX_WITHDRAWN_SHARE * chartCells.length;
  };
  let usableId = id;
  for (let number = 2; hasOtherCells(usableId); number++) usableId = `${id}-${number}`;
  return usableId;
}
