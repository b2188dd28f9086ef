import { dangerAround } from '../../../common/land/closedStretches';
import { type Danger, dangersOn } from '../../../common/land/dangers';
import { pointsAfloat } from '../../../common/land/inlandEnds';
import { keepOut, touchedStretch } from '../../../common/land/keepOut';
import type { ClearWay } from '../../../common/land/waysRoundDangers';
import type { LatLng } from '../../../common/sphere';
import type { ClosedLeg } from './closedLegs';

/**
 * The parts of a way round land that touch a danger all the same: a waypoint can lie on a reef. `osm` are those of the map. Of the
 * breakwaters on board it can touch only that of a harbour on land.
 */
export function closedOnWay(
  way: readonly LatLng[],
  osm: readonly Danger[] = [],
): Omit<ClosedLeg, 'legIndex'>[] {
  const dangers = [...dangersOn(way).filter(({ kind }) => kind !== 'breakwater'), ...osm];
  return way.slice(1).flatMap((to, i) => {
    const from = way[i] as LatLng;
    const stretches = dangers.flatMap(({ name, kind, outline }) => {
      const stretch = touchedStretch(keepOut(outline), from, to);
      return stretch ? [{ ...stretch, danger: { name, kind } }] : [];
    });
    return stretches.length > 0 ? [{ from, to, stretches }] : [];
  });
}

/** The same for a way that was found round land, without its ends on land. An end in a lagoon counts: the way there ends outside the reef. */
export function closedOnFoundWay(way: ClearWay) {
  const afloat = pointsAfloat(way);
  const points = way.points.filter((point) => afloat.includes(point) || dangerAround(point));
  return closedOnWay(points, way.dangers);
}

const reefAround = (place: LatLng | undefined) => {
  const danger = place && dangerAround(place);
  return danger?.kind === 'coral' ? danger : undefined;
};

/** The reef in whose lagoon each end of a way lies. */
export const reefsAtEnds = ({ points }: ClearWay) =>
  [reefAround(points[0]), reefAround(points.at(-1))] as const;
