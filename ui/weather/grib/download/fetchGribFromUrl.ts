import { boundedResponse } from '../../../../common/boundedResponse';
import { FILE_RELAY_PATH } from '../../../../common/fileRelay';
import { desktopBridge } from '../../../core/net/desktopBridge';
import { NoConnection } from '../../../core/net/NoConnection';
import type { GribFile } from '../decode/gribFile';
import { parseGribInWorker } from '../decode/parseGribClient';

export interface GribFetchProgress {
  /** Bytes received. */
  loaded: number;
  /** The file's size in bytes; null if the server doesn't give it. */
  total: number | null;
  /** Null while the total isn't known. */
  percent: number | null;
}

/** Maximum size of a file: more than a global forecast of several days has, and still small enough for the page's memory. */
const MAX_BYTES = 500e6;

/** The last part of an address's path. */
export function gribNameFromUrl(address: string): string {
  const path = URL.canParse(address) ? new URL(address).pathname : '';
  return path.slice(path.lastIndexOf('/') + 1) || 'remote.grb2';
}

/** Downloads a GRIB file. In the desktop program the host does it, since most weather servers don't allow requests by pages. */
export async function fetchGribFromUrl(
  address: string,
  onProgress: (progress: GribFetchProgress) => void,
  signal: AbortSignal,
): Promise<GribFile> {
  const source = desktopBridge() ? `${FILE_RELAY_PATH}?address=${encodeURIComponent(address)}` : address;
  const response = await fetch(source, { signal }).catch(() => null);
  signal.throwIfAborted();
  if (!response || response.status === 502) throw new NoConnection(new URL(address).host);
  if (!response.ok) throw new Error(`HTTP ${response.status}: ${response.statusText}`);
  const total = Number(response.headers.get('content-length')) || null;
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  let loaded = 0;
  const reader = boundedResponse(response, { maxBytes: MAX_BYTES }).body?.getReader();
  for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) {
    pieces.push(piece.value);
    loaded += piece.value.length;
    const percent = total ? Math.min(100, Math.round((loaded / total) * 100)) : null;
    onProgress({ loaded, total, percent });
  }
  onProgress({ loaded, total: loaded, percent: 100 });
  return parseGribInWorker(new Blob(pieces), gribNameFromUrl(address), signal);
}
