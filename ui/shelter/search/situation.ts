import type { LatLng } from '../../../common/sphere';
import { type RouteForecastAlert, weatherToMeet } from '../../ahead/danger/routeDanger';
import { dangersAhead, useRouteWatch } from '../../ahead/danger/useRouteWatch';
import { fetchForecastsTogether } from '../../core/net/pointForecast';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { passageToReckon } from '../../routing/passage/passageToReckon';
import { reckonPassage } from '../../routing/passage/reckonPassage';
import { everyHour } from '../../weather/at/weatherAt';
import { fullHour, NIGHT_HOURS } from '../protection/protection';
import { MOST_NEW_PLACES } from '../protection/terrain';
import type { ShelterQuestion } from './findShelters';
import { lineToDanger, type ReachedHarbour, type ShelterWeather } from './shelters';

/** The worst that lies ahead, and from where shelter is to be found. */
export interface Situation {
  from: LatLng;
  alert: RouteForecastAlert;
  question(): Omit<ShelterQuestion, 'config'>;
}

/** A computer without a receiver guesses by its network, often countries off. */
const COARSEST_M = 5000;

/** What the watch over the route knows of; null while it knows of no danger that the boat will meet. */
export function dangerOnRoute(nowMs: number): Situation | null {
  const { found } = useRouteWatch.getState();
  // Until the next check: the worst hour of a gale can be over, and the gale not.
  const [alert] = found ? dangersAhead(found, found.checkedAt) : [];
  if (!found || !alert) return null;
  const { passage, isUnderWay, place } = found;
  const from = (isUnderWay && positionNow(useBoat.getState(), nowMs, COARSEST_M)) || place;
  const departureMs = isUnderWay ? nowMs : passage.departureMs;
  return {
    from,
    alert,
    question: () => ({
      line: lineToDanger(from, passage.moments, alert, nowMs),
      departureMs,
      weatherOf: (place) => weatherOf(place, departureMs),
      fetchForecasts: (places) => fetchForecastsTogether(places, { isLasting: true, waitForNew: true }),
      mostNew: MOST_NEW_PLACES,
    }),
  };
}

/** Her way there and her stay, reckoned as the route itself is. */
function weatherOf({ lat, lng, way }: ReachedHarbour, departureMs: number): ShelterWeather | null {
  const nowMs = Date.now();
  const toReckon = passageToReckon(nowMs);
  if (!toReckon) return null;
  const passage = reckonPassage({ ...toReckon, legs: [way], departureMs });
  const { arrivalMs } = passage;
  const waypoints = way.map((point) => ({ ...point, name: '' }));
  const { alerts, unknown, isTooEarly } = weatherToMeet({
    passage,
    firstLeg: 0,
    waypoints,
    limits: toReckon.limits,
    nowMs,
  });
  const hours = everyHour(toReckon.onHand, { lat, lng }, fullHour(arrivalMs), NIGHT_HOURS + 1);
  return { arrivalMs, met: alerts[0] ?? null, isWayKnown: unknown.length === 0 && !isTooEarly, hours };
}
