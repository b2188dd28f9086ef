import { copyFile, type FileHandle, open, readFile, rm, truncate } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import * as v from 'valibot';
import type { SavedCopy, SavedTexts } from '../common/savedTexts';
import { serialQueue } from '../common/serialQueue';
import { moveFile } from './moveFile.mjs';

/** A change of the texts, stored as a line of the file. */
const Change = v.object({
  /** Revision number: higher for each new change. After a compaction, all lines have the last one. */
  change: v.number(),
  texts: v.record(v.string(), v.nullable(v.string())),
  /** Removes all texts that aren't in `texts`. */
  isAll: v.boolean(),
});
type Change = v.InferOutput<typeof Change>;

/** Only the sailor may read the file: it holds the keys of outside services, among other texts. */
const MODE = 0o600;
/** Compaction threshold: the file may grow to twice its compacted size plus this. */
const SLACK_BYTES = 4_000_000;

const lineOf = (change: Change) => `${JSON.stringify(change)}\n`;

/**
 * Opens the host's copy of what the page saves: settings, routes and logs, as texts by key. It is an append-only file with a line
 * for each change, the newest last, so a write is as fast in a large file as in a small one. The change is on the disk when
 * `write` resolves. What a full disk refuses is kept in memory, and written with the next change: a page that crashes gets it back, and
 * with it the anchor watch that was set last.
 */
export function openSavedTexts(file: string): SavedCopy & { close(): Promise<void> } {
  const takeTurn = serialQueue();
  /** The file, open for appending; null until the first write, and after a compaction. */
  let output: FileHandle | null = null;
  /** Size of the file now and after the last compaction; null until it has been read. */
  let size: { bytes: number; compactBytes: number } | null = null;
  /** The changes that couldn't be written, as one. */
  let refused: Change | null = null;

  async function closeOutput() {
    const closing = output;
    output = null;
    await closing?.close();
  }

  async function readAll() {
    const saved = await readSaved(file);
    size ??= { bytes: saved.bytes, compactBytes: saved.bytes };
    if (saved.isDamaged) {
      console.error(`[saved] Part of ${file} can't be read; the file is kept as ${file}.damaged`);
      await copyFile(file, `${file}.damaged`)
        .then(() => compact(saved))
        .catch((error: Error) => console.error(`[saved] ${file} can't be replaced: ${error.message}`));
    }
    return saved;
  }

  async function compact(saved: Saved) {
    await closeOutput();
    const bytes = await writeCompacted(file, saved);
    size = { bytes, compactBytes: bytes };
  }

  async function append(line: string) {
    if (!size) await readAll();
    const { bytes, compactBytes } = size ?? { bytes: 0, compactBytes: 0 };
    if (!output) {
      output = await open(file, 'a', MODE);
      await syncFolderOf(file);
    }
    // Removes the rest of a failed write. By path, because Windows can't truncate an append handle.
    await truncate(file, bytes);
    await output.appendFile(line);
    await output.datasync();
    size = { bytes: bytes + Buffer.byteLength(line), compactBytes };
  }

  async function save(change: Change) {
    refused = refused ? joined(refused, change) : change;
    await append(lineOf(refused));
    refused = null;
  }

  return {
    read: (knownChange) =>
      takeTurn(async () => {
        if (refused) {
          const { change } = refused;
          if (change <= knownChange) return { change };
          const texts = new Map(Object.entries((await readAll()).texts));
          apply(refused, texts);
          return { change, texts: Object.fromEntries(texts) };
        }
        const last = await readLastChange(file).catch(() => null);
        if (last && last.change <= knownChange) {
          size ??= { bytes: last.bytes, compactBytes: last.bytes };
          return { change: last.change };
        }
        const { change, texts } = await readAll();
        return change > knownChange ? { change, texts } : { change };
      }),
    write: (change, texts, isAll) =>
      takeTurn(async () => {
        await save({ change, texts, isAll });
        if (!size || size.bytes < 2 * size.compactBytes + SLACK_BYTES) return;
        size.compactBytes = size.bytes; // if the compaction fails, the next try waits until the file has doubled again
        await readAll()
          .then(compact)
          .catch((error: Error) => console.error(`[saved] ${file} can't be compacted: ${error.message}`));
      }),
    close: () =>
      takeTurn(async () => {
        if (refused) await save(refused).catch(() => {}); // the disk may have room again
        await closeOutput();
      }),
  };
}

function apply({ texts: changed, isAll }: Change, texts: Map<string, string | null>) {
  if (isAll) for (const key of texts.keys()) texts.set(key, null);
  for (const [key, text] of Object.entries(changed)) texts.set(key, text);
}

/** Two changes as one. */
const joined = (first: Change, second: Change): Change =>
  second.isAll ? second : { ...first, change: second.change, texts: { ...first.texts, ...second.texts } };

interface Saved {
  change: number;
  texts: SavedTexts;
  /** Size of the file up to the end of its last complete line. */
  bytes: number;
  isDamaged: boolean;
}

/** Replaces the file by one with a single line for each text. Returns its size. */
async function writeCompacted(file: string, { change, texts }: Saved): Promise<number> {
  const lines = Object.entries(texts).map(([key, text]) =>
    lineOf({ change, texts: { [key]: text }, isAll: false }),
  );
  const temporaryFile = `${file}.new`;
  try {
    const output = await open(temporaryFile, 'w', MODE);
    await output.writeFile(lines.join('')).finally(() => output.datasync().finally(() => output.close()));
    await moveFile(temporaryFile, file);
    await syncFolderOf(file);
  } catch (error) {
    await rm(temporaryFile, { force: true });
    throw error;
  }
  return Buffer.byteLength(lines.join(''));
}

const TAIL_BYTES = 65_536;

/** Reads only the last change, however long the file is. Null when its line is damaged or longer than `TAIL_BYTES`. */
async function readLastChange(file: string): Promise<Pick<Saved, 'change' | 'bytes'> | null> {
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
    return line.success ? { change: line.output.change, bytes: from + end + 1 } : null;
  } finally {
    await input.close();
  }
}

/** Lines read before the host yields to other work. */
const LINES_AT_ONCE = 1000;

/** Replays all changes of the file. Damaged lines are skipped, and so is an incomplete last one. */
async function readSaved(file: string): Promise<Saved> {
  const content = await readFile(file).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') throw error;
    return Buffer.alloc(0);
  });
  const bytes = content.lastIndexOf('\n') + 1;
  const texts = new Map<string, string | null>();
  let change = 0;
  let isDamaged = false;
  const lines = content.toString('utf8', 0, bytes).split('\n').slice(0, -1);
  for (const [i, text] of lines.entries()) {
    if (i % LINES_AT_ONCE === LINES_AT_ONCE - 1) await setImmediate();
    const line = v.safeParse(v.pipe(v.string(), v.parseJson(), Change), text);
    if (!line.success) {
      isDamaged = true;
      continue;
    }
    apply(line.output, texts);
    change = line.output.change;
  }
  return { change, texts: Object.fromEntries(texts), bytes, isDamaged };
}

/**
 * Writes the folder's entries to the disk, so that a new file name survives a power cut. On Windows this is neither possible
 * nor needed.
 */
async function syncFolderOf(file: string): Promise<void> {
  if (process.platform === 'win32') return;
  const folder = await open(dirname(file));
  await folder.sync().finally(() => folder.close());
}
