/*
 * Builds the paths of two requests for one place, for the sky and for the water, and a schema that
 * reads either answer into the same three fields.
 */
import * as v from 'valibot';
import { FORECAST_PATH, MARINE_PATH, pathAt } from '../../../common/pointForecastRequests';
import { possible } from '../../../common/possible';
import type { LatLng } from '../../../common/sphere';

export const skyPath = (place: LatLng) => pathAt(FORECAST_PATH, place, 'current=weather_code,temperature_2m');
export const waterPath = (place: LatLng) => pathAt(MARINE_PATH, place, 'current=sea_surface_temperature');

/**
 * A field missing from an answer becomes null, because each path asks for only some of the three
 * values.
 */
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
