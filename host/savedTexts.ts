import { copyFile, type FileHandle, open, readFile, rm, truncate } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import * as v from 'valibot';
import type { SavedCopy, SavedTexts } from '../common/savedTexts';
import { moveFile } from './moveFile.mjs';

const Change = v.object({
  change: v.number(),
  texts: v.record(v.string(), v.nullable(v.string())),
  isAll: v.boolean(),
});
type Change = v.InferOutput<typeof Change>;

/** Only the sailor may read it: keys of outside services are among the texts. */
const MODE = 0o600;
/** Compaction threshold: a file may grow to twice its compacted size plus this. */
const SLACK_BYTES = 4_000_000;

const lineOf = (change: Change) => `${JSON.stringify(change)}\n`;

/**
 * Texts in an append-only file: a line for each change, the newest last. A change costs no more than its own length
 * however much the file holds, is on the disk when `write` resolves, and leaves no trace when it is refused.
 */
export function openSavedTexts(file: string): SavedCopy & { close(): Promise<void> } {
  let output: FileHandle | null = null;
  /** Size of the file now, and after the last compaction; null until it has been read. */
  let length: { now: number; shortest: number } | null = null;
  let last: Promise<unknown> = Promise.resolve();
  /** Writes in order: one after the other, also after one that failed. */
  const inTurn = <T>(work: () => Promise<T>): Promise<T> => {
    const done = last.then(work);
    last = done.catch(() => {});
    return done;
  };

  async function close() {
    const closing = output;
    output = null;
    await closing?.close();
  }

  async function readAll() {
    const found = await readSaved(file);
    length ??= { now: found.length, shortest: found.length };
    if (found.isDamaged) {
      console.error(`[saved] Part of ${file} can't be read; the file is kept as ${file}.damaged`);
      await copyFile(file, `${file}.damaged`)
        .then(() => shorten(found))
        .catch((error: Error) => console.error(`[saved] It stays as it is: ${error.message}`));
    }
    return found;
  }

  /** Compacts the file: only what still counts stays. */
  async function shorten({ change, texts }: Found) {
    const lines = Object.entries(texts).map(([key, text]) =>
      lineOf({ change, texts: { [key]: text }, isAll: false }),
    );
    await close();
    const shorter = `${file}.new`;
    try {
      const written = await open(shorter, 'w', MODE);
      await written
        .writeFile(lines.join(''))
        .finally(() => written.datasync().finally(() => written.close()));
      await moveFile(shorter, file);
      await syncFolderOf(file);
      const bytes = Buffer.byteLength(lines.join(''));
      length = { now: bytes, shortest: bytes };
    } catch (error) {
      await rm(shorter, { force: true });
      throw error;
    }
  }

  async function append(line: string) {
    const { now, shortest } = length ?? (await readAll().then(() => length)) ?? { now: 0, shortest: 0 };
    if (!output) {
      output = await open(file, 'a', MODE);
      await syncFolderOf(file);
    }
    await truncate(file, now); // what a refused write or a killed program has left; Windows truncates no append handle
    await output.appendFile(line);
    await output.datasync();
    length = { now: now + Buffer.byteLength(line), shortest };
  }

  return {
    read: (known) =>
      inTurn(async () => {
        const last = await readLast(file).catch(() => null);
        if (last && last.change <= known) {
          length ??= { now: last.length, shortest: last.length };
          return { change: last.change };
        }
        const { change, texts } = await readAll();
        return change > known ? { change, texts } : { change };
      }),
    write: (change, texts, isAll) =>
      inTurn(async () => {
        await append(lineOf({ change, texts, isAll }));
        if (!length || length.now < 2 * length.shortest + SLACK_BYTES) return;
        length.shortest = length.now; // when this fails, the next try waits until the file has doubled again
        await readAll()
          .then(shorten)
          .catch((error: Error) => console.error(`[saved] ${file} stays long: ${error.message}`));
      }),
    close: () => inTurn(close),
  };
}

interface Found {
  change: number;
  texts: SavedTexts;
  /** Up to the end of the last whole line. */
  length: number;
  isDamaged: boolean;
}

const TAIL_BYTES = 65_536;

/** The last change alone, however long the file is; null when its line is damaged, or longer than what is read. */
async function readLast(file: string): Promise<Pick<Found, 'change' | 'length'> | null> {
  const input = await open(file, 'r');
  try {
    const { size } = await input.stat();
    const from = Math.max(0, size - TAIL_BYTES);
    const tail = Buffer.alloc(size - from);
    await input.read(tail, 0, tail.length, from);
    const end = tail.lastIndexOf('\n');
    const begin = end > 0 ? tail.lastIndexOf('\n', end - 1) + 1 : 0;
    if (end < 0 || (begin === 0 && from > 0)) return null;
    const line = v.safeParse(v.pipe(v.string(), v.parseJson(), Change), tail.toString('utf8', begin, end));
    return line.success ? { change: line.output.change, length: from + end + 1 } : null;
  } finally {
    await input.close();
  }
}

/** Lines read before the host yields to other work. */
const LINES_AT_ONCE = 1000;

async function readSaved(file: string): Promise<Found> {
  const bytes = await readFile(file).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') throw error;
    return Buffer.alloc(0);
  });
  const length = bytes.lastIndexOf('\n') + 1;
  const texts = new Map<string, string | null>();
  let change = 0;
  let isDamaged = false;
  const lines = bytes.toString('utf8', 0, length).split('\n').slice(0, -1);
  for (const [i, line] of lines.entries()) {
    if (i % LINES_AT_ONCE === LINES_AT_ONCE - 1) await setImmediate();
    const read = v.safeParse(v.pipe(v.string(), v.parseJson(), Change), line);
    if (!read.success) {
      isDamaged = true;
      continue;
    }
    if (read.output.isAll) for (const key of texts.keys()) texts.set(key, null);
    for (const [key, text] of Object.entries(read.output.texts)) texts.set(key, text);
    change = read.output.change;
  }
  return { change, texts: Object.fromEntries(texts), length, isDamaged };
}

/** A new name in a folder is on the disk only then. Windows has no such thing, and needs none. */
async function syncFolderOf(file: string): Promise<void> {
  if (process.platform === 'win32') return;
  const folder = await open(dirname(file));
  await folder.sync().finally(() => folder.close());
}
