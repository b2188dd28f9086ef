/*
 * Draws synthetic tiles and map images of rain or clouds, and answers the requests that lead to
 * them: a list of radar times, or the capabilities of a map service. Each image request is reduced
 * to an area, a time and a function from air to an amount, which drawSky turns into a palette PNG
 * through airAt. The radar also keeps the times of recent requests in module state, so its answers
 * depend on earlier calls. The two WMS services share one handler and differ in their layers and
 * time lists.
 */
import { RAD } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import { type Air, airAt } from '../atmosphere';
import { palettePng, type Rgb } from '../png';
import type { Reply, StandIn, StandInRequest } from '../standin';
import { type MapArea, metresArea, tileArea } from '../tiles';

// Stand-ins for rain radar and satellite images of clouds.

const MINUTE = 60_000;
const SIZE = 256;
/**
 * Must divide SIZE evenly, because drawSky uses SIZE / CELL as the length of a row.
 */
const CELL = 8;
const SHADES = 16;

/**
 * Inverse Web Mercator, with y as a fraction of the world map from the north: 0.5 gives the
 * equator, 0 about 85.05° north.
 */
const latOf = (y: number) => (2 * Math.atan(Math.exp((0.5 - y) * 2 * Math.PI))) / RAD - 90;

/** Draws clouds or rain over an area: transparent where `amountOf` returns 0, opaque where it returns 1. */
function drawSky(area: MapArea, timeMs: number, amountOf: (air: Air) => number, [clear, full]: [Rgb, Rgb]) {
  // The air is computed once for each block of 8 by 8 pixels: 32 × 32 = 1024 calls of airAt
  // instead of 65,536.
  const cells = SIZE / CELL;
  const shades = Array.from({ length: cells * cells }, (_, cell) => {
    const [x, y] = [((cell % cells) + 0.5) / cells, (Math.floor(cell / cells) + 0.5) / cells];
    // Interpolates in map fractions before converting to degrees, as Mercator rows aren't evenly
    // spaced in latitude.
    const lat = latOf(area.north + y * (area.south - area.north));
    const lng = (area.west + x * (area.east - area.west)) * 360 - 180;
    // Clamping keeps the result a valid palette index from 0 to 15; an amount of 0.5 gives shade
    // 8.
    return Math.round(Math.min(1, Math.max(0, amountOf(airAt(lat, lng, timeMs)))) * (SHADES - 1));
  });
  const pixels = Uint8Array.from({ length: SIZE * SIZE }, (_, i) => {
    const [x, y] = [Math.floor((i % SIZE) / CELL), Math.floor(i / SIZE / CELL)];
    return shades[y * cells + x] as number;
  });
  const parts = Array.from({ length: SHADES }, (_, shade) => shade / (SHADES - 1));
  const mix = (part: number, i: number) => Math.round((clear[i] ?? 0) * (1 - part) + (full[i] ?? 0) * part);
  const colours = parts.map((part): Rgb => [mix(part, 0), mix(part, 1), mix(part, 2)]);
  // Opacity rises twice as fast as colour: shade 7 has alpha 238, and from shade 8 on it is 255.
  return palettePng(
    SIZE,
    SIZE,
    pixels,
    colours,
    parts.map((part) => Math.round(255 * Math.min(1, 2 * part))),
  );
}

const png = (body: Buffer): Reply => ({ type: 'image/png', body });
const RAIN: [Rgb, Rgb] = [
  [120, 190, 255],
  [20, 60, 200],
];
const CLOUD: [Rgb, Rgb] = [
  [90, 100, 110],
  [250, 250, 250],
];
/**
 * Cover of 25% or less gives no cloud, 62.5% gives 0.5 and 100% gives 1.
 */
const clouds = ({ cloudPercent }: Air) => (cloudPercent - 25) / 75;

const TILES_A_MINUTE = 100;
/**
 * Oldest first, so expired entries are found at the front.
 */
const requestTimes: number[] = [];

/** Rain radar of the last two hours. More than 100 tiles a minute are refused. */
export const rainviewer: StandIn = {
  hasLimits: true,
  answer({ path, address }) {
    const now = Date.now();
    if (path === '/public/weather-maps.json') {
      // In seconds, unlike the other times here; the 13 frames run from two hours before this one
      // up to it.
      const newest = Math.floor(now / (10 * MINUTE)) * 600;
      const past = Array.from({ length: 13 }, (_, i) => newest - (12 - i) * 600);
      return {
        body: {
          version: '2.0',
          generated: newest,
          host: address,
          radar: { past: past.map((time) => ({ time, path: `/v2/radar/${time}` })), nowcast: [] },
          satellite: { infrared: [] },
        },
      };
    }
    const [, time, z, x, y] = /^\/v2\/radar\/(\d+)\/256\/(\d+)\/(\d+)\/(\d+)\/2\/1_1\.png$/.exec(path) ?? [];
    if (time === undefined || Number(z) > 7) return { status: 404, body: 'No such tile' };
    // With an empty list the fallback to now ends the loop. Refused requests aren't recorded, so
    // they don't prolong the wait.
    while ((requestTimes[0] ?? now) <= now - MINUTE) requestTimes.shift();
    if (requestTimes.length >= TILES_A_MINUTE) return { status: 429, body: 'Too many requests' };
    requestTimes.push(now);
    const area = tileArea(Number(z), Number(x), Number(y));
    return png(drawSky(area, Number(time) * 1000, ({ rainMm }) => rainMm, RAIN));
  },
};

