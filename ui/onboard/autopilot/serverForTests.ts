import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { onTestFinished } from 'vitest';

export type Reply = readonly [status: number, body: object | string];

/**
 * Starts a server with the given replies for each path, the last one repeated. It records all requests, and stops after the test. GET
 * requests for a path that also takes commands have replies of their own, below "GET " and the path.
 */
export async function serve(replies: Record<string, Reply[]>) {
  const requests: string[] = [];
  const server: Server = createServer(async (request, response) => {
    let body = '';
    for await (const piece of request) body += piece;
    const path = (request.url ?? '').replace(/[\da-f]{8}-[\da-f-]{27}/, 'UUID');
    requests.push(`${request.method} ${path} ${body}`.trim());
    const remaining = replies[`${request.method} ${path}`] ?? replies[path] ?? [];
    const [status, reply] = (remaining.length > 1 ? remaining.shift() : remaining[0]) ?? [404, ''];
    response.writeHead(status).end(typeof reply === 'string' ? reply : JSON.stringify(reply));
  });
  onTestFinished(() => void server.close());
  await new Promise<void>((resolve) => {
    server.listen(0, '127.0.0.1', resolve);
  });
  return { requests, url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/signalk/v1/api//` };
}
