import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { type RouteForecastAlert, weatherToMeet } from '../../ahead/danger/routeDanger';
import { alertsAhead, useRouteWatch } from '../../ahead/danger/useRouteWatch';
import { fetchForecastsTogether } from '../../core/net/pointForecast';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { boatInput } from '../../routing/passage/boatInput';
import { placesToFetch } from '../../routing/passage/forecastOnTheWay';
import { type Passage, simulatePassage } from '../../routing/passage/simulatePassage';
import { hourlyWeather } from '../../weather/at/weatherAt';
import {
  type CycloneRisk,
  cycloneRiskOn,
  fetchCycloneAdvisories,
  isInCycloneSeason,
  useCycloneAdvisories,
} from '../../weather/cyclones/cycloneAdvisories';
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
  // In the first miles the passage still begins at the first waypoint, but the boat may be miles from there.
  const isAtSea = passage.isUnderWay || findings.isSailing;
  const from = (isAtSea && positionNow(useBoat.getState(), nowMs, MAX_ERROR_M)) || place;
  const departureMs = isAtSea ? nowMs : passage.departureMs;
  const line = () => lineToDanger(from, passage.moments, alert, nowMs);
  return { from, alert, query: () => ({ ...shelterQuery(line(), departureMs), danger: alert }) };
}

/** The input for a search of shelter from any place: with a way that leads to a danger, or with a position alone. */
export const shelterQuery = (line: readonly LatLng[], departureMs: number): Omit<ShelterQuery, 'config'> => ({
  line,
  danger: null,
  departureMs,
  weatherOf: (place) => weatherOf(place, departureMs),
  async fetchWeather(places) {
    const nowMs = Date.now();
    const { onHand } = boatInput(nowMs);
    const missing = places.flatMap((place) => placesToFetch(passageTo(place, departureMs), onHand, nowMs));
    const stays = places.map(({ lat, lng }) => ({ lat, lng, time: departureMs }));
    await Promise.all([
      fetchForecastsTogether([...new Set(missing)], { isLasting: true, waitForNew: true }),
      isInCycloneSeason(stays) && fetchCycloneAdvisories(),
    ]);
  },
  maxNewPlaces: MAX_NEW_PLACES,
});

/** The passage to a place, calculated like that of the route itself. */
function passageTo({ way }: Pick<ReachedHarbour, 'way'>, departureMs: number): Passage {
  return simulatePassage({ ...boatInput(Date.now()), legs: [way], departureMs });
}

/** The weather on the way to a place and during the stay. */
function weatherOf(place: ReachedHarbour, departureMs: number): ShelterWeather {
  const nowMs = Date.now();
  const { onHand, limits } = boatInput(nowMs);
  const passage = passageTo(place, departureMs);
  const { arrivalMs } = passage;
  const waypoints = place.way.map((point) => ({ ...point, name: '' }));
  const { alerts, unknown, isTooEarly } = weatherToMeet({ passage, waypoints, limits, nowMs });
  const hours = hourlyWeather(onHand, place, startOfHour(arrivalMs), STAY_HOURS + 1);
  return {
    arrivalMs,
    worstAlert: alerts[0] ?? null,
    isWayKnown: unknown.length === 0 && !isTooEarly,
    isSeaAloneUnknown:
      !isTooEarly && unknown.flatMap(({ missingParts }) => missingParts).every((part) => part === 'sea'),
    cyclone: cycloneRiskAt(place, passage, nowMs),
    hours,
  };
}

/** The cyclone that threatens a place during the stay, or on the way there. For a boat that lies in a cone already only the stay counts. */
export function cycloneRiskAt(
  { lat, lng }: LatLng,
  { legs, arrivalMs }: Passage,
  nowMs: number,
): CycloneRisk | null {
  const advisories = useCycloneAdvisories.getState();
  const way = legs.flatMap(({ sailed }) => sailed);
  const stay = [arrivalMs, arrivalMs + STAY_HOURS * HOUR_MS].map((time) => ({ lat, lng, time }));
  const isInCone = cycloneRiskOn(way.slice(0, 1), advisories, nowMs)?.reason === 'cyclone';
  return cycloneRiskOn(isInCone ? stay : [...way, ...stay], advisories, nowMs);
}
