// Plain JavaScript, because the launcher needs it too.
import { statfs } from 'node:fs/promises';
import { dirname } from 'node:path';

const MIB = 1024 ** 2;
/** Downloads leave this much of the disk free, for the sailor's own files. */
const RESERVED_BYTES = 500 * MIB;

/** The disk is too full for a download or an archive. Like a `Fault`, it has its message in both languages. */
export class NoRoom extends Error {
  /** @param {string} english @param {string} french */
  constructor(english, french) {
    super(english);
    this.report = { words: /** @type {const} */ ([english, french]) };
  }
}

/**
 * Free bytes on the disk that holds a folder.
 * @param {string} folder
 */
export async function freeBytes(folder) {
  const { bavail, bsize } = await statfs(folder);
  return bavail * bsize;
}

/**
 * Throws `NoRoom` when the disk that holds a file has no room for the needed bytes.
 * @param {string} path
 * @param {number} needed
 */
export async function ensureRoom(path, needed) {
  const free = (await freeBytes(dirname(path))) - RESERVED_BYTES;
  if (needed <= free) return;
  const inMb = (/** @type {number} */ bytes) => Math.max(0, Math.ceil(bytes / MIB));
  throw new NoRoom(
    `No room: it takes ${inMb(needed)} MB, and ${inMb(free)} MB can be used`,
    `Place insuffisante : il faut ${inMb(needed)} Mo, et ${inMb(free)} Mo sont disponibles`,
  );
}
