import type { LatLng } from '../../../common/sphere';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { FORECAST_REACH_NM } from './witnesses';

export interface HourForTest {
  windKn?: number;
  /** Null where the service has none. */
  gustKn?: number | null;
  fromDeg?: number;
  /** Null where the service has none. */
  hPa?: number | null;
  /** Null where the marine service has none. */
  wavesM?: number | null;
  /** Seconds between two waves. */
  periodS?: number;
  wavesFromDeg?: number;
  currentKn?: number;
  currentTowardsDeg?: number;
}

/** A forecast of fair weather for a place, with other values in the hours that `hourAt` returns them for. */
export function forecastForTests(
  { lat, lng }: LatLng,
  fromMs: number,
  hourAt: (hour: number) => HourForTest = () => ({}),
  { hours = 168, fetchedAt = fromMs } = {},
): ForecastPoint {
  const list = Array.from({ length: hours }, (_, i) => {
    const fair = { windKn: 8, fromDeg: 270, hPa: 1020, wavesM: 1, periodS: 9 };
    return { time: utcText(fromMs + i * HOUR_MS), ...fair, ...hourAt(i) };
  });
  return {
    lat,
    lng,
    days: [],
    marine: [],
    hours: list.map(({ time, windKn, gustKn = windKn, fromDeg, hPa }) => ({
      time,
      windSpeed: windKn,
      windGust: gustKn,
      windDir: fromDeg,
      pressure: hPa,
      pressureTendency3h: null,
      cloudCover: null,
      precipitation: null,
    })),
    seaHours: {
      time: list.map(({ time }) => time),
      wave_height: list.map(({ wavesM }) => wavesM),
      wave_period: list.map(({ periodS }) => periodS),
      wave_direction: list.map(({ wavesFromDeg = null }) => wavesFromDeg),
      ocean_current_velocity: list.map(({ currentKn = null }) => currentKn),
      ocean_current_direction: list.map(({ currentTowardsDeg = null }) => currentTowardsDeg),
    },
    fetchedAt,
  };
}

/** The same as `forecastForTests`, for the places along a way that the program fetches. */
export const forecastsAlong = (
  way: readonly LatLng[],
  ...rest: [
    fromMs: number,
    hourAt?: (hour: number) => HourForTest,
    options?: { hours?: number; fetchedAt?: number },
  ]
): ForecastPoint[] =>
  resampleRouteEveryNm(way, FORECAST_REACH_NM).map((place) => forecastForTests(place, ...rest));
