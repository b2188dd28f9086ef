import { areaFinder } from '../../common/land/keepOut';
import { knownOsmDangers } from '../geo/ways/callWays';
import type { IsochroneResult } from './isochroneResult';
import type { LedPassage } from './preparePassage';

/** Whether a way of a passage, or the route that was found for it, leads over a danger of the map that came only afterwards. */
export function meetsNewDanger({ task, dangers }: LedPassage, result: IsochroneResult | null): boolean {
  const found = areaFinder(knownOsmDangers().slice(dangers.length));
  const routes = [...task.legs.flat(), result?.optimizedRoute.points ?? []];
  return routes.some((route) => found(route).length > 0);
}
