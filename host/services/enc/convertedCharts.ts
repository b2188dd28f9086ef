import { createReadStream, existsSync } from 'node:fs';
import { mkdir, readdir, rm, stat } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import type { Readable } from 'node:stream';
import { DatabaseSync } from '@photostructure/sqlite';
import type { ConvertedEncChart } from '../../../common/encCharts';
import { moveFile } from '../../moveFile.mjs';
import { ALL_RULES } from './chartFile';

const CHART = '.mbtiles';

/** Where a chart and its objects can stand. Each is the end of their names, but `MADE` that of a folder. */
const SHOWN = '';
const REMOVED = '.removed';
const REPLACED = '.former';
const MADE = '.part';
type Place = typeof SHOWN | typeof REMOVED | typeof REPLACED | typeof MADE;

const isLeftOver = (file: string) => /\.(removed|former|part|part-journal)$/.test(file);

/** Keeps a folder's converted charts, each with the objects of its cells in a file beside it. */
export class ConvertedCharts {
  readonly folder: string;

  constructor(folder: string) {
    this.folder = folder;
  }

  pathOf = (id: string, place: Place = SHOWN) => this.place(id + CHART, id, place);
  private readonly objectsOf = (id: string, place: Place = SHOWN) =>
    this.place(`${id}.objects.json`, id, place);
  /** Where the converter leaves a new chart and its objects. */
  madeFolderOf = (id: string) => join(this.folder, id + MADE);

  private place(file: string, id: string, place: Place): string {
    return place === MADE ? join(this.madeFolderOf(id), file) : join(this.folder, file + place);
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
          ...described(this.pathOf(id)),
        };
      }),
    );
  }

  async ensureFolder(): Promise<string> {
    await mkdir(this.folder, { recursive: true });
    return this.folder;
  }

  /** Null for a chart without any. */
  objects(id: string): Readable | null {
    const path = this.objectsOf(id);
    return isPlain(id) && existsSync(path) ? createReadStream(path) : null;
  }

  /** The cells that the shown chart holds, and the new one lacks because their own files are damaged. */
  cellsLostBy(id: string): string[] {
    const { unread } = described(this.pathOf(id, MADE));
    return described(this.pathOf(id)).cells.flatMap(({ name }) => (unread.includes(name) ? name : []));
  }

  /** Puts a chart and its objects out of sight. They can be had back until the next start. */
  remove = (id: string) => this.move(id, SHOWN, REMOVED);

  /** A chart that was converted anew meanwhile stays. */
  restore = async (id: string) => existsSync(this.pathOf(id)) || this.move(id, REMOVED, SHOWN);

  /** Shows what the converter has made. An earlier chart goes aside, and comes back when that fails. */
  async replace(id: string): Promise<void> {
    for (const path of [this.pathOf(id, REPLACED), this.objectsOf(id, REPLACED)])
      await rm(path, { force: true });
    try {
      await this.move(id, SHOWN, REPLACED);
      await this.move(id, MADE, SHOWN);
    } catch (error) {
      await this.bringBack(id); // needs the folder, also at the next start
      await this.forgetMade(id);
      throw error;
    }
    await this.forgetMade(id);
  }

  /** Puts a replaced chart back, as if it had just been converted. False when it has gone. */
  async takeBack(id: string): Promise<boolean> {
    if (!isPlain(id) || !existsSync(this.pathOf(id, REPLACED))) return false;
    await mkdir(this.madeFolderOf(id), { recursive: true });
    await this.move(id, REPLACED, MADE);
    await this.replace(id);
    return true;
  }

  forgetMade = (id: string) => rm(this.madeFolderOf(id), { recursive: true, force: true });

  /** Also ends a replacement that was killed with the program. */
  async deleteRemoved(): Promise<void> {
    const files = await readdir(this.folder).catch(() => []);
    for (const file of files) {
      if (file.endsWith(CHART + REPLACED)) await this.bringBack(file.slice(0, -(CHART + REPLACED).length));
    }
    for (const file of files.filter(isLeftOver)) {
      await rm(join(this.folder, file), { recursive: true, force: true });
    }
  }

  /** Undoes half a replacement: marks of one edition must never stand over the depths of another. */
  private async bringBack(id: string): Promise<void> {
    if (existsSync(this.pathOf(id))) return;
    if (!existsSync(this.objectsOf(id, MADE))) await rm(this.objectsOf(id), { force: true }); // they are the new ones
    await this.move(id, REPLACED, SHOWN);
  }

  /** A chart is the last to come and the first to go, so that it never stands without its objects. */
  private async move(id: string, from: Place, to: Place): Promise<void> {
    if (!isPlain(id)) return;
    const paths = [this.objectsOf, this.pathOf].map((pathOf) => [pathOf(id, from), pathOf(id, to)] as const);
    for (const [source, target] of to === SHOWN ? paths : paths.reverse()) {
      await moveFile(source, target).catch((error: NodeJS.ErrnoException) => {
        if (error.code !== 'ENOENT') throw error;
      });
    }
  }
}

/** The id comes from the page, and becomes part of a path. */
export const isPlain = (id: string) => id !== '' && id !== '.' && id !== '..' && !/[/\\]/.test(id);

function described(path: string): Pick<ConvertedEncChart, 'cells' | 'unread' | 'view' | 'lacksRules'> {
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
    return { cells: [], unread: [], lacksRules: false }; // a chart that the sailor has put there
  }
}

/** Of a newer edition, so many cells may be withdrawn. */
const WITHDRAWN_SHARE = 0.1;

/**
 * A chart's name for files of the sailor's own: converting them again, or a newer edition, replaces the chart. Archives of
 * other waters often have the same name, and must not. `cellsOf` tells of the charts that are there, or soon will be.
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
  const losesCells = (taken: string) => {
    const known = cellsOf.get(taken) ?? [];
    return known.filter((cell) => !cells.includes(cell)).length > WITHDRAWN_SHARE * known.length;
  };
  let free = id;
  for (let number = 2; losesCells(free); number++) free = `${id}-${number}`;
  return free;
}
