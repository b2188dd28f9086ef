import { foldLongitude, type LatLng } from './sphere';

/**
 * Builds the queries to Open-Meteo's forecast and marine services. Cached responses are looked up by URL, so the page and the
 * interceptor must build exactly the same one.
 */

export const WEATHER_SERIES = [
  'windspeed_10m',
  'winddirection_10m',
  'windgusts_10m',
  'pressure_msl',
  'cloudcover',
  'precipitation',
] as const;

const MARINE_SERIES = [
  'wave_height',
  'wave_direction',
  'wave_period',
  'wave_peak_period',
  'wind_wave_height',
  'wind_wave_direction',
  'wind_wave_period',
  'swell_wave_height',
  'swell_wave_direction',
  'swell_wave_period',
  'swell_wave_peak_period',
  'secondary_swell_wave_height',
  'secondary_swell_wave_direction',
  'secondary_swell_wave_period',
  'sea_surface_temperature',
  'ocean_current_velocity',
  'ocean_current_direction',
  'sea_level_height_msl',
] as const;

export type WeatherSeries = (typeof WEATHER_SERIES)[number];
export type MarineSeries = (typeof MARINE_SERIES)[number];

/** Paths below the services' addresses. */
export const FORECAST_PATH = '/v1/forecast';
export const MARINE_PATH = '/v1/marine';

/** Path of a request for one place, to three decimals (100 m): `query` names the series and their time. */
export const pathAt = (path: string, { lat, lng }: LatLng, query: string) =>
  `${path}?latitude=${lat.toFixed(3)}&longitude=${foldLongitude(lng).toFixed(3)}&${query}&timezone=UTC`;

const positionQuery = (places: readonly LatLng[]) =>
  `?latitude=${places.map(({ lat }) => lat)}&longitude=${places.map(({ lng }) => foldLongitude(lng))}`;

/** Days before today in the weather's forecast: the pressure tendency of this morning needs yesterday's hours. */
export const PAST_DAYS = 1;

export const forecastsQuery = (places: readonly LatLng[], days = 7) =>
  `${positionQuery(places)}&hourly=${WEATHER_SERIES}&wind_speed_unit=kn&past_days=${PAST_DAYS}&forecast_days=${days}&timezone=UTC`;

export const marinesQuery = (places: readonly LatLng[], days = 7) =>
  `${positionQuery(places)}&hourly=${MARINE_SERIES}&forecast_days=${days}&timezone=UTC`;

export const forecastQuery = (lat: number, lng: number, days = 7) => forecastsQuery([{ lat, lng }], days);
export const marineQuery = (lat: number, lng: number, days = 7) => marinesQuery([{ lat, lng }], days);