/** Daily satellite images, available from noon of the same day. */
export const gibs: StandIn = {
  answer({ path }) {
    // The row comes before the column in this path, unlike in the radar's.
    const [, date = '', z, y, x] = /\/default\/([\d-]+)\/\w+\/(\d+)\/(\d+)\/(\d+)\.\w+$/.exec(path) ?? [];
    const noon = Date.parse(`${date}T12:00Z`);
    // Negated so that the NaN of an unmatched path or invalid date is refused too.
    if (!(noon < Date.now())) return { status: 404, body: 'No such day' };
    return png(drawSky(tileArea(Number(z), Number(x), Number(y)), noon, clouds, CLOUD));
  },
};

const iso = (timeMs: number) => `${new Date(timeMs).toISOString().slice(0, 19)}Z`;

/** A web map service (WMS) of moving clouds. `times` has its layers, each with a function for its list of available times. */
function skyService(times: Record<string, (now: number) => string>): StandIn['answer'] {
  return ({ query }: StandInRequest) => {
    // Parameter names are matched regardless of case; values keep theirs.
    const parameters = new URLSearchParams([...query].map(([name, value]) => [name.toLowerCase(), value]));
    const now = Date.now();
    if (parameters.get('request') === 'GetCapabilities') {
      const layers = Object.entries(times).map(
        ([name, text]) =>
          `<Layer queryable="1"><Name>${name}</Name><Title>${name}</Title><Style><Name>raster</Name></Style>` +
          `<Dimension name="time" default="current" units="ISO8601">${text(now)}</Dimension></Layer>`,
      );
      const body = `<?xml version="1.0"?><WMS_Capabilities version="1.3.0"><Capability><Layer><Title>Sky</Title>${layers.join('')}</Layer></Capability></WMS_Capabilities>`;
      return { type: 'text/xml', body };
    }
    const box = (parameters.get('bbox') ?? '').split(',').map(Number);
    const time = parameters.get('time') ? Date.parse(parameters.get('time') ?? '') : now;
    // A missing bbox becomes [0], which fails the length check.
    if (
      box.length !== 4 ||
      box.some(Number.isNaN) ||
      Number.isNaN(time) ||
      !((parameters.get('layers') ?? '') in times)
    )
      return {
        type: 'text/xml',
        body: '<ServiceExceptionReport><ServiceException/></ServiceExceptionReport>',
      };
    // The layer doesn't affect the picture, and the time isn't compared with the advertised list.
    return png(drawSky(metresArea(box), time, clouds, CLOUD));
  };
}

const tenMinutes = (now: number) => Math.floor(now / (10 * MINUTE)) * 10 * MINUTE;
const lastDays = (days: number, period: string) => (now: number) =>
  `${iso(tenMinutes(now) - days * 24 * HOUR_MS)}/${iso(tenMinutes(now))}/${period}`;
/**
 * Whole hours, oldest first, ending with the current one.
 */
const eachHour = (now: number) =>
  Array.from({ length: 48 }, (_, i) => iso(Math.floor(now / HOUR_MS) * HOUR_MS - (47 - i) * HOUR_MS)).join(
    ',',
  );

/** NOAA's images of clouds and rain, and of the sea's temperature. */
export const nowcoast: StandIn = {
  answer: skyService({
    global_longwave_imagery_mosaic: lastDays(2, 'PT10M'),
    global_visible_imagery_mosaic: eachHour,
    // With a gap of two hours.
    conus_base_reflectivity_mosaic: (now) =>
      `${iso(tenMinutes(now) - 5 * HOUR_MS)}/${iso(tenMinutes(now) - 3 * HOUR_MS)}/PT10M,${iso(tenMinutes(now) - HOUR_MS)}/${iso(tenMinutes(now))}/PT10M`,
    global_sea_surface_temperature: lastDays(10, 'P1D'),
  }),
};

/** Images of the European weather satellites. */
export const eumetview: StandIn = {
  answer: skyService(
    Object.fromEntries(
      ['ir108', 'vis006', 'wv062', 'rgb_naturalenhncd', 'rgb_airmass'].map((name) => [
        `msg_fes:${name}`,
        lastDays(1, 'PT15M'),
      ]),
    ),
  ),
};
