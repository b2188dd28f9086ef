import { Readable } from 'node:stream';
import type { ReadableStream } from 'node:stream/web';
import { FILE_RELAY_PATH } from '../../common/fileRelay';
import type { LocalService } from '../localService';
import { type HttpResponse, type LoopbackRequest, plainText } from '../loopbackServer';
import { failureReason, USER_AGENT } from '../outgoing';

export const service = (): LocalService => ({ routes: { [FILE_RELAY_PATH]: relayFile } });

/**
 * Fetches a file for the page from an address that the sailor has typed: few servers allow requests from other origins (CORS).
 * The bytes are streamed, so that the page sees the progress.
 */
export async function relayFile({ query, headers }: LoopbackRequest): Promise<HttpResponse> {
  // Otherwise another page could use this computer to reach addresses on its local network, and so could the address of a picture
  // that this page shows.
  if (headers['sec-fetch-site'] !== 'same-origin' || headers['sec-fetch-dest'] !== 'empty')
    return plainText(403, 'For this program only');
  const text = query.address ?? '';
  const address = URL.canParse(text) ? new URL(text) : null;
  if (!address || !/^https?:$/.test(address.protocol)) return plainText(400, 'Only http and https addresses');
  const response = await fetch(address, { headers: { 'User-Agent': USER_AGENT } }).catch(
    (error: Error) => error,
  );
  if (response instanceof Error) {
    return plainText(502, `${address.host} can't be reached: ${failureReason(response)[0]}`);
  }
  const length = response.headers.get('content-encoding') ? null : response.headers.get('content-length');
  return {
    status: response.status,
    headers: { 'Content-Type': 'application/octet-stream', ...(length && { 'Content-Length': length }) },
    body: response.body ? Readable.fromWeb(response.body as ReadableStream) : undefined,
  };
}
