import { mkdir, open, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import * as v from 'valibot';
import { Fault } from '../common/fault';
import { isPageForData } from '../common/reportsFailure';
import { ensureRoom, NoRoom } from './diskRoom.mjs';
import { moveFile } from './moveFile.mjs';
import { failureReason, LOGIN_PAGE, USER_AGENT } from './outgoing';
import { sha256Of } from './sha256.mjs';

const MAX_REDIRECTS = 5;
/** Delay before the first retry. It doubles with each failure in a row. */
const RETRY_DELAY_MS = 1000;
const STALL_MS = 30_000;
/** Minimum progress that resets the stall timeout. */
const MIN_PROGRESS_BYTES = 1000;
/**
 * Disk space is checked again each time this much has arrived: a server may not give the length, and other programs write
 * too.
 */
const CHECK_DISK_EVERY_BYTES = 50e6;

export interface Download {
  url: string;
  /** Where the file appears once it is complete, in place of an older one. */
  path: string;
  /** Expected digest of the whole file, in hexadecimal. */
  sha256?: string;
  signal?: AbortSignal;
  userAgent?: string;
  /** Maximum number of retries in a row that bring no new data. */
  maxRetries?: number;
  /** Stall timeout: after this long without data the connection counts as broken. */
  stallMs?: number;
  /** Both values are in bytes; `total` is null if the server doesn't send the length. */
  onProgress?(received: number, total: number | null): void;
}

/** The file has another checksum than expected. */
export class DamagedFile extends Fault {}

/** The server answers with an error. */
export class HttpFault extends Fault {
  constructor(status: number, url: string) {
    const isGone = status === 404 || status === 410;
    super([`HTTP ${status} for ${url}`, `HTTP ${status} pour ${url}`], {
      code: isGone ? 'fileGone' : 'publisherFails',
      details: `HTTP ${status}`,
    });
  }
}

/** Where the partial download is stored. */
const partPath = (path: string) => `${path}.part`;
/** Where the download's address and version are stored. It is resumed only if both are unchanged. */
const notePath = (path: string) => `${path}.part.json`;

const ResumeNote = v.object({ url: v.string(), edition: v.string() });
type ResumeNote = v.InferOutput<typeof ResumeNote>;

/**
 * Downloads a file to disk. A broken download is resumed, at once or with the next call; where the server doesn't
 * support that, it starts over.
 */
export async function downloadFile(download: Download): Promise<void> {
  const { path, sha256, signal, maxRetries = 5 } = download;
  await mkdir(dirname(path), { recursive: true });
  let maxReceived = await sizeOf(partPath(path));
  let failures = maxRetries; // so that nothing is retried before the first data: the server may be unreachable
  for (;;) {
    try {
      await fetchWithStallTimeout(download);
      break;
    } catch (error) {
      signal?.throwIfAborted();
      if (!(error instanceof ConnectionLost)) throw error;
      const received = await sizeOf(partPath(path));
      failures = received > maxReceived ? 0 : failures + 1;
      if (failures > maxRetries) throw error;
      maxReceived = Math.max(maxReceived, received);
      await pause(RETRY_DELAY_MS * 2 ** failures, undefined, { signal });
    }
  }
  const digest = sha256 && (await sha256Of(partPath(path)));
  if (digest && digest !== sha256.toLowerCase()) {
    await discardPart(path);
    throw new DamagedFile([
      `Checksum mismatch: expected ${sha256}, got ${digest}`,
      'le fichier est arrivé endommagé',
    ]);
  }
  await moveFile(partPath(path), path);
  await rm(notePath(path), { force: true });
}

/** Like `fetch`, but refuses redirects to anything but web addresses. */
export async function request(
  url: string,
  { method, headers, signal }: { method?: 'HEAD'; headers: Record<string, string>; signal?: AbortSignal },
): Promise<Response> {
  let address = url;
  for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
    if (!/^https?:/i.test(address))
      throw new Fault([`Not a web address: ${address}`, `Ce n’est pas une adresse web : ${address}`]);
    const response = await fetch(address, { method, headers, redirect: 'manual', signal });
    const next = response.headers.get('location');
    if (response.status < 300 || response.status >= 400 || !next) return response;
    await response.body?.cancel();
    address = new URL(next, address).href;
  }
  throw new Fault(['Too many redirects', 'Trop de redirections']);
}

/** The connection failed or ended early: a retry can resume the download. */
class ConnectionLost extends Fault {}

/** Like `fetchRest`, but aborts a stalled connection, which some networks keep open for minutes. */
async function fetchWithStallTimeout(download: Download): Promise<void> {
  const { signal, onProgress, stallMs = STALL_MS } = download;
  const stalled = new AbortController();
  let bytesAtReset = 0;
  const timer = setTimeout(
    () => stalled.abort(new Fault(['The download has stalled', 'Le téléchargement n’avance plus'])),
    stallMs,
  );
  try {
    await fetchRest({
      ...download,
      signal: AbortSignal.any(signal ? [signal, stalled.signal] : [stalled.signal]),
      onProgress(received, total) {
        if (Math.abs(received - bytesAtReset) >= MIN_PROGRESS_BYTES) {
          timer.refresh();
          bytesAtReset = received;
        }
        onProgress?.(received, total);
      },
    });
  } finally {
    clearTimeout(timer);
  }
}

