import { mkdir, open, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import * as v from 'valibot';
import { isPageForData } from '../common/reportsFailure';
import { ensureRoom, NoRoom } from './diskRoom.mjs';
import { moveFile } from './moveFile.mjs';
import { failureReason, USER_AGENT } from './outgoing';
import { sha256Of } from './sha256.mjs';

const MOST_REDIRECTS = 5;
const PAUSE_MS = 1000;
const STALL_MS = 30_000;
/** Anything less in that time counts as nothing. */
const LEAST_BYTES = 1000;
/** So often the disk is looked at again: a server that tells no length may never end, and other programs write too. */
const ROOM_EVERY_BYTES = 50e6;

export interface Download {
  url: string;
  /** Appears there when it is whole, in place of an older file. */
  path: string;
  /** Of the whole file, in hexadecimal figures. */
  sha256?: string;
  signal?: AbortSignal;
  userAgent?: string;
  /** Retries in a row without any progress. */
  patience?: number;
  /** Stall timeout: after this long without data the connection counts as broken. */
  stallMs?: number;
  /** In bytes; `total` is null while the server doesn't tell it. */
  onProgress?(received: number, total: number | null): void;
}

/** What has come so far lies beside the file, with a note of where it comes from. */
const partOf = (path: string) => `${path}.part`;
const noteOf = (path: string) => `${path}.part.json`;

/** The rest of a file is asked for only of the edition whose beginning is here. */
const Note = v.object({ url: v.string(), edition: v.string() });

/**
 * Downloads a file to disk. A broken download is resumed, at once or with the next call; where the server doesn't
 * support that, it starts over.
 */
export async function downloadFile(download: Download): Promise<void> {
  const { path, sha256, signal, patience = 5 } = download;
  await mkdir(dirname(path), { recursive: true });
  let furthest = await sizeOf(partOf(path));
  let failures = patience; // until something comes, the first failure is the last
  for (;;) {
    try {
      await fetchWhileItComes(download);
      break;
    } catch (error) {
      signal?.throwIfAborted();
      if (!(error instanceof BrokenOff)) throw error;
      const received = await sizeOf(partOf(path));
      failures = received > furthest ? 0 : failures + 1;
      if (failures > patience) throw error;
      furthest = Math.max(furthest, received);
      await pause(PAUSE_MS * 2 ** failures, undefined, { signal });
    }
  }
  const digest = sha256 && (await sha256Of(partOf(path)));
  if (digest && digest !== sha256.toLowerCase()) {
    await forget(path);
    throw new Error(`Checksum mismatch: expected ${sha256}, got ${digest}`);
  }
  await moveFile(partOf(path), path);
  await rm(noteOf(path), { force: true });
}

/** Follows redirects to web addresses, and to nothing else. */
export async function request(
  url: string,
  { method, headers, signal }: { method?: 'HEAD'; headers: Record<string, string>; signal?: AbortSignal },
): Promise<Response> {
  let address = url;
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    if (!/^https?:/i.test(address)) throw new Error(`Not a web address: ${address}`);
    const answer = await fetch(address, { method, headers, redirect: 'manual', signal });
    const next = answer.headers.get('location');
    if (answer.status < 300 || answer.status >= 400 || !next) return answer;
    await answer.body?.cancel();
    address = new URL(next, address).href;
  }
  throw new Error('Too many redirects');
}

class BrokenOff extends Error {}

/** Some networks keep a dead connection open for minutes. */
async function fetchWhileItComes(download: Download): Promise<void> {
  const { signal, onProgress, stallMs = STALL_MS } = download;
  const stalled = new AbortController();
  let counted = 0;
  const timer = setTimeout(() => stalled.abort(new Error('Nothing more comes')), stallMs);
  try {
    await fetchRest({
      ...download,
      signal: AbortSignal.any(signal ? [signal, stalled.signal] : [stalled.signal]),
      onProgress(received, total) {
        if (Math.abs(received - counted) >= LEAST_BYTES) {
          timer.refresh();
          counted = received;
        }
        onProgress?.(received, total);
      },
    });
  } finally {
    clearTimeout(timer);
  }
}

