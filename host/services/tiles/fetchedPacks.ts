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
import { isIndexed } from './mbtilesFile';

const REMOVED = '.removed';
/**
 * Delay between the removal of a pack and its deletion. Until then the removal can be undone. Short, because sailors remove packs
 * to free disk space.
 */
const DELETE_DELAY_MS = 60_000;

/** Worker script that adds an index. In a worker, because a pack can have gigabytes. */
const ADD_INDEX = `
  const { sqlite, path } = require('node:worker_threads').workerData;
  const file = new (require(sqlite).DatabaseSync)(path);
  file.exec('CREATE INDEX tile_place ON tiles (zoom_level, tile_column, tile_row)');
  file.close();`;

/** Adds the index without which a large pack is too slow to show. */
async function addMissingIndex(path: string): Promise<void> {
  // If the program was killed while it indexed an earlier pack, SQLite would apply that pack's journal to this one.
  await rm(`${path}-journal`, { force: true });
  if (isIndexed(path)) return;
  const sqlite = createRequire(import.meta.url).resolve('@photostructure/sqlite');
  await once(new Worker(ADD_INDEX, { eval: true, workerData: { sqlite, path } }), 'exit');
}

/** Age at which an unfinished download is deleted. Until then it can be resumed. */
const PART_KEPT_MS = 7 * DAY_MS;

/** Settings key of the list of packs. */
const FETCHED = 'fetchedPacks';
const Fetched = v.fallback(v.array(v.string()), []);

/**
 * The packs of chart tiles that the program has downloaded to a folder of its own. Only these are ever deleted: any other file,
 * also in the same folder, may be the sailor's only copy.
 */
export class FetchedPacks {
  private readonly folder: string;
  private readonly settings: DesktopSettings;
  private readonly deletions = new Map<string, NodeJS.Timeout>();

  constructor(folder: string, settings: DesktopSettings) {
    this.folder = folder;
    this.settings = settings;
  }

  pathOf = (id: string) => join(this.folder, `${id}.mbtiles`);

  private paths = () => v.parse(Fetched, this.settings.get(FETCHED, []));

  async add(path: string): Promise<void> {
    await this.settings.set(FETCHED, [...new Set([...this.paths(), path])]);
    // A pack that is too slow without its index is refused by `openMbtilesFile`.
    await addMissingIndex(path).catch((error: Error) => console.warn(`[charts] ${path}: ${error.message}`));
  }

  /** Renames a pack, and deletes it a minute later. Ignores all other files. */
  async remove(path: string): Promise<void> {
    if (!this.paths().includes(path)) return;
    await moveFile(path, path + REMOVED).catch((error: NodeJS.ErrnoException) => {
      if (error.code !== 'ENOENT') throw error;
    });
    clearTimeout(this.deletions.get(path));
    this.deletions.set(path, setTimeout(() => void this.delete(path + REMOVED), DELETE_DELAY_MS).unref());
  }

  /** Undoes `remove`. False when the pack is already deleted. */
  async bringBack(path: string): Promise<boolean> {
    if (!this.paths().includes(path)) return true;
    clearTimeout(this.deletions.get(path));
    if (!existsSync(path)) await moveFile(path + REMOVED, path).catch(() => {});
    return existsSync(path);
  }

  /** Deletes removed packs that the program had not deleted before it ended, and old unfinished downloads. */
  async deleteLeftovers(): Promise<void> {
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
