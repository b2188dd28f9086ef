import { decodedXml } from './decodedXml';
import { parseGpxRoutes } from './gpxRoutes';

/** Worker that decodes and parses a GPX file. Called by `readGpxClient.ts`. */
addEventListener('message', ({ data }: MessageEvent<ArrayBuffer>) =>
  postMessage(parseGpxRoutes(decodedXml(new Uint8Array(data)))),
);
