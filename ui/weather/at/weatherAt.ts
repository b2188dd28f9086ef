import type { Current, WaveState, Wind } from '../passage/weatherGrid';

/** Where weather comes from, best first: the sailor's own file, the fetched forecast, the usual of the month. */
export type WeatherSource = 'file' | 'forecast' | 'climate';

/** A value with where it comes from and when that was fetched; null for the climate, which has no such time. */
export interface Known<T> {
  value: T;
  source: WeatherSource;
  fetchedAt: number | null;
}

/** The weather of one place and moment. Null is unknown, which is never calm. */
export interface WeatherHere {
  wind: Known<Wind> | null;
  sea: Known<WaveState> | null;
  current: Known<Current> | null;
  /** Hectopascals at sea level. */
  pressure: Known<number> | null;
}
