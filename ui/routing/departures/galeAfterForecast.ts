import { maxBy } from '../../../common/maxBy';
import { type LatLng, pathLengthNm } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { type IsochroneResult, trackOf } from '../isochroneResult';
import type { PreparedPassage } from '../preparePassage';
import type { PassageTask } from '../router/computePassage';
import { hourlyMoments, type Moment } from '../router/hourlyMoments';
import { conditionsIn, isTooRough } from '../router/sailing';
import { HOLDS_HOURS } from '../router/worstHours';
import { cappedSafety } from '../verdicts';
import type { FoundPassage } from './judgedDeparture';

/** The way from the end of a route on which the forecast ends to the destination, at the planned speed. */
function restOfWay(
  { optimizedRoute, partialShortfallNm = 0 }: IsochroneResult,
  { legs, config }: PassageTask,
): Moment[] {
  const end = trackOf(optimizedRoute).at(-1);
  if (!end) return [];
  const ways = legs.flatMap((waysOfLeg, i) => {
    const laterLegs = legs.slice(i + 1).flatMap(([way = []]) => way);
    return waysOfLeg.flatMap((way) =>
      way.map((_, corner): LatLng[] => [end, ...way.slice(corner), ...laterLegs]),
    );
  });
  // The search has measured the rest of the way. That length tells which corner comes next.
  const rest = maxBy(ways, (way) => -Math.abs(pathLengthNm(way) - partialShortfallNm)) ?? [];
  return rest.map(({ lat, lng }, i) => {
    const hours = pathLengthNm(rest.slice(0, i + 1)) / config.speedKn;
    return { lat, lng, time: end.time + hours * HOUR_MS };
  });
}

/**
 * For a passage on which the forecast ends: looks for a gale on the rest of the way that lasts to the end of the forecast, and that the
 * boat would reach within a day after it. The figures then include that gale.
 */
export function withGaleAfterForecast(
  routed: IsochroneResult,
  { task, weather: { grid } }: Pick<PreparedPassage, 'task' | 'weather'>,
): FoundPassage {
  const endMs = grid.timeRange?.endMs;
  if (!routed.weatherTruncated || routed.isBarred || endMs === undefined) return routed;
  const conditionsAt = conditionsIn(grid);
  const gale = [...hourlyMoments(restOfWay(routed, task))].flatMap(({ lat, lng, time }) => {
    const conditions = time <= endMs + HOLDS_HOURS * HOUR_MS && conditionsAt(lat, lng, Math.min(time, endMs));
    return conditions && isTooRough(conditions, task.config.safetyLimits) ? conditions : [];
  });
  if (gale.length === 0) return routed;
  const { optimizedRoute: route } = routed;
  const maxWind = Math.max(route.maxWind, ...gale.map(({ wind }) => wind.speed));
  const maxGust = Math.max(route.maxGust, ...gale.map(({ wind }) => wind.gust ?? 0));
  const maxWave = Math.max(route.maxWave, ...gale.map(({ waves }) => waves?.height ?? 0));
  const safety = Math.min(route.safetyScore, ...gale.map((conditions) => conditions.safety));
  const safetyScore = cappedSafety(safety, maxWind, maxWave);
  return {
    ...routed,
    isGaleAhead: true,
    optimizedRoute: { ...route, maxWind, maxGust, maxWave, safetyScore },
  };
}
