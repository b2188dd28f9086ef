import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { hourlyWeather, type LoadedWeather, type WeatherHour } from '../../weather/at/weatherAt';

/**
 * How smooth the forecast for a place is, and how well its last two runs agree. It says nothing about how safe the
 * weather is.
 */
export interface ForecastConfidence {
  /** 0 to 100. */
  score: number;
  trend: 'converging' | 'stable' | 'diverging';
  /** Mean change from one hour to the next, in hectopascals and knots. */
  pressureSpread: number;
  windSpread: number;
}

/** Numbers of coming hours over which the latest run's smoothness is measured, and over which two runs are compared. */
const SMOOTH_HOURS = 48;
const COMPARED_HOURS = 24;
/**
 * Limits for the mean difference between two runs: above the first they diverge, below the second they converge. In knots of
 * wind; 2 hPa of pressure count as 1 knot.
 */
const MIN_DIVERGING = 8;
const MAX_CONVERGING = 3;

const mean = (values: readonly number[]) =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : 0;
const roundToTenth = (value: number) => Math.round(value * 10) / 10;

const windOf = ({ wind }: WeatherHour) => wind?.value.speed ?? null;
const pressureOf = ({ pressure }: WeatherHour) => pressure?.value ?? null;
const differenceOf = (a: number | null, b: number | null) =>
  a === null || b === null ? null : Math.abs(a - b);

/** Mean change from one hour to the next. */
function meanStep(hours: readonly WeatherHour[], amountIn: (hour: WeatherHour) => number | null): number {
  const values = hours.map(amountIn);
  return mean(
    values.slice(1).flatMap((value, i) => {
      const before = values[i] ?? null;
      return value === null || before === null ? [] : Math.abs(value - before);
    }),
  );
}

/** Maximum distance from its place at which a forecast is valid. */
const REACH_NM = 30;

interface ComparableRuns {
  place: LatLng;
  previous: LoadedWeather;
  latest: LoadedWeather;
}

/**
 * Returns the previous and the latest run of one source for one place, as only these can be compared. Null if there is
 * only one run.
 */
function comparableRuns(before: LoadedWeather, now: LoadedWeather, place: LatLng): ComparableRuns | null {
  const emptyWeather = { file: null, areas: [], points: [] };
  const previousPoints = new Map([...before.points].map((point) => [`${point.lat},${point.lng}`, point]));
  const [nearest] = [...now.points]
    .flatMap((point) => {
      const previousPoint = previousPoints.get(`${point.lat},${point.lng}`);
      const distanceNm = haversineNm(point.lat, point.lng, place.lat, place.lng);
      const isUpdated = previousPoint && previousPoint.fetchedAt < point.fetchedAt && distanceNm <= REACH_NM;
      return isUpdated ? [{ previousPoint, point, distanceNm }] : [];
    })
    .sort((a, b) => a.distanceNm - b.distanceNm);
  if (nearest) {
    const { previousPoint, point } = nearest;
    return {
      place: point,
      previous: { ...emptyWeather, points: [previousPoint] },
      latest: { ...emptyWeather, points: [point] },
    };
  }
  if (!before.file || !now.file || before.file === now.file) return null;
  return {
    place,
    previous: { ...emptyWeather, file: before.file },
    latest: { ...emptyWeather, file: now.file },
  };
}

/**
 * Compares an earlier forecast with the present one, hour by hour. Null if both are the same run, which a service may
 * send several times.
 */
export function forecastConfidence(
  before: LoadedWeather,
  now: LoadedWeather,
  place: LatLng,
  nowMs: number,
): ForecastConfidence | null {
  const runs = comparableRuns(before, now, place);
  if (!runs) return null;
  const fromMs = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const previousHours = hourlyWeather(runs.previous, runs.place, fromMs, SMOOTH_HOURS);
  const hours = hourlyWeather(runs.latest, runs.place, fromMs, SMOOTH_HOURS);
  const differences = previousHours.slice(0, COMPARED_HOURS).flatMap((previousHour, i) => {
    const hour = hours[i] as WeatherHour;
    const windKn = differenceOf(windOf(hour), windOf(previousHour));
    const pressureHpa = differenceOf(pressureOf(hour), pressureOf(previousHour));
    return windKn === null ? [] : windKn + 0.5 * (pressureHpa ?? 0);
  });
  if (differences.every((difference) => difference === 0)) return null;
  const difference = mean(differences);
  const trend =
    difference > MIN_DIVERGING ? 'diverging' : difference < MAX_CONVERGING ? 'converging' : 'stable';
  const pressureSpread = meanStep(hours, pressureOf);
  const windSpread = meanStep(hours, windOf);
  const agreement = { diverging: -20, stable: 0, converging: 10 }[trend];
  const score = 100 - 15 * pressureSpread - 5 * windSpread + agreement;
  return {
    score: Math.round(Math.max(0, Math.min(100, score))),
    trend,
    pressureSpread: roundToTenth(pressureSpread),
    windSpread: roundToTenth(windSpread),
  };
}
