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
import { lastKnownPlace, passageWithoutFix } from './passageWithoutFix';
import { generate, scheduleInWeather, shownSchedule, useWatches } from './useWatches';
import { fitOf } from './watchSchedules';

const NO_WAYPOINTS: CalculatedRoute['waypoints'] = [];

/** The rest of the passage, reckoned without a present position. Null if that is known, and in a demonstration. */
function usePassageWithoutFix(isPlaceKnown: boolean) {
  const isNeeded = useBoat((boat) => !isPlaceKnown && !boat.isSimulated);
  const passageInput = usePassageInput();
  const lastKnown = useReckoning(useShallow((s) => lastKnownPlace(s.reckoned, Date.now())));
  const { plan } = usePassagePlan();
  const now = useNow(10 * 60_000);
  return useMemo(() => {
    const withoutFix =
      isNeeded && passageInput && passageWithoutFix(passageInput, lastKnown, plan.departureMs, now);
    return withoutFix ? { ...withoutFix, passage: simulatePassage(withoutFix.passageInput) } : null;
  }, [isNeeded, passageInput, lastKnown, plan.departureMs, now]);
}

/**
 * What the panel needs: the active route's passage, from the boat on once it is under way, and the shown schedule with
 * the newest forecast, if it still fits that passage.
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
  const shown = useMemo(() => shownSchedule(watches), [watches]);
  const fit =
    shown && fitOf(shown, { madeFor, nowMs, isUnderWay: isPlaceKnown || isUnderWay ? isUnderWay : null });
  const schedule = useMemo(
    () => shown && scheduleInWeather(shown, fit === 'fits' ? parts : null),
    [shown, fit, parts],
  );
  const onGenerate = () => {
    if (!passage) return;
    const { departureMs, arrivalMs, moments } = passage;
    generate(madeFor, { departureMs, arrivalMs, moments, parts });
  };
  return { passage, isUnderWay, withoutFix, isLoading, schedule, fit, onGenerate };
}

export type WatchedPassageNow = ReturnType<typeof useWatchedPassage>;
