import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { everyHour, type WeatherHour, type WeatherOnHand } from '../../weather/at/weatherAt';

/** How smooth the forecast of a place is, and how well two runs of it agree. Nothing about how safe the weather is. */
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
/** Knots between two runs, half hectopascals with them. */
const DIVERGING = 8;
const CONVERGING = 3;

const mean = (values: readonly number[]) =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : 0;
const tenth = (value: number) => Math.round(value * 10) / 10;

const windOf = ({ wind }: WeatherHour) => wind?.value.speed ?? null;
const pressureOf = ({ pressure }: WeatherHour) => pressure?.value ?? null;

function meanStep(hours: readonly WeatherHour[], amountIn: (hour: WeatherHour) => number | null): number {
  const values = hours.map(amountIn);
  return mean(
    values.slice(1).flatMap((value, i) => {
      const before = values[i] ?? null;
      return value === null || before === null ? [] : Math.abs(value - before);
    }),
  );
}

/** The forecast of a single place speaks for so many miles around it. */
const REACH_NM = 30;

type Run = { onHand: WeatherOnHand; at: LatLng };

/** The same source as it was and as it is: two places, or two sources, differ without any change of the forecast. */
function twoRuns(before: WeatherOnHand, now: WeatherOnHand, place: LatLng): [Run, Run] | null {
  const alone = { file: null, areas: [], points: [], climatology: null };
  const former = new Map([...before.points].map((point) => [`${point.lat},${point.lng}`, point]));
  const [nearest] = [...now.points]
    .flatMap((point) => {
      const then = former.get(`${point.lat},${point.lng}`);
      const awayNm = haversineNm(point.lat, point.lng, place.lat, place.lng);
      const isNew = then && then.fetchedAt < point.fetchedAt && awayNm <= REACH_NM;
      return isNew ? [{ then, point, awayNm }] : [];
    })
    .sort((a, b) => a.awayNm - b.awayNm);
  if (nearest) {
    const { then, point } = nearest;
    return [
      { onHand: { ...alone, points: [then] }, at: point },
      { onHand: { ...alone, points: [point] }, at: point },
    ];
  }
  if (!before.file || !now.file || before.file === now.file) return null;
  return [
    { onHand: { ...alone, file: before.file }, at: place },
    { onHand: { ...alone, file: now.file }, at: place },
  ];
}

/**
 * Compares what was on hand with what is now, each hour with the same hour. Null while that is the same run: a service
 * gives it several times.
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
  const [former, hours] = runs.map(({ onHand, at }) => everyHour(onHand, at, fromMs, SMOOTH_HOURS)) as [
    WeatherHour[],
    WeatherHour[],
  ];
  const differences = former.slice(0, COMPARED_HOURS).flatMap((then, i) => {
    const hour = hours[i] as WeatherHour;
    const [windKn, windKn0, hPa, hPa0] = [windOf(hour), windOf(then), pressureOf(hour), pressureOf(then)];
    if (windKn === null || windKn0 === null) return [];
    return Math.abs(windKn - windKn0) + (hPa === null || hPa0 === null ? 0 : 0.5 * Math.abs(hPa - hPa0));
  });
  if (differences.every((difference) => difference === 0)) return null;
  const difference = mean(differences);
  const trend = difference > DIVERGING ? 'diverging' : difference < CONVERGING ? 'converging' : 'stable';
  const [pressureSpread, windSpread] = [meanStep(hours, pressureOf), meanStep(hours, windOf)];
  const agreement = { diverging: -20, stable: 0, converging: 10 }[trend];
  const score = 100 - 15 * pressureSpread - 5 * windSpread + agreement;
  return {
    score: Math.round(Math.max(0, Math.min(100, score))),
    trend,
    pressureSpread: tenth(pressureSpread),
    windSpread: tenth(windSpread),
  };
}
