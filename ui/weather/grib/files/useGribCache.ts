import { create } from 'zustand';
import { messageOf } from '../../../../common/messageOf';
import { contentLanguage } from '../../../core/i18n/language';
import { defineTexts, textsIn } from '../../../core/i18n/texts';
import { offerUndo } from '../../../core/kit/undo';
import { reportProblem } from '../../../core/store/problems';
import type { GribFile } from '../decode/gribFile';
import {
  clearGribCache,
  type GribCacheEntry,
  listCachedGribAgain,
  listCachedGribs,
  saveGribToCache,
  unlistCachedGrib,
} from './gribCache';

export const gribCache = defineTexts({
  deleted: ['Forecast file {{filename}} deleted', 'Fichier météo {{filename}} supprimé'],
  notKept: [
    'The forecast file "{{filename}}" is in use, but could not be kept for the next start: {{message}}',
    "Le fichier météo « {{filename}} » est utilisé, mais n'a pas pu être conservé : {{message}}",
  ],
});

type CacheList =
  { phase: 'loading' } | { phase: 'ready'; entries: GribCacheEntry[] } | { phase: 'failed'; message: string };

interface GribCacheStore {
  list: CacheList;
  refreshCache(): Promise<void>;
  /** The kept file's entry; null when it could not be kept, which the sailor is then told. */
  saveToCache(file: GribFile): Promise<GribCacheEntry | null>;
  deleteEntry(entry: GribCacheEntry): Promise<void>;
  clearCache(): Promise<void>;
}

export const useGribCache = create<GribCacheStore>()((set, get) => ({
  list: { phase: 'loading' },
  async refreshCache() {
    try {
      set({ list: { phase: 'ready', entries: await listCachedGribs() } });
    } catch (error) {
      set({ list: { phase: 'failed', message: messageOf(error) } });
    }
  },
  async saveToCache(file) {
    try {
      return await saveGribToCache(file);
    } catch (error) {
      const values = { filename: file.filename, message: messageOf(error) };
      reportProblem({ id: 'grib-cache', text: gribCache.notKept, values });
      return null;
    } finally {
      await get().refreshCache();
    }
  },
  async deleteEntry(entry) {
    try {
      await unlistCachedGrib(entry.id);
      offerUndo(textsIn(contentLanguage())(gribCache.deleted, { filename: entry.filename }), async () => {
        await listCachedGribAgain(entry).catch((error) => console.warn('[grib-cache] undo failed', error));
        await get().refreshCache();
      });
    } catch (error) {
      console.warn('[grib-cache] delete failed', error);
    }
    await get().refreshCache();
  },
  async clearCache() {
    await clearGribCache().catch((error) => console.warn('[grib-cache] clear failed', error));
    await get().refreshCache();
  },
}));
