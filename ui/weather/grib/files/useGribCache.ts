import { create } from 'zustand';
import { errorMessage } from '../../../core/i18n/textError';
import { defineTexts, type Message } from '../../../core/i18n/texts';
import { offerUndo } from '../../../core/kit/undo';
import { reportProblem } from '../../../core/store/problems';
import type { GribFile } from '../decode/gribFile';
import {
  type GribCacheEntry,
  listCachedGribAgain,
  listCachedGribs,
  saveGribToCache,
  unlistCachedGrib,
} from './gribCache';

export const gribCache = defineTexts({
  deleted: {
    one: ['Forecast file {{filename}} deleted', 'Fichier météo {{filename}} supprimé'],
    other: ['{{count}} forecast files deleted', '{{count}} fichiers météo supprimés'],
  },
  notKept: [
    'The forecast file "{{filename}}" is in use, but could not be kept for the next start: {{message}}',
    'Le fichier météo « {{filename}} » est utilisé, mais n’a pas pu être conservé : {{message}}',
  ],
});

type CacheList =
  { phase: 'loading' } | { phase: 'ready'; entries: GribCacheEntry[] } | { phase: 'failed'; reason: Message };

interface GribCacheStore {
  list: CacheList;
  refreshCache(): Promise<void>;
  /** Like `saveGribToCache`, but updates `list`, and after a failure shows a message and returns null. */
  saveToCache(file: GribFile): Promise<GribCacheEntry | null>;
  /** The files are deleted at the next start. Until then this can be undone. */
  deleteEntries(entries: readonly GribCacheEntry[]): Promise<void>;
}

/** Store of the list of cached GRIB files, for the panel and for saving. */
export const useGribCache = create<GribCacheStore>()((set, get) => ({
  list: { phase: 'loading' },
  async refreshCache() {
    try {
      set({ list: { phase: 'ready', entries: await listCachedGribs() } });
    } catch (error) {
      set({ list: { phase: 'failed', reason: errorMessage(error) } });
    }
  },
  async saveToCache(file) {
    try {
      return await saveGribToCache(file);
    } catch (error) {
      const values = { filename: file.filename, message: errorMessage(error) };
      reportProblem({ id: 'grib-cache', text: gribCache.notKept, values });
      return null;
    } finally {
      await get().refreshCache();
    }
  },
  async deleteEntries(entries) {
    try {
      for (const { id } of entries) await unlistCachedGrib(id);
      const values = { filename: entries[0]?.filename ?? '', count: entries.length };
      offerUndo({ text: gribCache.deleted, values }, async () => {
        for (const entry of entries)
          await listCachedGribAgain(entry).catch((error) => console.warn('[grib-cache] undo failed', error));
        await get().refreshCache();
      });
    } catch (error) {
      console.warn('[grib-cache] delete failed', error);
    }
    await get().refreshCache();
  },
}));
