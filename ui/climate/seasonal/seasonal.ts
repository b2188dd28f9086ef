import * as v from 'valibot';
import { type LatLng, longitudeDifference } from '../../../common/sphere';

export const SEASONAL_VARIABLES = ['wind', 'sst', 'mslp'] as const;
export type SeasonalVariable = (typeof SEASONAL_VARIABLES)[number];

export const SEASONAL_UNITS: Readonly<Record<SeasonalVariable, string>> = {
  wind: 'kts',
  sst: '°C',
  mslp: 'hPa',
};

/** Levels of the contours, used for positive and negative anomalies. */
export const SEASONAL_CONTOUR_LEVELS: Readonly<Record<SeasonalVariable, readonly number[]>> = {
  wind: [1.5, 3, 4.5, 6],
  sst: [0.5, 1, 1.5, 2, 3],
  mslp: [1, 2, 3, 4, 6],
};

export interface SeasonalPlace extends LatLng {
  /** Expected difference from the usual value, month by month; null means unknown. */
  anomalies: readonly (number | null)[];
  /**
   * The likeliest tercile (-1, 0 or 1) and its probability. Known only from a published climate file, not from the weather
   * service.
   */
  odds?: readonly ({ tercile: number; probability: number } | null)[];
}

/** One variable's forecast. Months are numbered from January of year 0. */
export interface SeasonalForecast {
  variable: SeasonalVariable;
  /** Month of publication. */
  issue: number;
  /** The reference period, such as "1991-2020 hindcast". Known only from a published climate file. */
  climatology?: string;
  months: readonly number[];
  /** Spacing of the grid on which the places lie. */
  stepDeg: number;
  /** Spacing of the coarsest grid, for places that load grid by grid: each next one has half the spacing. */
  widestDeg: number;
  places: readonly SeasonalPlace[];
}

export const monthOfTime = (timeMs: number) =>
  12 * new Date(timeMs).getUTCFullYear() + new Date(timeMs).getUTCMonth();

/** Reads "2026-05" or "2026-05-01". */
export const monthOfText = (text: string) => 12 * Number(text.slice(0, 4)) + Number(text.slice(5, 7)) - 1;

/** Day of the month from which the new forecast should be available. It is published about the fifth. */
const NEW_FROM_DAY = 6;
/** Month of the newest issue that should be out by now. */
export const expectedIssue = (nowMs: number) =>
  monthOfTime(nowMs) - (new Date(nowMs).getUTCDate() < NEW_FROM_DAY ? 1 : 0);

/** Indices of the forecast's months from the present one on. */
export const monthsAhead = ({ months }: Pick<SeasonalForecast, 'months'>, nowMs: number) =>
  [...months.keys()].filter((i) => (months[i] ?? 0) >= monthOfTime(nowMs));

/** Index of the month to show: the chosen one unless it has passed, else the next one. Null when all have passed. */
export function monthToShow(
  forecast: Pick<SeasonalForecast, 'months'>,
  chosen: number | null,
  nowMs: number,
): number | null {
  const ahead = monthsAhead(forecast, nowMs);
  const next = ahead.find((i) => (forecast.months[i] ?? 0) > monthOfTime(nowMs)) ?? ahead[0] ?? null;
  return ahead.find((i) => forecast.months[i] === chosen) ?? next;
}

export function nearestSeasonalPlace({ places }: SeasonalForecast, position: LatLng): SeasonalPlace | null {
  const squaredDistance = ({ lat, lng }: LatLng) =>
    (lat - position.lat) ** 2 + longitudeDifference(position.lng, lng) ** 2;
  return places.reduce<SeasonalPlace | null>(
    (nearest, place) =>
      nearest === null || squaredDistance(place) < squaredDistance(nearest) ? place : nearest,
    null,
  );
}

/** At most `maxCount` items, evenly spaced, always with the first and the last. */
export const downsampleEvenly = <T>(items: readonly T[], maxCount: number): T[] =>
  items.length <= maxCount
    ? [...items]
    : Array.from(
        { length: maxCount },
        (_, i) => items[Math.round((i * (items.length - 1)) / (maxCount - 1))] as T,
      );

