import { collectTexts } from './collectTexts';

/**
 * What the page asks for: a connection to this address, which replaces the last one; the messages since the last time, once there
 * are any; or an answer at once, with or without messages.
 */
export type SocketRequest = { url: string } | 'more' | 'now';

let connection: ReturnType<typeof collectTexts> | undefined;

/** Worker that holds the connection to a Signal K server. Called by `signalKStream.ts`. */
addEventListener('message', ({ data: request }: MessageEvent<SocketRequest>) => {
  if (request === 'more') return connection?.more();
  if (request === 'now') return connection?.flush();
  connection?.close();
  connection = collectTexts(request.url, (news) => postMessage(news));
});
