import { createReadStream, existsSync } from 'node:fs';
import { copyFile, link, mkdir, readdir, rename, rm, stat } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import type { Readable } from 'node:stream';
import { DatabaseSync } from '@photostructure/sqlite';
import type { ConvertedEncChart } from '../../../common/encCharts';

const CHART = '.mbtiles';
const REMOVED = '.removed';

/** A chart that is being written, or the journal of its file. */
export const isUnfinished = (file: string) => /\.part(-journal)?$/.test(file);

/** Keeps a folder's converted charts, each with the objects of its cells in a file beside it. */
export class ConvertedCharts {
  readonly folder: string;

  constructor(folder: string) {
    this.folder = folder;
  }

  pathOf = (id: string) => join(this.folder, id + CHART);
  private objectsOf = (id: string) => join(this.folder, `${id}.objects.json`);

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

  /** Puts a chart and its objects out of sight. They can be had back until the next start. */
  remove = (id: string) => this.move(id, '', REMOVED);

  /** A chart that was converted anew meanwhile stays. */
  restore = async (id: string) => existsSync(this.pathOf(id)) || this.move(id, REMOVED, '');

  /** Keeps a chart's files beside it, so that the one that is to replace it can be taken back until the next start. */
  async keepBeside(id: string): Promise<void> {
    if (!isPlain(id)) return;
    for (const path of [this.pathOf(id), this.objectsOf(id)]) {
      await rm(path + REMOVED, { force: true });
      await link(path, path + REMOVED).catch(() => copyFile(path, path + REMOVED)); // some disks have no links
    }
  }

  /** Puts a replaced chart back. False when it has gone. */
  async takeBack(id: string): Promise<boolean> {
    if (!isPlain(id) || !existsSync(this.pathOf(id) + REMOVED)) return false;
    await this.move(id, REMOVED, '');
    return true;
  }

  /** Also deletes what a conversion has left that was killed with the program. */
  async deleteRemoved(): Promise<void> {
    const files = await readdir(this.folder).catch(() => []);
    for (const file of files) {
      if (file.endsWith(REMOVED) || isUnfinished(file)) await rm(join(this.folder, file), { force: true });
    }
  }

  private async move(id: string, from: string, to: string): Promise<void> {
    if (!isPlain(id)) return;
    for (const path of [this.pathOf(id), this.objectsOf(id)]) {
      await rename(path + from, path + to).catch((error: NodeJS.ErrnoException) => {
        if (error.code !== 'ENOENT') throw error;
      });
    }
  }
}

/** The id comes from the page, and becomes part of a path. */
export const isPlain = (id: string) => id !== '' && id !== '.' && id !== '..' && !/[/\\]/.test(id);

function described(path: string): Pick<ConvertedEncChart, 'cells' | 'unread' | 'view'> {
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
        ...(north !== undefined && { view: [west, south, east, north] }),
      };
    } finally {
      chart.close();
    }
  } catch {
    return { cells: [], unread: [] }; // a chart that the sailor has put there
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
