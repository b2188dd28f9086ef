import { join } from 'node:path';
import { Readable } from 'node:stream';
import * as v from 'valibot';
import { CameraConfig, DETECTION_SERVER_PORT } from '../../../common/shipDetection';
import {
  type HttpResponse,
  json,
  type LoopbackRequest,
  plainText,
  type Routes,
  startLoopbackServer,
} from '../../loopbackServer';
import { userDataFolder } from '../../userDataFolder.mjs';
import { Lookout } from './lookout';
import { packageFolders } from './packages';
import { isSure } from './tracks';

// The ship detection program: the HTTP server by which the page controls a `Lookout`. It is a process of its own, because the
// detection keeps a processor busy. It can also be started by hand.

const {
  SHIP_DETECTION_PORT: port = DETECTION_SERVER_PORT,
  /** For its packages and saved images. */
  SHIP_DETECTION_FOLDER: folder = join(userDataFolder(), 'shipDetection'),
  /** The only page that may control it. */
  SHIP_DETECTION_PAGE: pageOrigin = 'http://brivanta.localhost:8046',
} = process.env;

const lookout = new Lookout({ ...packageFolders(folder), captures: join(folder, 'pictures') });
await lookout.load().catch((error: unknown) => console.error('The model could not be loaded:', error));

const errorResponse = (status: number, error: string, more = {}): HttpResponse =>
  json({ error, ...more }, status);
const Degrees = v.pipe(v.string(), v.nonEmpty(), v.transform(Number), v.number());
const Toggle = v.object({ enabled: v.boolean() });
const Goto = v.object({
  action: v.literal('goto'),
  bearing: v.pipe(v.number(), v.minValue(0), v.maxValue(360)),
  zoom: v.pipe(v.number(), v.minValue(0), v.maxValue(100)),
  /** Id of the ship that the sailor has selected at this bearing; null clears the selection. */
  ship: v.optional(v.nullable(v.string()), null),
});

type Route = Routes[string];

/** Refuses requests of other web pages, which any open page can send to this computer. */
const fromOurPage =
  (route: Route): Route =>
  (request) => {
    const { origin, 'sec-fetch-site': site } = request.headers;
    const isOurs = origin === pageOrigin || (origin === undefined && site === undefined);
    return isOurs ? route(request) : plainText(403, 'Only Brivanta’s own page may send this request');
  };

/** Makes a route handler that validates the posted JSON. */
const validated = <T>(
  schema: v.GenericSchema<unknown, T>,
  handle: (value: T) => Promise<HttpResponse>,
): Route =>
  fromOurPage(async ({ body }) => {
    const value = v.safeParse(v.pipe(v.string(), v.parseJson(), schema), String(await body()));
    return value.success ? handle(value.output) : errorResponse(400, v.summarize(value.issues));
  });

const noImage = () => errorResponse(503, 'The camera has sent no image yet');

const jpeg = (body: Buffer | null): HttpResponse =>
  body
    ? { status: 200, headers: { 'Content-Type': 'image/jpeg', 'Cache-Control': 'no-store' }, body }
    : noImage();

/**
 * A multipart stream of images (MJPEG). The boundary is sent right after each image, because browsers show an image only
 * when its boundary has arrived.
 */
async function* multipart(first: Buffer, following: AsyncGenerator<Buffer>) {
  const partOf = (image: Buffer) =>
    Buffer.concat([
      Buffer.from(`Content-Type: image/jpeg\r\nContent-Length: ${image.length}\r\n\r\n`),
      image,
      Buffer.from('\r\n--picture\r\n'),
    ]);
  yield Buffer.from('--picture\r\n');
  yield partOf(first);
  for await (const image of following) yield partOf(image);
}

async function stream({ query }: LoopbackRequest): Promise<HttpResponse> {
  const images =
    query.channel === 'ptz' ? lookout.movableImages() : lookout.images(query.channel !== 'panoramic');
  const { value: first } = await images.next();
  if (!first) return noImage();
  return {
    status: 200,
    headers: { 'Content-Type': 'multipart/x-mixed-replace; boundary=picture', 'Cache-Control': 'no-store' },
    body: Readable.from(multipart(first, images)),
  };
}

/** Parses an angle; null when it is missing or invalid. */
const angle = (text: string | undefined) => {
  const value = v.safeParse(Degrees, text);
  return value.success ? value.output : null;
};

await startLoopbackServer(
  Number(port),
  {
    '/health': () => json(lookout.health),
    '/detections'({ query }) {
      const hasSun = query.sun ? query.sun === 'up' : null;
      lookout.updateBoat({ headingDeg: angle(query.heading), heelDeg: angle(query.heel) }, hasSun);
      const { blind } = lookout;
      if (blind)
        return errorResponse(503, 'Ship detection is not working: "blind" has the reason', { blind });
      return json(lookout.ships.map(({ path: _, ...detection }) => ({ detection })));
    },
    '/config': validated(CameraConfig, async (config) => {
      const hasLogin = /^\w+:\/\/[^/]*@/.test(config.host);
      if (hasLogin)
        return errorResponse(
          400,
          'The address must not contain the login: use the fields "username" and "password"',
        );
      if (!/^((rtsps?|https?):\/\/\S+|debug:\/\/.*|[\w.:[\]-]+)$/i.test(config.host)) {
        return errorResponse(400, 'Not a valid camera address');
      }
      const result = await lookout.configure(config);
      return 'fault' in result ? errorResponse(502, 'The camera sends no image', result) : json(result);
    }),
    '/camera/status'() {
      const { panoConnected: cameraConnected, blind, fault, pictureAgeMs } = lookout.health;
      return json({ cameraConnected, cameraConfigured: lookout.isConfigured, blind, fault, pictureAgeMs });
    },
    '/detection/toggle': validated(Toggle, async ({ enabled }) => {
      lookout.watch(enabled);
      return json({ enabled });
    }),
    '/ptz': validated(Goto, async ({ bearing, zoom, ship }) => {
      lookout.select(ship);
      return (await lookout.point(bearing, zoom))
        ? json({})
        : errorResponse(409, 'The camera has no movable lens, or the boat’s heading is unknown');
    }),
    '/capture': fromOurPage(async () => {
      const file = await lookout.capture();
      return file ? json(file) : noImage();
    }),
    '/stats': () => json(lookout.stats),
    '/tracks': () =>
      json(Object.fromEntries(lookout.followed.filter(isSure).map(({ id, path }) => [id, path]))),
    '/frame': async ({ query }) => jpeg(await lookout.image(true, query.highlight)),
    '/mjpeg': stream,
  },
  { origin: pageOrigin, methods: 'GET, POST', requestHeaders: 'Content-Type' },
);
