import { collectTexts } from './collectTexts';

/** What the page asks for: a connection to this address, which replaces the last one, or the messages since the last time. */
export type SocketRequest = { url: string } | 'more';

let connection: ReturnType<typeof collectTexts> | undefined;

/** Worker that holds the connection to a Signal K server. Called by `signalKStream.ts`. */
addEventListener('message', ({ data: request }: MessageEvent<SocketRequest>) => {
  if (request === 'more') return connection?.more();
  connection?.close();
  connection = collectTexts(request.url, (news) => postMessage(news));
});
