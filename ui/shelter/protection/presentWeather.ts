import * as v from 'valibot';
import { FORECAST_PATH, MARINE_PATH } from '../../../common/pointForecastRequests';
import { possible } from '../../../common/possible';
import { foldLongitude, type LatLng } from '../../../common/sphere';

const pathOf = (path: string, { lat, lng }: LatLng, variables: string) =>
  `${path}?latitude=${lat.toFixed(3)}&longitude=${foldLongitude(lng).toFixed(3)}&current=${variables}&timezone=UTC`;

export const skyPath = (place: LatLng) => pathOf(FORECAST_PATH, place, 'weather_code,temperature_2m');
export const waterPath = (place: LatLng) => pathOf(MARINE_PATH, place, 'sea_surface_temperature');

const Value = v.optional(v.nullable(v.number()), null);

/** The present values of either request; null where the service has none. */
export const PresentWeather = v.pipe(
  v.object({
    current: v.object({ weather_code: Value, temperature_2m: Value, sea_surface_temperature: Value }),
  }),
  v.transform(({ current }) => ({
    weatherCode: current.weather_code,
    airC: possible('airC', current.temperature_2m),
    waterC: possible('waterC', current.sea_surface_temperature),
  })),
);
