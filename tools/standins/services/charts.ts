import { DAY_MS } from '../../../common/utcTime';
import { palettePng } from '../png';
import type { Reply, StandIn } from '../standin';
import {
  degreesArea,
  drawMap,
  MAP_COLOURS,
  type MapArea,
  type MapColours,
  metresArea,
  tileArea,
} from '../tiles';

// Stand-ins for base maps, nautical charts, satellite images and images of currents.

const MAX_CACHED = 4000;
const cachedImages = new Map<string, Buffer>();

/** Draws a map, or returns the cached one. */
function mapImage(area: MapArea, width: number, height: number, colours: MapColours): Reply {
  // The sea colour alone stands for the palette, so two palettes with the same sea colour would
  // get each other's images.
  const key = JSON.stringify([area, width, height, colours.sea]);
  const png = cachedImages.get(key) ?? drawMap(area, width, height, colours);
  // A full cache is emptied at once instead of entry by entry. The image is already in `png`, so
  // it survives this and becomes the first new entry.
  if (cachedImages.size >= MAX_CACHED) cachedImages.clear();
  cachedImages.set(key, png);
  return { type: 'image/png', body: png };
}

/** A service of map tiles at /{z}/{x}/{y}, or /{z}/{y}/{x} with `rowFirst`. */
function tiles(colours: MapColours, rowFirst = false): StandIn {
  return {
    answer({ path }) {
      const numbers = /\/(\d+)\/(\d+)\/(\d+)(@2x)?(?:\.\w+)?$/.exec(path);
      if (!numbers) return { status: 404, body: 'No such tile' };
      const [z = 0, second = 0, third = 0] = numbers.slice(1, 4).map(Number);
      const [x, y] = rowFirst ? [third, second] : [second, third];
      // Zoom z has 2^z columns and rows: at zoom 3 the numbers 0 to 7 exist, and 8 gets a 404.
      if (Math.max(x, y) >= 2 ** z) return { status: 404, body: 'No such tile' };
      const pixels = numbers[4] ? 512 : 256;
      return mapImage(tileArea(z, x, y), pixels, pixels, colours);
    },
  };
}

/** A web map service (WMS), which draws any area. */
function wms(colours: MapColours): StandIn {
  return {
    answer({ query }) {
      // WMS parameter names may be in upper or lower case, so `BBOX` and `bbox` must both be
      // found.
      const parameters = new URLSearchParams([...query].map(([name, value]) => [name.toLowerCase(), value]));
      const box = (parameters.get('bbox') ?? '').split(',').map(Number);
      // A missing, zero or unreadable size becomes 256, and 5000 becomes 2048.
      const side = (name: string) => Math.min(2048, Number(parameters.get(name)) || 256);
      // Without a bbox the empty text splits into one element, so the check of the length refuses
      // it.
      if (box.length !== 4 || box.some(Number.isNaN)) {
        return {
          type: 'text/xml',
          body: '<ServiceExceptionReport><ServiceException>bbox</ServiceException></ServiceExceptionReport>',
        };
      }
      // A request that names no coordinate system counts as one in metres.
      const inMetres = (parameters.get('crs') ?? parameters.get('srs')) !== 'EPSG:4326';
      return mapImage(inMetres ? metresArea(box) : degreesArea(box), side('width'), side('height'), colours);
    },
  };
}

export const osmTiles: StandIn = { ...tiles(MAP_COLOURS.light), refusesUnnamed: 403 }; // clients that don't identify themselves
export const cartoTiles = tiles(MAP_COLOURS.dark);
export const oceanTiles = tiles(MAP_COLOURS.ocean, true);
export const shomWms = wms(MAP_COLOURS.chart);

/**
 * A green disc in the middle of the tile. Colour 0 has opacity 0, so the map below stays visible
 * around it.
 */
const MARK = palettePng(
  256,
  256,
  Uint8Array.from({ length: 256 * 256 }, (_, i) => (Math.hypot((i % 256) - 128, i / 256 - 128) < 9 ? 1 : 0)),
  [
    [0, 0, 0],
    [0, 160, 0],
  ],
  [0, 255],
);

/** Most tiles are missing, because the service has none without a seamark. */
export const seamarkTiles: StandIn = {
  answer({ path }) {
    // A path that doesn't match leaves z at 0, which is below the limit of 9 and so ends in the
    // 404.
    const [, z = 0, x = 0, y = 0] = (/\/(\d+)\/(\d+)\/(\d+)\.png$/.exec(path) ?? []).map(Number);
    // One tile in four, along diagonals: x 256 and y 180 add up to 436, which 4 divides, so that
    // tile has a mark; its neighbour at x 257 has none.
    const hasMark = z >= 9 && (x + y) % 4 === 0;
    return hasMark ? { type: 'image/png', body: MARK } : { status: 404, body: '' };
  },
};

/** Satellite images: land and sea in plain colours. */
export const worldImagery: StandIn = {
  answer({ query }) {
    const box = (query.get('bbox') ?? '').split(',').map(Number);
    if (box.length !== 4 || box.some(Number.isNaN))
      return { body: { error: { code: 400, message: 'bbox' } } };
    const [width = 400, height = 260] = (query.get('size') ?? '').split(',').map(Number);
    return mapImage(degreesArea(box), width, height, MAP_COLOURS.ocean);
  },
};

const SCALE: Reply = {
  type: 'image/svg+xml',
  body: '<svg xmlns="http://www.w3.org/2000/svg" width="120" height="30"><rect width="120" height="12" fill="#96bee1"/><text y="26" font-size="11" fill="#888">0 – 2 m/s</text></svg>',
};

/** Adds a forecast's legend to an image service, and refuses times more than `days` ahead. */
function forecastImages({ answer }: StandIn, days: number, refusal: Reply): StandIn {
  return {
    answer(request) {
      if (request.query.get('request')?.startsWith('GetLegend')) return SCALE;
      // Without a time the result is NaN, and since no comparison with NaN is true, the request is
      // refused. Past times are answered.
      const time = Date.parse(request.query.get('time') ?? request.query.get('TIME') ?? '');
      return time < Date.now() + days * DAY_MS ? answer(request) : refusal;
    },
  };
}

/**
 * This refusal has no status, so it goes out with 200 and the error is only in the body; the one
 * of `copernicusCurrents` has status 400.
 */
export const shomCurrents = forecastImages(wms(MAP_COLOURS.ocean), 5, {
  type: 'text/xml',
  body: '<ServiceExceptionReport><ServiceException code="InvalidDimensionValue"/></ServiceExceptionReport>',
});

/** Tiles whose numbers are in the query (WMTS). */
const oceanImages: StandIn = {
  answer({ query }) {
    const [z = 0, x = 0, y = 0] = ['tilematrix', 'tilecol', 'tilerow'].map((name) => Number(query.get(name)));
    return mapImage(tileArea(z, x, y), 256, 256, MAP_COLOURS.ocean);
  },
};
export const copernicusCurrents = forecastImages(oceanImages, 10, { status: 400, body: 'No such time' });
