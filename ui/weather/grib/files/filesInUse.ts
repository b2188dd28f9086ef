import * as v from 'valibot';
import { followOtherWindows, sendToOtherWindows } from '../../../core/store/smallStore';
import { storedList, transientKey, workspaceKey } from '../../../core/store/storedValue';

const FileInUse = v.object({
  /** Identifies it in the cache. Null until the file is cached. */
  id: v.nullable(v.string()),
  filename: v.string(),
  referenceTime: v.nullable(v.number()),
  /** It isn't on the chart, but still warns. */
  isOther: v.optional(v.boolean()),
});
export type FileInUse = v.InferOutput<typeof FileInUse>;

/** The stored list of the files in use in all windows, for the next start. The cache keeps them. */
export const storedFilesInUse = storedList(transientKey(workspaceKey('brivanta-active-grib-sig')), FileInUse);

const CHANGED = 'files-in-use-of-brivanta';
/** Notifies other windows that the stored list or the cache has other files in use. */
export const announceFilesInUse = () => sendToOtherWindows(CHANGED, `${Date.now()} ${Math.random()}`);
/** Subscribes to such changes in other windows. Returns the unsubscribe function. */
export const onFilesInUseElsewhere = (act: () => void) => followOtherWindows(CHANGED, act);
