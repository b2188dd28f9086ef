import { haversineNm, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { onChangeOf } from '../../core/kit/reportFaults';
import { type Boat, useBoat } from '../../core/session/useBoat';
import { landOnRoute, useLandLegs } from '../../planning/passage/useLandLegs';
import { useSafeLegs } from '../../planning/passage/useSafeLegs';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { forecastEndMs } from '../../routing/passage/forecastOnTheWay';
import type { PassageJudging } from '../../routing/passage/judgedPassage';
import { passageToReckon } from '../../routing/passage/passageToReckon';
import { type Passage, reckonPassage } from '../../routing/passage/reckonPassage';
import {
  boatOnPassage,
  type RemainingPassage,
  remainingPassage,
} from '../../routing/passage/remainingPassage';
import { useIsochroneRouting } from '../../routing/useIsochroneRouting';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { everyHour, type WeatherOnHand } from '../../weather/at/weatherAt';
import { weatherToMeet } from '../danger/routeDanger';
import { isStillForecast, worsenedSince } from '../danger/routeWatch';
import type { RouteFindings } from '../danger/useRouteWatch';
import { hasArrived } from './checkCoverage';
import { forecastConfidence } from './forecastConfidence';
import {
  alertsOnTheWay,
  detectAnchorageExposure,
  hoursOnTheWay,
  type PredictiveAlert,
} from './predictiveAlerts';
import { predictive } from './predictiveTexts';
import { windowsToLeave, windowsUnderWay } from './windowsToLeave';

export interface PassageAhead extends RemainingPassage {
  onHand: WeatherOnHand;
  passage: Passage;
}

/** The active route's passage as it lies before the boat. */
export function passageAhead(nowMs: number): PassageAhead | null {
  const toReckon = passageToReckon(nowMs);
  if (!toReckon) return null;
  const ahead = remainingPassage(toReckon, boatOnPassage(useBoat.getState(), nowMs), nowMs);
  return { ...ahead, onHand: toReckon.onHand, passage: reckonPassage(ahead.toReckon) };
}

/** A boat at anchor swings; one that drifts goes farther between two checks. */
const SWINGS_KN = 0.5;
const SWINGS_NM = 0.1;

/** Where the boat lies still; null while she moves, or nobody knows where she is. */
export function berthOf(boat: Boat, before: LatLng | null, nowMs: number): LatLng | null {
  const { position, speed } = boat;
  if (!position || !boatOnPassage(boat, nowMs)) return null;
  const hasStayed =
    before !== null && haversineNm(before.lat, before.lng, position.lat, position.lng) < SWINGS_NM;
  return hasStayed || (speed !== null && speed < SWINGS_KN) ? position : null;
}

const OFF_START_NM = 5;
const MAKES_WAY_KN = 2;

/** Her first miles: a route made at sea, as to a shelter, begins under her keel, and she doesn't wait for a window. */
function isLeaving(start: LatLng, nowMs: number): boolean {
  const boat = useBoat.getState();
  const at = boatOnPassage(boat, nowMs);
  return (
    at !== null &&
    (boat.speed ?? 0) >= MAKES_WAY_KN &&
    haversineNm(at.lat, at.lng, start.lat, start.lng) < OFF_START_NM
  );
}

/** What the last check leaves to the next one. */
export interface FormerCheck {
  findings: RouteFindings | null;
  onHand: WeatherOnHand;
  /** The run of the forecast that the next one is compared with. */
  run: WeatherOnHand;
  runMs: number;
}

function landOnTheWay() {
  const waypoints = activePassage(useUserRoutes.getState())?.waypoints ?? [];
  return landOnRoute(waypoints, useLandLegs.getState().landOn, useSafeLegs.getState().safeLegs);
}

/** At the start the route's legs are still being checked for land, without which no departure is a GO. */
const LAND_CHECK_MS = 20_000;

/** Resolves when they are, or after a while. */
export function waitForLandCheck(): Promise<void> {
  if (!landOnTheWay().isChecking) return Promise.resolve();
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const timer = setTimeout(end, LAND_CHECK_MS);
    const stop = onChangeOf(useLandLegs, () => !landOnTheWay().isChecking && end());
  });
}

function judgingAt(nowMs: number): PassageJudging {
  return {
    nowMs,
    limits: useAlertThresholds.getState().thresholds,
    objective: useIsochroneRouting.getState().config.objective,
    land: landOnTheWay(),
  };
}

/** Everything that one check of the watch finds. Null where there is no way to look at. */
export async function checkPassageAhead(
  { toReckon, passage, firstLeg, isUnderWay, onHand }: PassageAhead,
  former: FormerCheck,
  berth: LatLng | null,
  nowMs: number,
  signal: AbortSignal,
): Promise<RouteFindings | null> {
  const [start] = passage.moments;
  if (!start) return null;
  const place = { lat: start.lat, lng: start.lng };
  const waypoints = activePassage(useUserRoutes.getState())?.waypoints ?? [];
  const judging = judgingAt(nowMs);
  const met = weatherToMeet({ passage, firstLeg, waypoints, limits: judging.limits, nowMs });
  const stay = (former.findings?.changes ?? []).filter((old) => isStillForecast(old, onHand, nowMs));
  const isSailing = !berth && (isUnderWay || isLeaving(place, nowMs));
  const hoursAt = (at: LatLng) => {
    const fromMs = Math.floor(nowMs / HOUR_MS) * HOUR_MS;
    return everyHour(onHand, at, fromMs, (forecastEndMs(nowMs) - fromMs) / HOUR_MS);
  };
  const onTheWay = hoursOnTheWay(passage, onHand).filter(({ timeMs }) => timeMs < forecastEndMs(nowMs));
  const ahead = onTheWay.filter(({ timeMs }) => timeMs >= passage.departureMs);
  const confidence = forecastConfidence(former.run, onHand, place, nowMs);
  const exposure = berth && detectAnchorageExposure(hoursAt(berth), berth, judging.limits);
  // Whoever leaves in a month isn't told of tonight, and who has arrived isn't sent away.
  const hoursToLeave = met.isTooEarly || hasArrived({ isUnderWay, passage }) ? [] : hoursAt(place);
  const windows = isSailing
    ? windowsUnderWay(passage, ahead, judging)
    : await windowsToLeave({ hours: hoursToLeave, toReckon, judging, signal });
  const divergence: PredictiveAlert | null =
    confidence?.trend === 'diverging'
      ? {
          ...place,
          timeMs: nowMs,
          type: 'model_divergence',
          severity: 'warning',
          message: predictive.divergence,
          values: { score: confidence.score },
        }
      : null;
  const announced = [exposure, ...alertsOnTheWay(onTheWay, passage.departureMs), divergence];
  return {
    ...met,
    changes: [...worsenedSince(former.onHand, passage, firstLeg), ...stay],
    place,
    passage,
    firstLeg,
    isUnderWay,
    isSailing,
    windows,
    checkedAt: nowMs,
    predictiveAlerts: announced.filter((alert) => alert !== null),
    confidence: confidence ?? former.findings?.confidence ?? null,
  };
}
