import { TOWN_NM } from '../../../common/land/inlandEnds';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { chosenAction, confirmed } from '../../core/kit/questions';
import { routeAroundLand } from '../../geo/ways/routeAroundLand';
import type { NamedPosition } from '../gpx/pointNames';
import { detectLandCrossings, legName } from '../passage/closedLegs';
import { closedOnWay } from '../passage/closedOnWay';
import { crossedText } from '../passage/dangerTexts';
import { sharedPassage } from '../routes/sharedPassage';
import { DEFAULT_ROUTE_NAME } from '../routes/shareLink';
import { shownWaypoint } from '../routes/shownWaypoint';
import { routeName, type UserRoute } from '../routes/userRoute';
import { alongDrawnLine, withNumbers } from './alongDrawnLine';
import type { RouteToExport } from './plotterGpx';
import { closedLegsQuestion } from './texts';

const legNames = (legs: readonly number[]) => legs.map((legIndex) => legName({ legIndex })).join(', ');

/**
 * A route to save or send, with points between on long legs. Closed legs get the turning points of the way round land if the route is
 * led round it; otherwise the sailor is asked. Null if he cancels.
 */
export async function routeToExport(route: UserRoute): Promise<RouteToExport | null> {
  const marks = await drawnOrRoundLand(route);
  if (!marks) return null;
  const waypoints = withNumbers(alongDrawnLine(marks));
  const name = routeName(route) || DEFAULT_ROUTE_NAME;
  return { id: route.id, name, waypoints, passage: sharedPassage(route) };
}

async function drawnOrRoundLand(route: UserRoute): Promise<readonly NamedPosition[] | null> {
  const t = textsIn(contentLanguage());
  const waypoints = route.waypoints.map((waypoint, i) => {
    const shown = shownWaypoint(route, waypoint, t);
    return { ...shown, name: shown.name?.trim() || undefined, number: String(i + 1) };
  });
  const crossings = await detectLandCrossings(waypoints);
  const closedLegs = crossings.map(({ legIndex }) => legIndex);
  if (closedLegs.length === 0) return waypoints;
  const what = crossedText(crossings, t);
  const choice =
    route.plan?.isLedRoundLand ||
    (await chosenAction({
      title: t(closedLegsQuestion.title, { what }),
      body: t(closedLegsQuestion.body, { count: closedLegs.length, legs: legNames(closedLegs), what }),
      action: t(closedLegsQuestion.roundLand),
      other: t(closedLegsQuestion.asDrawn),
    }));
  if (!choice) return null;
  if (choice === 'other') return waypoints;

  const { legs } = await routeAroundLand(waypoints).catch(() => ({ legs: [] }));
  const withoutWay = closedLegs.filter((leg) => {
    const way = legs[leg];
    return !way || closedOnWay(way.points, way.dangers).length > 0;
  });
  const inland = waypoints.filter(
    (_, i) => Math.max(legs[i - 1]?.ashoreNm[1] ?? 0, legs[i]?.ashoreNm[0] ?? 0) > TOWN_NM,
  );
  if (withoutWay.length > 0 || inland.length > 0) {
    const places = inland.map(({ name, number }) => name ?? `WPT ${number}`).join(', ');
    const stillCrossed = crossings.filter(({ legIndex }) => withoutWay.includes(legIndex));
    const faults = [
      withoutWay.length > 0 &&
        t(closedLegsQuestion.noWayBody, {
          count: withoutWay.length,
          legs: legNames(withoutWay),
          what: crossedText(stillCrossed, t),
        }),
      inland.length > 0 && t(closedLegsQuestion.inlandBody, { count: inland.length, places }),
    ];
    const isConfirmed = await confirmed({
      title: t(withoutWay.length > 0 ? closedLegsQuestion.noWay : closedLegsQuestion.inland),
      body: faults.filter(Boolean).join(' '),
      action: t(closedLegsQuestion.exportAnyway),
    });
    if (!isConfirmed) return null;
  }
  return waypoints.flatMap((waypoint, i) => [waypoint, ...(legs[i]?.points.slice(1, -1) ?? [])]);
}
