import { type Climatology, usualCurrentAt } from '../../geo/climate/climatology';
import { mayBeInOpenGale } from '../../weather/at/openGale';
import {
  bySource,
  type LoadedWeather,
  type WeatherHere,
  weatherAt,
  weatherMadeAtMs,
} from '../../weather/at/weatherAt';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';

/**
 * Gives the loaded weather the interface of a weather grid. Where no current is forecast, the typical current of the
 * month is used, as in the router, which both take tidal streams from a table of their own. The last lookup is cached, because wind, sea and pressure of a place are read one
 * after the other.
 */
export function lookUpsIn(onHand: LoadedWeather, climatology: Climatology | null): WeatherLookUps {
  let last: { lat: number; lng: number; timeMs: number; weather: WeatherHere } | null = null;
  const weatherFor = (lat: number, lng: number, timeMs: number) => {
    if (last?.lat !== lat || last.lng !== lng || last.timeMs !== timeMs)
      last = { lat, lng, timeMs, weather: weatherAt(onHand, { lat, lng }, timeMs) };
    return last.weather;
  };
  return {
    getWindAt: (lat, lng, timeMs) => weatherFor(lat, lng, timeMs).wind?.value ?? null,
    getWavesAt: (lat, lng, timeMs) => weatherFor(lat, lng, timeMs).sea?.value ?? null,
    getPressureAt: (lat, lng, timeMs) => weatherFor(lat, lng, timeMs).pressure?.value ?? null,
    getMadeAtMs: (lat, lng, timeMs) =>
      weatherMadeAtMs(weatherFor(lat, lng, timeMs), onHand.warningsAtMs ?? Number.POSITIVE_INFINITY),
    mayBeInOpenGale: (lat, lng, timeMs) => mayBeInOpenGale(onHand, { lat, lng }, timeMs),
    getPressuresAt: (lat, lng, timeMs) => bySource(weatherFor(lat, lng, timeMs).pressure),
    getCurrentAt: (lat, lng, timeMs) =>
      weatherFor(lat, lng, timeMs).current?.value ??
      (climatology && usualCurrentAt(climatology, { lat, lng }, timeMs)),
  };
}
