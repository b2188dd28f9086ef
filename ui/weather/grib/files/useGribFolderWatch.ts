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

  /** The files of this scan and of those just before it: several that are saved together seldom arrive in the same scan. */
  let arrived: GribFile[] = [];
  let isReading = false;

  /** Reads the new files of a folder, the newest forecast first. */
  async function readNewFiles(folder: WatchedFolder, modifiedAt: Map<string, number>): Promise<GribFile[]> {
    const files = await changedFiles(folder, modifiedAt);
    if (files.length === 0) arrived = [];
    const gribs: GribFile[] = [];
    for (const file of files) {
      // An unreadable file may not be complete yet. It is tried again when it changes.
      const grib = await parseGribFile(file).catch(() => null);
      if (grib && grib.timeSteps.length > 0) gribs.push(grib);
    }
    return newestFirst(gribs);
  }

  async function importChanges(folder: WatchedFolder, modifiedAt: Map<string, number>, signal: AbortSignal) {
    if (isReading) return; // a large file takes longer than the pause between two scans
    isReading = true;
    try {
      const permission = (await folder.queryPermission?.({ mode: 'read' })) ?? 'granted';
      if (permission !== 'granted') throw new Error('permission');
      const gribs = await readNewFiles(folder, modifiedAt);
      arrived = newestFirst([...gribs, ...arrived]);
      const [newest] = arrived;
      if (signal.aborted || gribs.length === 0 || !newest) return;
      set({ lastImported: newest.filename, problem: null });
      const { importGrib, showOther } = useGribStack.getState();
      for (const grib of gribs.toReversed()) void importGrib(grib); // the last one is on the chart
      if (!gribs.includes(newest)) void showOther(newest);
    } catch {
      if (!signal.aborted) set({ problem: gribImport.watchPermission });
    } finally {
      isReading = false;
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
        arrived = [];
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
