import { useMemo } from 'react';
import { useNow } from '../../core/kit/useNow';
import { useBoat } from '../../core/session/useBoat';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { activePassage, activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { boatOnPassage } from '../../routing/passage/remainingPassage';
import { useForecastOnTheWay, usePassageAhead } from '../../routing/passage/usePassage';
import { buildPassageTimeline } from '../../routing/timeline/passageTimeline';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { generate, scheduleInWeather, shownSchedule, useWatches } from './useWatches';
import { fitOf } from './watchSchedules';

const NOWHERE: CalculatedRoute['waypoints'] = [];

/** The active route's passage, from the boat once she is under way, and the schedule that is shown in its weather. */
export function useWatchedPassage() {
  const watches = useWatches();
  const ahead = usePassageAhead();
  const passage = ahead?.passage ?? null;
  const isUnderWay = ahead?.isUnderWay ?? false;
  const { isLoading } = useForecastOnTheWay(passage);
  const isPlaceKnown = useBoat((boat) => boatOnPassage(boat, Date.now()) !== null);
  const nowMs = useNow(60_000);
  const limits = useAlertThresholds((s) => s.thresholds);
  const route = useUserRoutes(activeRoute);
  const { plan } = usePassagePlan();
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints) ?? NOWHERE;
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
  const fit = shown && fitOf(shown, { madeFor, nowMs, isUnderWay: isPlaceKnown ? isUnderWay : null });
  const schedule = useMemo(
    () => shown && scheduleInWeather(shown, fit === 'fits' ? parts : null),
    [shown, fit, parts],
  );
  const onGenerate = () => {
    if (!passage) return;
    const { departureMs, arrivalMs, moments } = passage;
    generate(madeFor, { departureMs, arrivalMs, moments, parts });
  };
  return { passage, isUnderWay, isLoading, schedule, fit, onGenerate };
}

export type WatchedPassageNow = ReturnType<typeof useWatchedPassage>;
