import { collectTexts } from './collectTexts';

/** Worker that holds the connection to a Signal K server. Called by `signalKStream.ts`. */
let intervalMs = 0;
let close = () => {};

/** The page sends the address of a connection, which replaces the last one, or the shortest time between two reports. */
addEventListener('message', ({ data }: MessageEvent<string | number>) => {
  if (typeof data === 'number') {
    intervalMs = data;
    return;
  }
  close();
  close = collectTexts(
    data,
    () => intervalMs,
    (news) => postMessage(news),
  );
});
