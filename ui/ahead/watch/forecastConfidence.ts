import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { everyHour, type WeatherHour, type WeatherOnHand } from '../../weather/at/weatherAt';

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

const SMOOTH_HOURS = 48;
const COMPARED_HOURS = 24;
/** Mean difference between two runs in knots, to which half the difference in hectopascals is added. */
const DIVERGING = 8;
const CONVERGING = 3;

const mean = (values: readonly number[]) =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : 0;
const tenth = (value: number) => Math.round(value * 10) / 10;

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

/** A forecast is valid for places up to this distance. */
const REACH_NM = 30;

interface TwoRuns {
  place: LatLng;
  former: WeatherOnHand;
  latest: WeatherOnHand;
}

/**
 * Two runs of one source for one place. Two places, or two sources, would differ without any change of the forecast.
 * Null where nothing has been fetched twice.
 */
function twoRuns(before: WeatherOnHand, now: WeatherOnHand, place: LatLng): TwoRuns | null {
  const nothing = { file: null, areas: [], points: [], climatology: null };
  const formerPoints = new Map([...before.points].map((point) => [`${point.lat},${point.lng}`, point]));
  const [nearest] = [...now.points]
    .flatMap((point) => {
      const formerPoint = formerPoints.get(`${point.lat},${point.lng}`);
      const distanceNm = haversineNm(point.lat, point.lng, place.lat, place.lng);
      const isUpdated = formerPoint && formerPoint.fetchedAt < point.fetchedAt && distanceNm <= REACH_NM;
      return isUpdated ? [{ formerPoint, point, distanceNm }] : [];
    })
    .sort((a, b) => a.distanceNm - b.distanceNm);
  if (nearest) {
    const { formerPoint, point } = nearest;
    return {
      place: point,
      former: { ...nothing, points: [formerPoint] },
      latest: { ...nothing, points: [point] },
    };
  }
  if (!before.file || !now.file || before.file === now.file) return null;
  return { place, former: { ...nothing, file: before.file }, latest: { ...nothing, file: now.file } };
}

/**
 * Compares an earlier forecast with the present one, hour by hour. Null if both are the same run, which a service may
 * send several times.
 */
export function forecastConfidence(
  before: WeatherOnHand,
  now: WeatherOnHand,
  place: LatLng,
  nowMs: number,
): ForecastConfidence | null {
  const runs = twoRuns(before, now, place);
  if (!runs) return null;
  const fromMs = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
  const formerHours = everyHour(runs.former, runs.place, fromMs, SMOOTH_HOURS);
  const hours = everyHour(runs.latest, runs.place, fromMs, SMOOTH_HOURS);
  const differences = formerHours.slice(0, COMPARED_HOURS).flatMap((formerHour, i) => {
    const hour = hours[i] as WeatherHour;
    const windKn = differenceOf(windOf(hour), windOf(formerHour));
    const pressureHpa = differenceOf(pressureOf(hour), pressureOf(formerHour));
    return windKn === null ? [] : windKn + 0.5 * (pressureHpa ?? 0);
  });
  if (differences.every((difference) => difference === 0)) return null;
  const difference = mean(differences);
  const trend = difference > DIVERGING ? 'diverging' : difference < CONVERGING ? 'converging' : 'stable';
  const pressureSpread = meanStep(hours, pressureOf);
  const windSpread = meanStep(hours, windOf);
  const agreement = { diverging: -20, stable: 0, converging: 10 }[trend];
  const score = 100 - 15 * pressureSpread - 5 * windSpread + agreement;
  return {
    score: Math.round(Math.max(0, Math.min(100, score))),
    trend,
    pressureSpread: tenth(pressureSpread),
    windSpread: tenth(windSpread),
  };
}
