import { createReadStream, existsSync } from 'node:fs';
import { mkdir, readdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { DatabaseSync } from '@photostructure/sqlite';
import type { ConvertedEncChart } from '../../../common/encCharts';

const CHART = '.mbtiles';
const REMOVED = '.removed';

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
          unread: unreadCells(this.pathOf(id)),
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

  async deleteRemoved(): Promise<void> {
    const files = await readdir(this.folder).catch(() => []);
    for (const file of files) if (file.endsWith(REMOVED)) await rm(join(this.folder, file), { force: true });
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

function unreadCells(path: string): string[] {
  try {
    const chart = new DatabaseSync(path, { readOnly: true });
    try {
      const found = chart.prepare("SELECT value FROM metadata WHERE name = 'unread'").get() as {
        value?: string;
      };
      return found?.value ? found.value.split(',') : [];
    } finally {
      chart.close();
    }
  } catch {
    return []; // a chart that the sailor has put there
  }
}
