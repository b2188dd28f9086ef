import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { chosenAction, confirmed } from '../../core/kit/questions';
import { routeAroundLand } from '../../geo/ways/routeAroundLand';
import type { NamedPosition } from '../gpx/gpxFile';
import { detectLandCrossings, legName } from '../passage/landCrossings';
import { landQuestion } from './texts';

const legNames = (legs: readonly number[]) => legs.map((legIndex) => legName({ legIndex })).join(', ');

/**
 * What leaves the program of a route, as a file or to a plotter. Whoever takes one that crosses land is asked first: as
 * drawn, or the way round land with its turning points. Null when they went back.
 */
export async function waypointsToTake(
  waypoints: readonly NamedPosition[],
): Promise<readonly NamedPosition[] | null> {
  const crossings = await detectLandCrossings(waypoints);
  const overLand = crossings.map(({ legIndex }) => legIndex);
  if (overLand.length === 0) return waypoints;
  const t = textsIn(contentLanguage());
  const choice = await chosenAction({
    title: t(landQuestion.title),
    body: t(landQuestion.body, { count: overLand.length, legs: legNames(overLand) }),
    action: t(landQuestion.roundLand),
    other: t(landQuestion.asDrawn),
  });
  if (choice !== 'action') return choice && waypoints;

  const { legs } = await routeAroundLand(waypoints).catch(() => ({ legs: [] }));
  const withoutWay = overLand.filter((leg) => !legs[leg]);
  if (withoutWay.length > 0) {
    const goesOn = await confirmed({
      title: t(landQuestion.noWay),
      body: t(landQuestion.noWayBody, { count: withoutWay.length, legs: legNames(withoutWay) }),
      action: t(landQuestion.allTheSame),
    });
    if (!goesOn) return null;
  }
  return waypoints.flatMap((waypoint, i) => [waypoint, ...(legs[i]?.points.slice(1, -1) ?? [])]);
}
