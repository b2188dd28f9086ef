import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useNow } from '../../core/kit/useNow';
import { useBoat } from '../../core/session/useBoat';
import { useReckoning } from '../../course/reckoning/useReckoning';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { activePassage, activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { boatOnPassage } from '../../routing/passage/remainingPassage';
import { simulatePassage } from '../../routing/passage/simulatePassage';
import { useForecastOnTheWay, usePassageAhead, usePassageInput } from '../../routing/passage/usePassage';
import { buildPassageTimeline } from '../../routing/timeline/passageTimeline';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { passageWithoutFix, reckonedPlaceOf } from './passageWithoutFix';
import { generate, scheduleInWeather, shownSchedule, useWatches } from './useWatches';
import { fitOf } from './watchSchedules';

const NO_WAYPOINTS: CalculatedRoute['waypoints'] = [];

/** The remaining passage while the boat's position is unknown. Null while it is known, and in a simulation. */
function usePassageWithoutFix(isPlaceKnown: boolean) {
  const isNeeded = useBoat((boat) => !isPlaceKnown && !boat.isSimulated);
  const passageInput = usePassageInput();
  const reckonedPlace = useReckoning(useShallow((s) => reckonedPlaceOf(s.reckoned, Date.now())));
  const { plan } = usePassagePlan();
  const now = useNow(10 * 60_000);
  return useMemo(() => {
    const withoutFix =
      isNeeded && passageInput && passageWithoutFix(passageInput, reckonedPlace, plan.departureMs, now);
    return withoutFix ? { ...withoutFix, passage: simulatePassage(withoutFix.passageInput) } : null;
  }, [isNeeded, passageInput, reckonedPlace, plan.departureMs, now]);
}

/**
 * Data for the panel of watch schedules: the active route's passage, which begins at the boat once she is under way, and
 * the watch schedule. If the schedule still fits the passage, each watch in it has the newest forecast.
 */
export function useWatchedPassage() {
  const watches = useWatches();
  const passageAhead = usePassageAhead();
  const isPlaceKnown = useBoat((boat) => boatOnPassage(boat, Date.now()) !== null);
  const withoutFix = usePassageWithoutFix(isPlaceKnown);
  const ahead = withoutFix ?? passageAhead;
  const passage = ahead?.passage ?? null;
  const { isLoading } = useForecastOnTheWay(passage);
  const nowMs = useNow(60_000);
  const isUnderWay = passageAhead?.isUnderWay || typeof withoutFix?.fixMs === 'number';
  const limits = useAlertThresholds((s) => s.thresholds);
  const route = useUserRoutes(activeRoute);
  const { plan } = usePassagePlan();
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints) ?? NO_WAYPOINTS;
  const madeFor = {
    routeId: route?.id ?? '',
    routeName: route?.name || 'Route',
    way: waypoints.map(({ lat, lng }) => `${lat.toFixed(3)},${lng.toFixed(3)}`).join(' '),
    plannedMs: plan.departureMs,
  };
  const parts = useMemo(
    () =>
      ahead
        ? buildPassageTimeline(ahead.passage, waypoints.slice(ahead.firstLeg), limits, Date.now()).parts
        : [],
    [ahead, waypoints, limits],
  );
  const plannedSchedule = useMemo(() => shownSchedule(watches), [watches]);
  const isUnderWayIfKnown = isPlaceKnown || isUnderWay ? isUnderWay : null;
  const fit = plannedSchedule && fitOf(plannedSchedule, { madeFor, nowMs, isUnderWay: isUnderWayIfKnown });
  const schedule = useMemo(
    () => plannedSchedule && scheduleInWeather(plannedSchedule, fit === 'fits' ? parts : null),
    [plannedSchedule, fit, parts],
  );
  const onGenerate = () => {
    if (!passage) return;
    const { departureMs, arrivalMs, moments } = passage;
    generate(madeFor, { departureMs, arrivalMs, moments, parts });
  };
  return { passage, isUnderWay, withoutFix, isLoading, schedule, fit, onGenerate };
}

export type WatchedPassageNow = ReturnType<typeof useWatchedPassage>;
