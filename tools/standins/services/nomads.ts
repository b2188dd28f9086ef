/*
 * Cuts made-up forecasts into GRIB messages. A request's path picks a script with its grid step
 * and fields, `dir` gives the start of the run and `file` the forecast hour. Each requested field
 * is then written once for each of its requested levels, with values drawn from the shared
 * synthetic atmosphere through the field's `valueAt`. Requests that can't be read get an error
 * page, while a run or step that isn't there gets a 404, so the checks run in that order before
 * any message is written.
 */
import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import { airAt, seaAt } from '../atmosphere';
import { type GribMessage, writeGrib } from '../gribWriter';
import type { Reply, StandIn } from '../standin';

// Stand-in for NOAA's filter service, which cuts areas out of GFS and wave forecasts as GRIB files.

/** Delay between the start of a model run and its publication. */
const READY_AFTER_MS = 4.5 * HOUR_MS;

/**
 * One row of `FIELDS`. The picked GRIB numbers go unchanged to `writeGrib`, while `levels` and
 * `valueAt` are taken out first.
 */
type Field = Pick<GribMessage, 'discipline' | 'category' | 'number'> & {
  /** GRIB levels by the names of the query's parameters. */
  levels: Record<string, GribMessage['level']>;
  /**
   * The value in the unit that the message carries, such as m/s or Pa. Null marks a point without
   * data, such as one where `seaAt` finds no sea.
   */
  valueAt(lat: number, lng: number, timeMs: number): number | null;
};

const TEN_METRES = { lev_10_m_above_ground: [103, 10] } satisfies Field['levels'];
const SURFACE = { lev_surface: [1, 0] } satisfies Field['levels'];
const FIRST_SWELL = { lev_1_in_sequence: [241, 1] } satisfies Field['levels'];

/**
 * Builds one component of the wind vector. The direction is where the wind comes from, hence the
 * minus sign: 10 m/s from the west (270°) has a sine of -1, so the eastward part is +10 and the
 * northward part 0.
 */
const wind = (part: (radians: number) => number): Field['valueAt'] => {
  return (lat, lng, timeMs) => {
    const { windKn, windFromDeg } = airAt(lat, lng, timeMs);
    return (-windKn / KNOTS_PER_MPS) * part(windFromDeg * RAD);
  };
};
/**
 * Calls `pick` only where there is a sea state, and passes null on otherwise.
 */
const sea = (pick: (state: NonNullable<ReturnType<typeof seaAt>>) => number): Field['valueAt'] => {
  return (lat, lng, timeMs) => {
    const state = seaAt(lat, lng, timeMs);
    return state && pick(state);
  };
};

const atmosphere = { discipline: 0, category: 2 };
const waves = { discipline: 10, category: 0 };

/**
 * The order matters: `SCRIPTS` takes the wave fields as everything after the first four entries,
 * so a new atmospheric field among them must also change that index.
 */
const FIELDS: Record<string, Field> = {
  UGRD: { ...atmosphere, number: 2, levels: TEN_METRES, valueAt: wind(Math.sin) },
  VGRD: { ...atmosphere, number: 3, levels: TEN_METRES, valueAt: wind(Math.cos) },
  GUST: {
    ...atmosphere,
    number: 22,
    levels: SURFACE,
    valueAt: (...place) => airAt(...place).gustKn / KNOTS_PER_MPS,
  },
  PRMSL: {
    discipline: 0,
    category: 3,
    number: 1,
    levels: { lev_mean_sea_level: [101, 0] },
    // Hectopascals to pascals: 1013.2 hPa is written as 101320.
    valueAt: (...place) => airAt(...place).pressureHpa * 100,
  },
  HTSGW: { ...waves, number: 3, levels: SURFACE, valueAt: sea((s) => s.waveM) },
  DIRPW: { ...waves, number: 10, levels: SURFACE, valueAt: sea((s) => s.waveFromDeg) },
  PERPW: { ...waves, number: 11, levels: SURFACE, valueAt: sea((s) => s.waveS) },
  WVHGT: { ...waves, number: 5, levels: SURFACE, valueAt: sea((s) => s.windWaveM) },
  WVDIR: { ...waves, number: 4, levels: SURFACE, valueAt: sea((s) => s.windWaveFromDeg) },
  WVPER: { ...waves, number: 6, levels: SURFACE, valueAt: sea((s) => s.windWaveS) },
  SWELL: { ...waves, number: 8, levels: FIRST_SWELL, valueAt: sea((s) => s.swellM) },
  SWDIR: { ...waves, number: 7, levels: FIRST_SWELL, valueAt: sea((s) => s.swellFromDeg) },
  SWPER: { ...waves, number: 9, levels: FIRST_SWELL, valueAt: sea((s) => s.swellS) },
};

