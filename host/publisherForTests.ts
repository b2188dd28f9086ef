import { createHash } from 'node:crypto';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

export interface Publisher {
  url: string;
  /** The served files by path. A number is an HTTP error status to send instead. */
  files: Record<string, string | Uint8Array | number>;
  /** The path of each GET request. */
  fetched: string[];
  close(): void;
}

/**
 * Starts a web server for published files. For a path below `/cut/17`, the first response with each file breaks off after 17
 * bytes, so that the download has to be resumed.
 */
export async function startPublisher(): Promise<Publisher> {
  const publisher: Publisher = { url: '', files: {}, fetched: [], close: () => server.close() };
  const cutOnce = new Set<string>();
  const server = createServer(({ method, url = '', headers }, response) => {
    const [, cut, path = ''] = /^(?:\/cut\/(\d+))?\/([^?]*)/.exec(url) ?? [];
    const file = publisher.files[path] ?? 404;
    if (method !== 'HEAD') publisher.fetched.push(path);
    if (typeof file === 'number') {
      response.writeHead(file).end();
      return;
    }
    const content = Buffer.from(file);
    const edition = `"${createHash('sha256').update(content).digest('hex')}"`;
    const first = headers['if-range'] === edition ? Number(/\d+/.exec(headers.range ?? '')) : 0;
    const body = content.subarray(first);
    response.writeHead(first ? 206 : 200, {
      ETag: edition,
      'Content-Length': body.length,
      ...(first && { 'Content-Range': `bytes ${first}-${content.length - 1}/${content.length}` }),
    });
    if (!cut || cutOnce.has(url) || method === 'HEAD') {
      response.end(body);
      return;
    }
    cutOnce.add(url);
    response.flushHeaders();
    response.write(body.subarray(0, Number(cut)), () => setTimeout(() => response.destroy(), 20));
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  publisher.url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return publisher;
}
