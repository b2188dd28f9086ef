import { HOUR_MS } from '../common/utcTime';
import { type GribMessage, writeGrib } from '../tools/standins/gribWriter';

/** GRIB codes of the quantities that the tests need. */
const PARAMETERS = {
  eastWindMps: { discipline: 0, category: 2, number: 2, level: [103, 10] },
  northWindMps: { discipline: 0, category: 2, number: 3, level: [103, 10] },
  pressurePa: { discipline: 0, category: 3, number: 1, level: [101, 0] },
  waveM: { discipline: 10, category: 0, number: 3, level: [1, 0] },
} satisfies Record<string, Pick<GribMessage, 'discipline' | 'category' | 'number' | 'level'>>;

type Field = number | ((lat: number, lng: number, forecastHour: number) => number | null);

type ForecastFile = Pick<GribMessage, 'south' | 'west' | 'rows' | 'columns' | 'stepDeg'> &
  Partial<Record<keyof typeof PARAMETERS, Field>> & {
    /** The start of the model run; by default the latest one. */
    runMs?: number;
    /** Numbers of the model's centre and process; by default the file names no model. */
    model?: GribMessage['model'];
    forecastHours: readonly number[];
  };

const RUN_INTERVAL_MS = 6 * HOUR_MS;
/** Start of the latest model run. */
export const LATEST_RUN_MS = Math.floor(Date.now() / RUN_INTERVAL_MS) * RUN_INTERVAL_MS;

/** Forecast hours from 0 on: `hoursEvery(6, 3)` is 0, 6, 12. */
export const hoursEvery = (stepH: number, count: number) =>
  Array.from({ length: count }, (_, i) => stepH * i);

/** Writes a GRIB file. Each quantity is a constant or a function of position (longitude from 0 to 360) and forecast hour. */
export function forecastFile({
  runMs = LATEST_RUN_MS,
  model = [255, 255],
  forecastHours,
  ...file
}: ForecastFile): Buffer {
  const { south, west, rows, columns, stepDeg, ...fields } = file;
  const messages = forecastHours.flatMap((forecastHour) =>
    Object.entries(fields).map(([name, field]) =>
      writeGrib({
        ...PARAMETERS[name as keyof typeof PARAMETERS],
        south,
        west,
        rows,
        columns,
        stepDeg,
        runMs,
        model,
        forecastHour,
        valueAt: (lat, lng) => (typeof field === 'number' ? field : field(lat, lng, forecastHour)),
      }),
    ),
  );
  return Buffer.concat(messages);
}