/** Requests the missing rest of a partial download and saves it, or the whole file if it can't be resumed. */
async function fetchRest({ url, path, signal, userAgent = USER_AGENT, onProgress }: Download): Promise<void> {
  const note = await readNote(path);
  const partBytes = note?.url === url ? await sizeOf(partPath(path)) : 0;
  const headers: Record<string, string> = { 'User-Agent': userAgent, 'Accept-Encoding': 'identity' };
  if (note && partBytes > 0) {
    headers.Range = `bytes=${partBytes}-`;
    headers['If-Range'] = note.edition;
  }
  const response = await request(url, { headers, signal }).catch((error) => {
    throw new ConnectionLost(failureReason(error), { cause: error });
  });
  const [, first, fullLength] =
    /^bytes (\d+)-\d+\/(\d+)$/.exec(response.headers.get('content-range') ?? '') ?? [];
  const isRest = response.status === 206 && partBytes > 0 && Number(first) === partBytes;
  if (
    partBytes > 0 &&
    response.status === 416 &&
    response.headers.get('content-range') === `bytes */${partBytes}`
  ) {
    await response.body?.cancel();
    return; // the partial download was already complete
  }
  if (headers.Range && !isRest && (response.status === 206 || response.status === 416)) {
    // Another range than requested: start over.
    await response.body?.cancel();
    await discardPart(path);
    return fetchRest({ url, path, signal, userAgent, onProgress });
  }
  if (response.status !== 200 && !isRest) {
    await response.body?.cancel();
    throw new HttpFault(response.status, url);
  }
  if (isPageForData(response)) {
    await response.body?.cancel();
    throw new Fault(LOGIN_PAGE);
  }
  const isCompressed = response.headers.has('content-encoding'); // Content-Length is then that of the compressed data
  const length = isCompressed ? null : response.headers.get('content-length');
  const bodyBytes = length === null ? null : Number(length);
  const total = isRest ? Number(fullLength) : bodyBytes;
  const offset = isRest ? partBytes : 0;
  try {
    if (total !== null) await ensureRoom(path, total - offset);
    if (!isRest) await writeNote(path, url, response.headers);
  } catch (error) {
    await response.body?.cancel();
    throw error;
  }
  await saveBody(response, path, { offset, total, onProgress });
}

/** Writes the response's body to the partial download from `offset` on. Throws `ConnectionLost` if it ends before `total`. */
async function saveBody(
  response: Response,
  path: string,
  { offset, total, onProgress }: Pick<Download, 'onProgress'> & { offset: number; total: number | null },
): Promise<void> {
  const file = await open(partPath(path), offset > 0 ? 'a' : 'w');
  let received = offset;
  let bytesAtDiskCheck = offset;
  try {
    for await (const chunk of response.body ?? []) {
      await file.appendFile(chunk);
      received += chunk.length;
      onProgress?.(received, total);
      if (received - bytesAtDiskCheck < CHECK_DISK_EVERY_BYTES) continue;
      bytesAtDiskCheck = received;
      await ensureRoom(path, total === null ? 0 : total - received);
    }
  } catch (error) {
    if (error instanceof NoRoom && total === null) {
      await file.close(); // Windows can't delete an open file
      await discardPart(path);
    }
    if (error instanceof NoRoom || (error as NodeJS.ErrnoException).syscall) throw error; // a retry can't mend the disk
    throw new ConnectionLost(failureReason(error), { cause: error });
  } finally {
    await file.close();
  }
  if (total !== null && received !== total) {
    if (received > total) await discardPart(path);
    throw new ConnectionLost([
      `Only ${received} of ${total} bytes came`,
      `Seuls ${received} octets sur ${total} sont arrivés`,
    ]);
  }
}

/** The version of a file on its server: its strong ETag, else the date of its last change, else null. */
export function editionOf(headers: Headers): string | null {
  const tag = headers.get('etag');
  return tag && !tag.startsWith('W/') ? tag : headers.get('last-modified');
}

/** Starts a new partial download. It can be resumed only if the server names the file's version. */
async function writeNote(path: string, url: string, headers: Headers): Promise<void> {
  await discardPart(path);
  const edition = editionOf(headers);
  if (edition) await writeFile(notePath(path), JSON.stringify({ url, edition }));
}

async function readNote(path: string): Promise<ResumeNote | null> {
  const text = await readFile(notePath(path), 'utf8').catch(() => '');
  try {
    return v.parse(ResumeNote, JSON.parse(text));
  } catch {
    return null;
  }
}

async function discardPart(path: string): Promise<void> {
  for (const file of [partPath(path), notePath(path)]) await rm(file, { force: true });
}

const sizeOf = async (path: string) => (await stat(path).catch(() => null))?.size ?? 0;
