import type { LatLng } from '../../../common/sphere';
import { type RouteForecastAlert, weatherToMeet } from '../../ahead/danger/routeDanger';
import { alertsAhead, useRouteWatch } from '../../ahead/danger/useRouteWatch';
import { fetchForecastsTogether } from '../../core/net/pointForecast';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { activePassageInput } from '../../routing/passage/activePassageInput';
import { simulatePassage } from '../../routing/passage/simulatePassage';
import { hourlyWeather } from '../../weather/at/weatherAt';
import { STAY_HOURS, startOfHour } from '../protection/protection';
import { MAX_NEW_PLACES } from '../protection/terrain';
import type { ShelterQuery } from './findShelters';
import { lineToDanger, type ReachedHarbour, type ShelterWeather } from './shelters';

/** A danger ahead, and the input for a search of shelter from it. */
export interface Situation {
  /** Where the boat is, or will leave from. */
  from: LatLng;
  alert: RouteForecastAlert;
  query(): Omit<ShelterQuery, 'config'>;
}

/**
 * Less accurate positions are ignored: without a GPS receiver, a computer's position is an estimate by its network, often far
 * off.
 */
const MAX_ERROR_M = 5000;

/** The first alert of the highest severity that the route watch has found on the boat's way; null without any. */
export function dangerOnRoute(nowMs: number): Situation | null {
  const { findings } = useRouteWatch.getState();
  // Evaluated at the time of the last check, not now, because a gale can continue after its worst hour.
  const [alert] = findings ? alertsAhead(findings, findings.checkedAt) : [];
  if (!findings || !alert) return null;
  const { passage, place } = findings;
  const { isUnderWay } = passage;
  const from = (isUnderWay && positionNow(useBoat.getState(), nowMs, MAX_ERROR_M)) || place;
  const departureMs = isUnderWay ? nowMs : passage.departureMs;
  return {
    from,
    alert,
    query: () => ({
      line: lineToDanger(from, passage.moments, alert, nowMs),
      departureMs,
      weatherOf: (place) => weatherOf(place, departureMs),
      fetchForecasts: (places) => fetchForecastsTogether(places, { isLasting: true, waitForNew: true }),
      maxNewPlaces: MAX_NEW_PLACES,
    }),
  };
}

/** The weather on the way to a shelter and during the stay, calculated like that of the route itself. */
function weatherOf({ lat, lng, way }: ReachedHarbour, departureMs: number): ShelterWeather | null {
  const nowMs = Date.now();
  const passageInput = activePassageInput(nowMs);
  if (!passageInput) return null;
  const passage = simulatePassage({ ...passageInput, legs: [way], firstLeg: 0, departureMs });
  const { arrivalMs } = passage;
  const waypoints = way.map((point) => ({ ...point, name: '' }));
  const { alerts, unknown, isTooEarly } = weatherToMeet({
    passage,
    waypoints,
    limits: passageInput.limits,
    nowMs,
  });
  const hours = hourlyWeather(passageInput.onHand, { lat, lng }, startOfHour(arrivalMs), STAY_HOURS + 1);
  return { arrivalMs, worstAlert: alerts[0] ?? null, isWayKnown: unknown.length === 0 && !isTooEarly, hours };
}