async function fetchRest({ url, path, signal, userAgent = USER_AGENT, onProgress }: Download): Promise<void> {
  const note = await readNote(path);
  const here = note?.url === url ? await sizeOf(partOf(path)) : 0;
  const headers: Record<string, string> = { 'User-Agent': userAgent, 'Accept-Encoding': 'identity' };
  if (note && here > 0) Object.assign(headers, { Range: `bytes=${here}-`, 'If-Range': note.edition });
  const answer = await request(url, { headers, signal }).catch((error) => {
    throw new BrokenOff(failureReason(error), { cause: error });
  });
  const [, first, whole] = /^bytes (\d+)-\d+\/(\d+)$/.exec(answer.headers.get('content-range') ?? '') ?? [];
  const continues = answer.status === 206 && here > 0 && Number(first) === here;
  if (here > 0 && answer.status === 416 && answer.headers.get('content-range') === `bytes */${here}`) {
    await answer.body?.cancel();
    return; // all of it had come before
  }
  if (headers.Range && !continues && (answer.status === 206 || answer.status === 416)) {
    // Not the rest that was asked for.
    await answer.body?.cancel();
    await forget(path);
    return fetchRest({ url, path, signal, userAgent, onProgress });
  }
  if (answer.status !== 200 && !continues) {
    await answer.body?.cancel();
    throw new Error(`HTTP ${answer.status} for ${url}`);
  }
  if (isPageForData(answer)) {
    await answer.body?.cancel();
    throw new Error('The network answers with a page. Does it want a login?');
  }
  let received = continues ? here : 0;
  const isPacked = answer.headers.has('content-encoding'); // its length is then not the file's
  const length = isPacked ? null : answer.headers.get('content-length');
  const total = continues ? Number(whole) : length === null ? null : Number(length);
  try {
    if (total !== null) await ensureRoom(path, total - received);
    if (!continues) await writeNote(path, url, answer.headers);
  } catch (error) {
    await answer.body?.cancel();
    throw error;
  }
  const file = await open(partOf(path), continues ? 'a' : 'w');
  let looked = received;
  try {
    for await (const chunk of answer.body ?? []) {
      await file.appendFile(chunk);
      received += chunk.length;
      onProgress?.(received, total);
      if (received - looked < ROOM_EVERY_BYTES) continue;
      looked = received;
      await ensureRoom(path, total === null ? 0 : total - received);
    }
  } catch (error) {
    if (error instanceof NoRoom && total === null) {
      await file.close(); // Windows deletes nothing that is open
      await forget(path);
    }
    if (error instanceof NoRoom || (error as NodeJS.ErrnoException).syscall) throw error; // the disk's fault
    throw new BrokenOff(failureReason(error), { cause: error });
  } finally {
    await file.close();
  }
  if (total !== null && received !== total) {
    if (received > total) await forget(path);
    throw new BrokenOff(`Only ${received} of ${total} bytes came`);
  }
}

/** The mark by which a server tells one edition of a file from the next, where it gives one. */
export function editionOf(headers: Headers): string | null {
  const tag = headers.get('etag');
  return tag && !tag.startsWith('W/') ? tag : headers.get('last-modified');
}

/** Without a mark of its edition the file can't be taken up again. */
async function writeNote(path: string, url: string, headers: Headers): Promise<void> {
  await forget(path);
  const edition = editionOf(headers);
  if (edition) await writeFile(noteOf(path), JSON.stringify({ url, edition }));
}

async function readNote(path: string): Promise<v.InferOutput<typeof Note> | null> {
  const text = await readFile(noteOf(path), 'utf8').catch(() => '');
  try {
    return v.parse(Note, JSON.parse(text));
  } catch {
    return null;
  }
}

async function forget(path: string): Promise<void> {
  for (const file of [partOf(path), noteOf(path)]) await rm(file, { force: true });
}

const sizeOf = async (path: string) => (await stat(path).catch(() => null))?.size ?? 0;
