import { HOUR_MS } from '../../../common/utcTime';
import { conditionsAhead, isBearableBetween, NO_LEG, type Reached, type Voyage } from './reached';
import type { Cell, SeaCells } from './seaCells';

/**
 * Who would run into weather beyond the limits waits where it stays bearable until now: there, or at an earlier place
 * of the passage. Of those who wait in one cell the one who got there for least is kept.
 */
export function waitOut(held: ReadonlySet<Reached>, now: number, voyage: Voyage, cells: SeaCells): Reached[] {
  const { boat } = voyage;
  const seen = new Set<Reached>();
  const waiting = new Map<Cell, Reached>();

  for (const from of held) {
    let place: Reached | null = from;
    while (place && !seen.has(place) && !isBearableBetween(voyage, place, { ...place, time: now })) {
      seen.add(place);
      place = place.parent;
    }
    if (!place || seen.has(place)) continue;
    seen.add(place);
    const at = conditionsAhead(voyage, place, now);
    if (!at) continue;
    const hours = (now - place.time) / HOUR_MS;
    const cost = place.cost + hours * boat.hourCounts(place.at, false);
    const cell = cells.at(place.lat, place.lng, place.corner, place.onWay);
    if (cost >= (waiting.get(cell)?.cost ?? Number.POSITIVE_INFINITY)) continue;
    waiting.set(cell, {
      ...place,
      time: now,
      parent: place,
      leg: { ...NO_LEG, hours, headingDeg: place.leg.headingDeg },
      at,
      cost,
    });
  }
  return [...waiting.values()];
}
