import { resolveCurrentAt } from '../../ocean/currents/currentSources';
import { type WeatherHere, type WeatherOnHand, weatherAt } from '../../weather/at/weatherAt';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';

/** The weather on hand, for whatever sails through a grid. Its values are asked for one after the other at each place. */
export function lookUpsIn(onHand: WeatherOnHand): WeatherLookUps {
  let [atLat, atLng, atTime] = [Number.NaN, Number.NaN, Number.NaN];
  let here: WeatherHere;
  const goTo = (lat: number, lng: number, timeMs: number) => {
    if (lat !== atLat || lng !== atLng || timeMs !== atTime) here = weatherAt(onHand, { lat, lng }, timeMs);
    [atLat, atLng, atTime] = [lat, lng, timeMs];
    return here;
  };
  return {
    getWindAt: (lat, lng, timeMs) => goTo(lat, lng, timeMs).wind?.value ?? null,
    getWavesAt: (lat, lng, timeMs) => goTo(lat, lng, timeMs).sea?.value ?? null,
    getCurrentAt: (lat, lng, timeMs) => resolveCurrentAt(onHand, { lat, lng }, timeMs),
  };
}
