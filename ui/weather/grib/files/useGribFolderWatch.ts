import { create } from 'zustand';
import type { Text } from '../../../core/i18n/texts';
import { oneAtATime } from '../../../core/oneAtATime';
import type { GribFile } from '../decode/gribFile';
import { parseGribFile } from '../decode/parseGribClient';
import { gribImport } from '../texts';
import { newestFirst } from './mergeGribFiles';
import { useGribStack } from './useGribStack';

const GRIB_FILE_EXTENSIONS = ['.grb', '.grib', '.grib2', '.grb2'];
const GRIB_FOLDER_POLL_MS = 5000;

export const isGribFileName = (name: string) =>
  GRIB_FILE_EXTENSIONS.some((extension) => name.toLowerCase().endsWith(extension));

/** The browser's folder access. Some browsers lack it, and so do TypeScript's own types. */
export interface WatchedFolder {
  name: string;
  values(): AsyncIterable<{ kind: string; name: string; getFile?(): Promise<File> }>;
  queryPermission?(options: { mode: 'read' }): Promise<PermissionState>;
}
type FolderPicker = (options: { mode: 'read' }) => Promise<WatchedFolder>;
const folderPicker = () => (globalThis as { showDirectoryPicker?: FolderPicker }).showDirectoryPicker;

interface GribFolderWatchStore {
  /** Null while no folder is watched. */
  folderName: string | null;
  lastImported: string | null;
  problem: Text | null;
  startWatching(): Promise<void>;
  stopWatching(): void;
}

/** Returns the files that are new or have changed since the last call. `modifiedAt` holds the last change of each. */
async function changedFiles(folder: WatchedFolder, modifiedAt: Map<string, number>): Promise<File[]> {
  const files: File[] = [];
  for await (const entry of folder.values()) {
    if (entry.kind !== 'file' || !entry.getFile || !isGribFileName(entry.name)) continue;
    const file = await entry.getFile();
    // A file's date may also go back: a program that copies it sets the date of the original at the end.
    if (file.lastModified === modifiedAt.get(file.name)) continue;
    modifiedAt.set(file.name, file.lastModified);
    files.push(file);
  }
  return files;
}

/** Store that watches a folder and imports each new GRIB file, also while its panel is closed, until it is stopped. */
export const useGribFolderWatch = create<GribFolderWatchStore>()((set) => {
  /** Ends the previous watch and returns the signal for the next one. */
  const cancelPrevious = oneAtATime();

  async function importChanges(folder: WatchedFolder, modifiedAt: Map<string, number>, signal: AbortSignal) {
    try {
      const permission = (await folder.queryPermission?.({ mode: 'read' })) ?? 'granted';
      if (permission !== 'granted') throw new Error('permission');
      const gribs: GribFile[] = [];
      for (const file of await changedFiles(folder, modifiedAt)) {
        // An unreadable file may not be complete yet. It is tried again when it changes.
        const grib = await parseGribFile(file).catch(() => null);
        if (grib && grib.timeSteps.length > 0) gribs.push(grib);
      }
      for (const grib of newestFirst(gribs).toReversed()) {
        if (signal.aborted) return;
        set({ lastImported: grib.filename, problem: null });
        await useGribStack.getState().importGrib(grib);
      }
    } catch {
      if (!signal.aborted) set({ problem: gribImport.watchPermission });
    }
  }

  return {
    folderName: null,
    lastImported: null,
    problem: null,
    async startWatching() {
      const pickFolder = folderPicker();
      if (!pickFolder) return set({ problem: gribImport.watchNotSupported });
      try {
        const folder = await pickFolder({ mode: 'read' });
        const signal = cancelPrevious();
        const modifiedAt = new Map<string, number>();
        set({ folderName: folder.name, lastImported: null, problem: null });
        await changedFiles(folder, modifiedAt).catch(() => {}); // existing files count as seen and aren't imported
        if (signal.aborted) return;
        const timer = setInterval(() => importChanges(folder, modifiedAt, signal), GRIB_FOLDER_POLL_MS);
        signal.addEventListener('abort', () => clearInterval(timer));
      } catch (error) {
        const isCancelled = (error as Error).name === 'AbortError'; // the sailor has closed the picker
        if (!isCancelled) set({ problem: gribImport.watchPermission });
      }
    },
    stopWatching() {
      cancelPrevious();
      set({ folderName: null, lastImported: null, problem: null });
    },
  };
});
