import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { palettePng } from '../png';
import type { Reply, StandIn } from '../standin';

// Stand-ins for the sources of orca encounters and sargassum, and for the position of the space station.

const MONTHS = ['JAN', 'FEV', 'MAR', 'ABR', 'MAI', 'JUN', 'JUL', 'AGO', 'SET', 'OUT', 'NOV', 'DEZ'];

/** Formats a date as the notices do, in Portuguese: "05AGO26". */
function day(daysAgo: number): string {
  const date = new Date(Date.now() - daysAgo * DAY_MS);
  return `${String(date.getUTCDate()).padStart(2, '0')}${MONTHS[date.getUTCMonth()]}${date.getUTCFullYear() % 100}`;
}

/** Fictitious encounters with orcas. The newest come last, on a second page. */
const NOTICES: readonly [daysAgo: number, lat: number, lng: number, title: (day: string) => string][] = [
  [900, 38.4, -9.3, (date) => `ORCAS - AVISTAMENTO EM ${date} 0915 UTC`],
  [400, 36.9, -8.9, (date) => `ORCAS - INTERACAO EM ${date} 1410 UTC`],
  [5, 37.4, -9.1, (date) => `ORCAS - AVISTAMENTO EM ${date} AHS 1120 UTC`],
  [2, 36.7, -8.3, (date) => `ORCAS - INTERACAO EM ${date} AHS 2303 UTC`],
];
const PAGE_SIZE = 2;

/** Portugal's notices to sailors about orcas. */
export const orcaNotices: StandIn = {
  answer({ address, query }) {
    const offset = Number(query.get('offset') ?? 0);
    const isLast = offset + PAGE_SIZE >= NOTICES.length;
    const next = `${address}/collections/orca_anavnet_point/items?f=json&limit=500&offset=${offset + PAGE_SIZE}`;
    return {
      body: {
        type: 'FeatureCollection',
        features: NOTICES.slice(offset, offset + PAGE_SIZE).map(([daysAgo, lat, lng, title], i) => ({
          type: 'Feature',
          id: offset + i + 1,
          geometry: { type: 'Point', coordinates: [lng, lat] },
          properties: {
            id: offset + i + 1,
            anav: `ANAV NR ${100 + offset + i}/26`,
            title: title(day(daysAgo)),
            subcategory: 'Animais Marinhos',
          },
        })),
        links: isLast ? [] : [{ rel: 'next', type: 'application/geo+json', href: next }],
      },
    };
  },
};

const SIDE = 256;

/** An image of sargassum patches two degrees apart. Rows are evenly spaced in latitude; clear water is transparent. */
function sargassumImage([west = -100, south = 0, east = -40, north = 40]: readonly number[] = []): Reply {
  const isWeed = (_: unknown, i: number) => {
    const lng = west + (((i % SIDE) + 0.5) / SIDE) * (east - west);
    const lat = north - ((Math.floor(i / SIDE) + 0.5) / SIDE) * (north - south);
    return Math.cos(lng * 180 * RAD) + Math.cos(lat * 180 * RAD) > 1 ? 1 : 0;
  };
  const colours: [number, number, number][] = [
    [0, 0, 0],
    [200, 120, 20],
  ];
  const pixels = Uint8Array.from({ length: SIDE * SIDE }, isWeed);
  return { type: 'image/png', body: palettePng(SIDE, SIDE, pixels, colours, [0, 255]) };
}

/** Daily satellite images of sargassum; the newest is two days old. */
export const sargassumIndex: StandIn = {
  answer({ path, query }) {
    if (path.endsWith('/request')) return sargassumImage(query.get('bbox')?.split(',').map(Number));
    const newest = `${new Date(Date.now() - 2 * DAY_MS).toISOString().slice(0, 10)}T12:00:00Z`;
    return { body: { table: { columnNames: ['time'], rows: [[newest]] } } };
  },
};

/** Monthly forecasts of sargassum. This month's isn't published yet. */
export const sargassumForecast: StandIn = {
  answer({ path }) {
    const month = new Date().toISOString().slice(0, 7).replace('-', '');
    return path.includes(`_${month}01_`) ? { status: 404, body: '' } : sargassumImage();
  },
};

const ORBIT_S = 92.9 * 60;

/** Position of the ISS on an orbit like the real one. */
export const spaceStation: StandIn = {
  answer() {
    const seconds = Date.now() / 1000;
    const part = (2 * Math.PI * seconds) / ORBIT_S;
    const tilt = 51.6 * RAD;
    const east = Math.atan2(Math.cos(tilt) * Math.sin(part), Math.cos(part)) / RAD;
    return {
      body: {
        name: 'iss',
        id: 25544,
        altitude: 421.3,
        velocity: 27_580.1,
        units: 'kilometers',
        latitude: Math.asin(Math.sin(tilt) * Math.sin(part)) / RAD,
        longitude: foldLongitude(east - (seconds * 360) / 86_164),
        timestamp: Math.floor(seconds),
      },
    };
  },
};

/** A list of orca encounters from another source. */
export const orcaIncidents: StandIn = {
  answer: () => ({
    body: {
      events: [
        {
          type: 'Interaction',
          location: 'Barbate',
          lat: 36.1,
          lng: -6.1,
          datetime: new Date(Date.now() - 3 * DAY_MS).toISOString(),
        },
      ],
    },
  }),
};