const Anomalies = v.array(v.nullable(v.number()));
const OfPoint = v.object({
  monthly: v.object({
    time: v.pipe(v.array(v.string()), v.minLength(1)),
    wind_speed_10m_anomaly: Anomalies,
    sea_surface_temperature_anomaly: Anomalies,
    pressure_msl_anomaly: Anomalies,
  }),
});

export interface SeasonalAnswer {
  months: number[];
  /** In the order of the request. */
  points: Record<SeasonalVariable, (number | null)[]>[];
}

/** The response to a request of `seasonalPath`: an object for a single point, a list for several. */
export const SeasonalAnswer = v.pipe(
  v.unknown(),
  v.transform((body) => (Array.isArray(body) ? body : [body])),
  v.array(OfPoint),
  v.minLength(1),
  v.transform(
    (points): SeasonalAnswer => ({
      months: points[0]?.monthly.time.map(monthOfText) ?? [],
      points: points.map(({ monthly }) => ({
        wind: monthly.wind_speed_10m_anomaly,
        sst: monthly.sea_surface_temperature_anomaly,
        mslp: monthly.pressure_msl_anomaly,
      })),
    }),
  ),
);

const list = (degrees: readonly number[]) => degrees.map((value) => Number(value.toFixed(2))).join();

/** Path of the request for some places. The service wants longitudes from -180 to 180. */
export const seasonalPath = (places: readonly LatLng[]) =>
  `/seasonal?latitude=${list(places.map(({ lat }) => lat))}` +
  `&longitude=${list(places.map(({ lng }) => longitudeDifference(0, lng)))}` +
  '&cell_selection=sea' +
  '&monthly=wind_speed_10m_anomaly,sea_surface_temperature_anomaly,pressure_msl_anomaly' +
  '&models=ecmwf_seas5_ensemble_mean&wind_speed_unit=kn&timezone=UTC';

/** The forecast for one place and month in a published climate file. */
interface Cell extends LatLng {
  anomaly: number;
  tercile: number;
  probability: number;
}

const isCell = (cell: Partial<Cell> | null): cell is Cell =>
  [cell?.lat, cell?.lng, cell?.anomaly, cell?.probability].every(Number.isFinite) &&
  [-1, 0, 1].includes(cell?.tercile ?? Number.NaN);

/** Checked by hand, as a schema for each of ten thousand cells would be slow. Damaged ones are left out. */
const Cells = v.pipe(
  v.custom<unknown[]>(Array.isArray),
  v.transform((cells): Cell[] => (cells as (Partial<Cell> | null)[]).filter(isCell)),
);

/** Schema of a published climate file: one issue of one variable. */
export const seasonalFile = (variable: SeasonalVariable) =>
  v.pipe(
    v.object({
      meta: v.object({
        issueYear: v.number(),
        issueMonth: v.number(),
        climatology: v.fallback(v.string(), ''),
      }),
      months: v.pipe(
        v.array(v.object({ targetLabel: v.pipe(v.string(), v.regex(/^\d{4}-\d\d$/)), cells: Cells })),
        v.minLength(1),
      ),
    }),
    v.transform(({ meta, months }): SeasonalForecast => {
      const byPlace = new Map<string, { lat: number; lng: number; cells: (Cell | null)[] }>();
      for (const [i, { cells }] of months.entries())
        for (const cell of cells) {
          const key = `${cell.lat} ${cell.lng}`;
          const place = byPlace.get(key) ?? { lat: cell.lat, lng: cell.lng, cells: months.map(() => null) };
          place.cells[i] = cell;
          byPlace.set(key, place);
        }
      const lats = [...new Set([...byPlace.values()].map(({ lat }) => lat))].sort((a, b) => a - b);
      const steps = lats.slice(1).map((lat, i) => lat - (lats[i] ?? 0));
      const stepDeg = Math.min(...steps, 90);
      return {
        variable,
        issue: 12 * meta.issueYear + meta.issueMonth - 1,
        climatology: meta.climatology,
        months: months.map(({ targetLabel }) => monthOfText(targetLabel)),
        stepDeg,
        widestDeg: stepDeg,
        places: [...byPlace.values()].map(({ lat, lng, cells }) => ({
          lat,
          lng,
          odds: cells,
          anomalies: cells.map((cell) => cell?.anomaly ?? null),
        })),
      };
    }),
    v.check(({ places }) => places.length > 0, 'no cells'),
  );