const SCRIPTS: Record<string, { stepDeg: number; fields: string[] }> = {
  '/cgi-bin/filter_gfs_0p25.pl': { stepDeg: 0.25, fields: ['UGRD', 'VGRD', 'GUST', 'PRMSL'] },
  '/cgi-bin/filter_gfs_1p00.pl': { stepDeg: 1, fields: ['UGRD', 'VGRD', 'GUST', 'PRMSL'] },
  '/cgi-bin/filter_gfswave.pl': { stepDeg: 0.25, fields: Object.keys(FIELDS).slice(4) }, // the waves
};

/** An error page. The service answers invalid requests with a web page and status 200. */
const page = (text: string): Reply => ({
  type: 'text/html; charset=UTF-8',
  body: `<html><body>${text}</body></html>`,
});

export const nomads: StandIn = {
  answer({ path, query }) {
    const script = SCRIPTS[path];
    // A missing or malformed `dir` leaves both parts empty, which makes `runMs` NaN below.
    const [, day = '', hour = ''] = /^\/gfs\.(\d{8})\/(00|06|12|18)\//.exec(query.get('dir') ?? '') ?? [];
    const forecastHour = Number(/\.f(\d{3})(\.|$)/.exec(query.get('file') ?? '')?.[1] ?? Number.NaN);
    // Turns 20250314 and 06 into 2025-03-14T06:00Z.
    const runMs = Date.parse(`${day.replace(/(....)(..)/, '$1-$2-')}T${hour}:00Z`);
    if (!script || Number.isNaN(runMs) || Number.isNaN(forecastHour)) return page('data file is not present');
    // Steps are hourly up to 120 and three-hourly up to 384: 121 is refused, 123 exists.
    const isStep = forecastHour <= 120 || (forecastHour <= 384 && forecastHour % 3 === 0);
    // The 06 UTC run can be fetched from 10:30 UTC.
    if (!isStep || Date.now() < runMs + READY_AFTER_MS) return { status: 404, body: 'Not found' };

    const side = (name: string) => Number(query.get(name) ?? Number.NaN);
    const [south, north, west, east] = [side('bottomlat'), side('toplat'), side('leftlon'), side('rightlon')];
    // Written as a negated test so that a missing side, which is NaN, is refused too.
    if (!(south <= north && west <= east)) return page('subregion is not valid');
    const { stepDeg } = script;
    const messages = script.fields.flatMap((name) => {
      const { levels, valueAt, ...field } = FIELDS[name] as Field;
      // Only the presence of a level's parameter counts, not its value. A field is written only if
      // its own `var_` parameter is there as well.
      const chosen = Object.entries(levels).filter(([level]) => query.has(level));
      if (!query.has(`var_${name}`)) return [];
      return chosen.map(([, level]) =>
        writeGrib({
          ...field,
          level,
          runMs,
          forecastHour,
          south,
          stepDeg,
          west: (west + 360) % 360,
          rows: Math.round((north - south) / stepDeg) + 1,
          columns: Math.round((east - west) / stepDeg) + 1,
          // The grid starts at a longitude from 0 to 360, so -10 becomes 350, and each longitude
          // is folded back before the weather is looked up. The column count uses the unshifted
          // sides, so an area across Greenwich keeps its width.
          valueAt: (lat, lng) => valueAt(lat, foldLongitude(lng), runMs + forecastHour * HOUR_MS),
        }),
      );
    });
    // GRIB messages can simply follow one another in a file. If no field and level were chosen,
    // the body is empty.
    return { type: 'application/octet-stream', body: Buffer.concat(messages) };
  },
};
