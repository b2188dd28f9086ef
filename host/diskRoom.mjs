// Plain JavaScript, because the launcher needs it too.
import { statfs } from 'node:fs/promises';
import { dirname } from 'node:path';

const MIB = 1024 ** 2;
/** What stays free on the disk, for what the sailor makes. */
const KEPT_FREE = 500 * MIB;

export class NoRoom extends Error {}

/**
 * What the disk of a folder can still take.
 * @param {string} folder
 */
export async function freeBytes(folder) {
  const { bavail, bsize } = await statfs(folder);
  return bavail * bsize;
}

/**
 * Throws when that many bytes beside a file would leave too little of the disk.
 * @param {string} path
 * @param {number} needed
 */
export async function ensureRoom(path, needed) {
  const free = (await freeBytes(dirname(path))) - KEPT_FREE;
  if (needed <= free) return;
  const inMb = (/** @type {number} */ bytes) => Math.max(0, Math.ceil(bytes / MIB));
  throw new NoRoom(`No room: it takes ${inMb(needed)} MB, and ${inMb(free)} MB can be used`);
}
