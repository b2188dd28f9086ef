import { initialBearingDeg, placeOnLeg } from '../../../common/sphere';
import { useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../core/session/useReckoning';
import { activeRoute, nextDepartureOf, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activePassageInput } from './activePassageInput';
import { type Passage, type PassageInput, simulatePassage } from './simulatePassage';
import { placeOfBoat, wayAhead } from './wayAhead';

/** Whether nothing tells where the boat is since she should have left: there was no position then, or only before. */
export function isPlaceUnknownSince(plannedMs: number, nowMs: number): boolean {
  const boat = useBoat.getState();
  if (boat.isSimulated) return false;
  const place = placeOfBoat(boat, useReckoning.getState().reckoned, nowMs);
  return !place || (place.lastFixMs !== undefined && place.lastFixMs <= plannedMs);
}

/**
 * The rest of a planned passage, from where the boat should be now if she left at the planned time. Null before that, and once she
 * should have arrived.
 */
export function passageIfLeftAsPlanned(
  planned: PassageInput,
  plannedMs: number,
  nowMs: number,
): Passage | null {
  if (nowMs <= plannedMs) return null;
  const { moments } = simulatePassage({ ...planned, departureMs: plannedMs });
  const next = moments.findIndex(({ timeMs }) => timeMs > nowMs);
  const [from, to] = [moments[next - 1], moments[next]];
  if (!from || !to) return null;
  const place = placeOnLeg(from, to, (nowMs - from.timeMs) / (to.timeMs - from.timeMs));
  const course = initialBearingDeg(place.lat, place.lng, to.lat, to.lng);
  const { firstLeg: left = 0 } = planned; // not 0 if she lay on her way
  const progress = { next: to.legIndex - left + 1, hasArrived: false };
  const ahead = wayAhead(planned.legs, progress, { ...place, course, hoursSince: 0 }, planned.speedKn);
  const firstLeg = left + (ahead?.firstLeg ?? 0);
  return ahead && simulatePassage({ ...planned, ...ahead, firstLeg, departureMs: nowMs });
}

/**
 * The rest of the active route's passage if the boat left as planned. Only for a boat that may be at sea and whose position is
 * unknown: null if it is known. The verdict on a departure remains that of a boat in harbour.
 */
export function expectedPassage(nowMs: number): Passage | null {
  const departureMs = nextDepartureOf(activeRoute(useUserRoutes.getState()));
  if (departureMs === null || nowMs <= departureMs || !isPlaceUnknownSince(departureMs, nowMs)) return null;
  const planned = activePassageInput(nowMs);
  return planned && !planned.isUnderWay ? passageIfLeftAsPlanned(planned, departureMs, nowMs) : null;
}
