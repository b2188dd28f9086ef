import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { readdir, rm, stat } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import * as v from 'valibot';
import { DAY_MS } from '../../../common/utcTime';
import { moveFile } from '../../moveFile.mjs';
import type { DesktopSettings } from '../../store';
import { isSorted } from './mbtilesFile';

const REMOVED = '.removed';
/** Longer than the page offers to undo a deletion. Packs are large: the sailor deletes them to have room. */
const KEPT_MS = 60_000;

/** Runs beside the host: a pack may have gigabytes. */
const SORT = `
  const { sqlite, path } = require('node:worker_threads').workerData;
  const file = new (require(sqlite).DatabaseSync)(path);
  file.exec('CREATE INDEX tile_place ON tiles (zoom_level, tile_column, tile_row)');
  file.close();`;

/** Without an index a large pack is too slow to show. */
async function sort(path: string): Promise<void> {
  await rm(`${path}-journal`, { force: true }); // of an earlier pack, when the program was killed over this work
  if (isSorted(path)) return;
  const sqlite = createRequire(import.meta.url).resolve('@photostructure/sqlite');
  await once(new Worker(SORT, { eval: true, workerData: { sqlite, path } }), 'exit');
}

/** A download that was cancelled or broke off can be taken up again so long. */
const PART_KEPT_MS = 7 * DAY_MS;

const FETCHED = 'fetchedPacks';
const Fetched = v.fallback(v.array(v.string()), []);

/**
 * The packs of chart tiles that the program has fetched into a folder of its own. Only these are ever deleted: another
 * file may be the sailor's only copy, also one that he has put into the same folder.
 */
export class FetchedPacks {
  private readonly folder: string;
  private readonly settings: DesktopSettings;
  private readonly ends = new Map<string, NodeJS.Timeout>();

  constructor(folder: string, settings: DesktopSettings) {
    this.folder = folder;
    this.settings = settings;
  }

  pathOf = (id: string) => join(this.folder, `${id}.mbtiles`);

  private paths = () => v.parse(Fetched, this.settings.get(FETCHED, []));

  async add(path: string): Promise<void> {
    await this.settings.set(FETCHED, [...new Set([...this.paths(), path])]);
    await sort(path).catch((error: Error) => console.warn(`[charts] ${path}: ${error.message}`)); // see who opens it
  }

  /** Puts a pack out of sight, and deletes it a little later. Leaves all other files alone. */
  async remove(path: string): Promise<void> {
    if (!this.paths().includes(path)) return;
    await moveFile(path, path + REMOVED).catch((error: NodeJS.ErrnoException) => {
      if (error.code !== 'ENOENT') throw error;
    });
    clearTimeout(this.ends.get(path));
    this.ends.set(path, setTimeout(() => void this.delete(path + REMOVED), KEPT_MS).unref());
  }

  /** False when the pack has been deleted since. */
  async bringBack(path: string): Promise<boolean> {
    if (!this.paths().includes(path)) return true;
    clearTimeout(this.ends.get(path));
    if (!existsSync(path)) await moveFile(path + REMOVED, path).catch(() => {});
    return existsSync(path);
  }

  /** What was removed just before the last end of the program, and the parts of packs that nobody has gone on with. */
  async deleteLeftOvers(): Promise<void> {
    const files = await readdir(this.folder).catch(() => []);
    for (const path of files.map((file) => join(this.folder, file))) {
      const isOldPart = async () => Date.now() - (await stat(path)).mtimeMs > PART_KEPT_MS;
      if (path.endsWith(REMOVED) || (/\.part(\.json)?$/.test(path) && (await isOldPart())))
        await this.delete(path);
    }
  }

  private delete = (path: string) =>
    rm(path, { force: true }).catch((error: Error) =>
      console.warn(`[charts] ${path} stays until the next start: ${error.message}`),
    );
}
