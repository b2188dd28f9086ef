import { decodedXml } from './decodedXml';
import { parseGpxRoutes } from './gpxRoutes';

addEventListener('message', ({ data }: MessageEvent<ArrayBuffer>) =>
  postMessage(parseGpxRoutes(decodedXml(new Uint8Array(data)))),
);
