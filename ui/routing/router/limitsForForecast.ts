import { haversineNm, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherLookUps } from '../../weather/passage/weatherGrid';
import type { SafetyLimits } from '../isochroneConfig';
import { type Moment, type RoutedRoute, trackOf } from '../isochroneResult';
import { gustOrEstimate } from '../scores';
import type { RoutingTask } from './routingTask';
import { isTooRough } from './sailing';

/** Where the boat is at every mile of a track, and at every hour of a wait. A narrow gale can blow between two hours. */
function* milesOf(track: readonly Moment[]): Generator<Moment> {
  for (const [i, from] of track.entries()) {
    const to = track[i + 1] ?? from;
    const nm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    const parts = Math.max(1, Math.ceil(nm), Math.ceil((to.time - from.time) / HOUR_MS));
    for (let part = 0; part < parts; part++)
      yield {
        ...placeOnLeg(from, to, part / parts),
        time: from.time + (part / parts) * (to.time - from.time),
      };
  }
}

/** The amounts that have a limit. */
function amountsIn({ getWindAt, getWavesAt }: WeatherLookUps, { lat, lng, time }: Moment) {
  const wind = getWindAt(lat, lng, time) ?? { speed: 0, gust: null };
  const waves = getWavesAt(lat, lng, time);
  const amounts = { maxWindKts: wind.speed, maxGustKts: gustOrEstimate(wind), maxWaveM: waves?.height ?? 0 };
  return { wind, waves, amounts };
}

/**
 * The limits with which the search finds a way that stays within the sailor's limits in the forecast, too. Where this route exceeds
 * them, the grid of the search has less wind or sea than the forecast; the limits are lower by as much. Null if it doesn't exceed
 * them. For a boat under way they hold from the first mile on which she is within them.
 */
export function limitsForForecast(
  route: RoutedRoute,
  { forecast, grid }: { forecast: WeatherLookUps; grid: WeatherLookUps },
  { config, searchLimits, isUnderWay }: Pick<RoutingTask, 'config' | 'searchLimits' | 'isUnderWay'>,
): SafetyLimits | null {
  const { safetyLimits } = config;
  const miles = Array.from(milesOf(trackOf(route)), (moment) => ({
    moment,
    ...amountsIn(forecast, moment),
  }));
  const isRough = (mile: (typeof miles)[number]) => isTooRough(mile, safetyLimits);
  const firstFair = isUnderWay ? miles.findIndex((mile) => !isRough(mile)) : 0;
  const roughMiles = miles.slice(firstFair).filter(isRough);
  if (firstFair < 0 || roughMiles.length === 0) return null;
  const current = searchLimits ?? safetyLimits;
  const lowered = { ...current };
  for (const { moment, amounts } of roughMiles) {
    const inGrid = amountsIn(grid, moment).amounts;
    for (const limit of Object.keys(amounts) as (keyof SafetyLimits)[]) {
      const share = safetyLimits[limit] / amounts[limit];
      const passed = Math.min(current[limit], inGrid[limit] || current[limit]); // 0 if unknown
      if (share < 1) lowered[limit] = Math.min(lowered[limit], share * passed);
    }
  }
  return lowered;
}
