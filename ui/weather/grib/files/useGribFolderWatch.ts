import { create } from 'zustand';
import type { Text } from '../../../core/i18n/texts';
import { parseGribFile } from '../decode/parseGribClient';
import { gribImport } from '../texts';
import { useGribStack } from './useGribStack';

const GRIB_FILE_EXTENSIONS = ['.grb', '.grib', '.grib2', '.grb2'];
const GRIB_FOLDER_POLL_MS = 5000;

export const isGribFileName = (name: string) =>
  GRIB_FILE_EXTENSIONS.some((extension) => name.toLowerCase().endsWith(extension));

/** The parts of the browser's folder access that aren't in every browser, nor in the types. */
export interface WatchedFolder {
  name: string;
  values(): AsyncIterable<{ kind: string; name: string; getFile?(): Promise<File> }>;
  queryPermission?(options: { mode: 'read' }): Promise<PermissionState>;
}
type FolderPicker = (options: { mode: 'read' }) => Promise<WatchedFolder>;
const folderPicker = () => (globalThis as { showDirectoryPicker?: FolderPicker }).showDirectoryPicker;

interface GribFolderWatchStore {
  /** Null while nothing is watched. */
  folderName: string | null;
  lastImported: string | null;
  problem: Text | null;
  startWatching(): Promise<void>;
  stopWatching(): void;
}

/** Takes every new forecast file of a folder into use. Goes on while its panel is closed, until it is stopped. */
export const useGribFolderWatch = create<GribFolderWatchStore>()((set) => {
  let timer: ReturnType<typeof setInterval> | undefined;
  /** When each file was last changed. */
  let seen = new Map<string, number>();

  /** The files that are new or have changed since the last look. */
  async function changedFiles(folder: WatchedFolder): Promise<File[]> {
    const changed: File[] = [];
    for await (const entry of folder.values()) {
      if (entry.kind !== 'file' || !entry.getFile || !isGribFileName(entry.name)) continue;
      const file = await entry.getFile();
      if (file.lastModified <= (seen.get(file.name) ?? Number.NEGATIVE_INFINITY)) continue;
      seen.set(file.name, file.lastModified);
      changed.push(file);
    }
    return changed;
  }

  async function look(folder: WatchedFolder, watch: Map<string, number>) {
    try {
      const permission = (await folder.queryPermission?.({ mode: 'read' })) ?? 'granted';
      if (permission !== 'granted') throw new Error('permission');
      for (const file of await changedFiles(folder)) {
        // A file that can't be read, perhaps for not being whole yet, is tried again when it changes.
        const grib = await parseGribFile(file).catch(() => null);
        if (watch !== seen || !grib || grib.timeSteps.length === 0) continue;
        set({ lastImported: file.name, problem: null });
        await useGribStack.getState().importGrib(grib);
      }
    } catch {
      if (watch === seen) set({ problem: gribImport.watchPermission });
    }
  }

  return {
    folderName: null,
    lastImported: null,
    problem: null,
    async startWatching() {
      const pick = folderPicker();
      if (!pick) return set({ problem: gribImport.watchNotSupported });
      try {
        const folder = await pick({ mode: 'read' });
        clearInterval(timer);
        const watch = new Map<string, number>();
        seen = watch;
        set({ folderName: folder.name, lastImported: null, problem: null });
        // What lies there already isn't news.
        await changedFiles(folder).catch(() => {});
        if (watch === seen) timer = setInterval(() => look(folder, watch), GRIB_FOLDER_POLL_MS);
      } catch (error) {
        // Who closes the picker has changed their mind.
        if ((error as Error).name !== 'AbortError') set({ problem: gribImport.watchPermission });
      }
    },
    stopWatching() {
      clearInterval(timer);
      seen = new Map();
      set({ folderName: null, lastImported: null, problem: null });
    },
  };
});
