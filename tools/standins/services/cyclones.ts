import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { StandIn } from '../standin';

// Stand-in for the service of tropical cyclone advisories.

/** Forecast track: hours ahead, position of the centre, its uncertainty in degrees, and the wind. */
const TRACK: readonly [hours: number, lat: number, lng: number, offDeg: number, windKn: number][] = [
  [0, -14.5, 178.5, 0.2, 75],
  [24, -16.8, 180.2, 0.8, 85],
  [48, -19.2, 182, 1.5, 90],
  [72, -22, 184.2, 2.3, 70],
  [120, -27.5, 189, 3.5, 45],
];

/** The cone of uncertainty: an outline that runs down one side of the track and back along the other. */
function cone(): number[][] {
  const side = (turn: number) =>
    TRACK.map(([, lat, lng, offDeg], i) => {
      const [, lat0, lng0] = TRACK[Math.max(0, i - 1)] as (typeof TRACK)[number];
      const [, lat1, lng1] = TRACK[Math.min(TRACK.length - 1, i + 1)] as (typeof TRACK)[number];
      const towards = Math.atan2(lng1 - lng0, lat1 - lat0) + turn * 90 * RAD;
      return [foldLongitude(lng + offDeg * Math.sin(towards)), lat + offDeg * Math.cos(towards)];
    });
  const ring = [...side(1), ...side(-1).reverse()];
  return [...ring, ring[0] as number[]];
}

/** Formats a time as the service does: "2026-05-30 06:00 AM Sat UTC". */
function label(timeMs: number): string {
  const time = new Date(timeMs);
  const hour = time.getUTCHours();
  const day = time.toUTCString().slice(0, 3);
  return `${time.toISOString().slice(0, 10)} ${String(hour % 12 || 12).padStart(2, '0')}:00 ${hour < 12 ? 'AM' : 'PM'} ${day} UTC`;
}

const ULA = { BASIN: 'SP', STORMNUM: 3, STORMNAME: 'Ula' };
/** A developing storm, for which the service publishes no track. */
const UNSURE = { BASIN: 'SI', STORMNUM: 91, STORMNAME: 'Invest 91S' };

const feature = (properties: object, type: string, coordinates: unknown) => ({
  type: 'Feature',
  properties,
  geometry: { type, coordinates },
});

const line = (from: number) => TRACK.slice(from).map(([, lat, lng]) => [foldLongitude(lng), lat]);

/**
 * The features of one of the service's layers: 0 has the positions, 2 the forecast track, 3 the past track and 4 the cone.
 * There is a fictitious cyclone near Fiji that crosses 180°, and a developing storm in the Indian Ocean.
 */
function features(layer: number): object[] {
  const advisory = Math.floor(Date.now() / (6 * HOUR_MS)) * 6 * HOUR_MS;
  const measured = advisory - 3 * HOUR_MS;
  if (layer === 0)
    return [
      ...TRACK.map(([hours, lat, lng, , MAXWIND], i) =>
        feature(
          {
            ...ULA,
            ADVDATE: advisory,
            TAU: 0,
            FCSTPRD: 120,
            FLDATELBL: label(measured + hours * HOUR_MS),
            MAXWIND,
            GUST: MAXWIND + 15,
            TCDVLP: 'Tropical Cyclone',
            ...(i === 0 ? { TCDIR: 130, TCSPD: 8, MSLP: 968 } : { TCDIR: 9999, TCSPD: 9999, MSLP: 9999 }),
          },
          'Point',
          [foldLongitude(lng), lat],
        ),
      ).reverse(),
      feature(
        { ...UNSURE, ADVDATE: advisory, TAU: null, FLDATELBL: label(measured), MAXWIND: 9999, GUST: 9999 },
        'Point',
        [68, -11],
      ),
    ];
  if (layer === 2) return [feature(ULA, 'LineString', line(0))];
  if (layer === 3)
    return [
      feature(ULA, 'LineString', [
        [174, -11.5],
        [176.5, -13],
        [178.5, -14.5],
      ]),
    ];
  return layer === 4 ? [feature({ ...ULA, MAX_SS: 2, MAX_WIND: 90 }, 'Polygon', [cone()])] : [];
}

export const cyclones: StandIn = {
  answer: ({ path }) => ({
    body: { type: 'FeatureCollection', features: features(Number(/\/(\d)\/query$/.exec(path)?.[1])) },
  }),
};
