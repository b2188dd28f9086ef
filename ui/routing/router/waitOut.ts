import { HOUR_MS } from '../../../common/utcTime';
import type { Cell, SeaCells } from './seaCells';
import { conditionsAhead, isWithinLimitsBetween, NO_LEG, type SearchNode, type Voyage } from './searchNode';

/**
 * Lets boats whose way is blocked by bad weather wait until `now`: where they are, or at the last earlier node of their
 * path where the weather stays within the limits. Returns the cheapest waiting node in each cell.
 */
export function waitOut(
  barred: ReadonlySet<SearchNode>,
  now: number,
  voyage: Voyage,
  cells: SeaCells,
): SearchNode[] {
  const { boat } = voyage;
  const checked = new Set<SearchNode>();
  const waiting = new Map<Cell, SearchNode>();

  for (const from of barred) {
    let place: SearchNode | null = from;
    while (place && !checked.has(place) && !isWithinLimitsBetween(voyage, place, { ...place, time: now })) {
      checked.add(place);
      place = place.parent;
    }
    if (!place || checked.has(place)) continue;
    checked.add(place);
    const conditions = conditionsAhead(voyage, place, now);
    if (!conditions) continue;
    const hours = (now - place.time) / HOUR_MS;
    const cost = place.cost + hours * boat.costPerHour(place.conditions, false); // false: not under engine
    const cell = cells.cellAt(place.lat, place.lng, place.corner, place.onWay);
    if (cost >= (waiting.get(cell)?.cost ?? Number.POSITIVE_INFINITY)) continue;
    waiting.set(cell, {
      ...place,
      time: now,
      parent: place,
      leg: { ...NO_LEG, hours, headingDeg: place.leg.headingDeg },
      conditions,
      cost,
    });
  }
  return [...waiting.values()];
}
