import { RAD } from '../../../common/angles';
import { foldLongitude } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { HOUR_MS } from '../../../common/utcTime';
import { airAt } from '../atmosphere';
import { type GribMessage, writeGrib } from '../gribWriter';
import type { Reply, StandIn } from '../standin';

// Stand-in for ECMWF's open data: GRIB files of the models IFS and AIFS.

/** Delay between the start of a model run and its publication. */
const READY_AFTER_MS = 7.5 * HOUR_MS;
/** Grid spacing. The real 0.25° would take too long to compute. */
const STEP_DEG = 3;

/** A field with its GRIB codes. Levels: [103, 10] is 10 m above the ground, [101, 0] mean sea level. */
type Field = Pick<GribMessage, 'category' | 'number' | 'level'> & {
  valueAt(lat: number, lng: number, timeMs: number): number;
};

const wind = (part: (radians: number) => number): Field['valueAt'] => {
  return (lat, lng, timeMs) => {
    const { windKn, windFromDeg } = airAt(lat, lng, timeMs);
    return (-windKn / KNOTS_PER_MPS) * part(windFromDeg * RAD);
  };
};
const gust: Field = {
  category: 2,
  number: 22,
  level: [103, 10],
  valueAt: (...place) => airAt(...place).gustKn / KNOTS_PER_MPS,
};

/**
 * The fields of a forecast hour. Gusts are the maximum since the previous forecast hour, so hour 0 has none. In some files
 * their name contains that period: "10fg3" for three hours.
 */
function fieldsOf(model: string, hour: number): Record<string, Field> {
  const gustName = hour > 90 && hour < 150 ? '10fg3' : '10fg';
  return {
    '2t': {
      category: 0,
      number: 0,
      level: [103, 2],
      valueAt: (...place) => airAt(...place).temperatureC + 273,
    },
    '10u': { category: 2, number: 2, level: [103, 10], valueAt: wind(Math.sin) },
    '10v': { category: 2, number: 3, level: [103, 10], valueAt: wind(Math.cos) },
    msl: {
      category: 3,
      number: 0,
      level: [101, 0],
      valueAt: (...place) => airAt(...place).pressureHpa * 100,
    },
    ...(model === 'ifs' && hour > 0 && { [gustName]: gust }),
  };
}

/** Whether a model run has a file for this forecast hour. Beyond six days, IFS has longer steps. */
function hasStep(model: string, run: string, hour: number): boolean {
  if (model !== 'ifs') return hour <= 360 && hour % 6 === 0;
  if (run === '06' || run === '18') return hour <= 90 && hour % 3 === 0;
  return hour <= 240 && hour % (hour <= 144 ? 3 : 6) === 0;
}

const PATH =
  /^\/forecasts\/(\d{8})\/(\d\d)z\/(ifs|aifs-single)\/0p25\/oper\/\1\2(?:0000)-(\d+)h-oper-fc\.(index|grib2)$/;

/** Writes the file of a forecast hour, and its index with a line for each field. */
function writeHour(model: string, runMs: number, forecastHour: number) {
  let offset = 0;
  const lines: string[] = [];
  const messages = Object.entries(fieldsOf(model, forecastHour)).map(([param, { valueAt, ...field }]) => {
    const message = writeGrib({
      ...field,
      discipline: 0,
      model: [98, model === 'ifs' ? 1 : 2],
      runMs,
      forecastHour,
      stepDeg: STEP_DEG,
      south: -90,
      west: 180,
      rows: 180 / STEP_DEG + 1,
      columns: 360 / STEP_DEG,
      valueAt: (lat, lng) => valueAt(lat, foldLongitude(lng), runMs + forecastHour * HOUR_MS),
    });
    const byteRange = { _offset: offset, _length: message.length };
    lines.push(JSON.stringify({ step: String(forecastHour), levtype: 'sfc', param, ...byteRange }));
    offset += message.length;
    return message;
  });
  return { index: `${lines.join('\n')}\n`, file: Buffer.concat(messages) };
}

/** Cache of the latest file: clients request its index first, then the fields one by one. */
let latestHour: { key: string; hour: ReturnType<typeof writeHour> } | undefined;

export const ecmwf: StandIn = {
  answer({ path, range }): Reply {
    const [, date = '', run = '', model = '', step = '', kind] = PATH.exec(path) ?? [];
    const runMs = Date.parse(`${date.replace(/(....)(..)/, '$1-$2-')}T${run}:00Z`);
    if (!kind || Date.now() < runMs + READY_AFTER_MS || !hasStep(model, run, Number(step))) {
      return { status: 404, body: 'Not found' };
    }
    const key = [model, runMs, step].join();
    if (latestHour?.key !== key) latestHour = { key, hour: writeHour(model, runMs, Number(step)) };
    const { index, file } = latestHour.hour;
    const type = 'application/octet-stream';
    if (kind === 'index') return { type, body: index };
    const [, first, last] = /^bytes=(\d+)-(\d+)$/.exec(range ?? '') ?? [];
    if (last === undefined) return { type, body: file };
    return { status: 206, type, body: file.subarray(Number(first), Number(last) + 1) };
  },
};
