import { useDeferredValue, useEffect, useMemo } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { useLandReady } from '../../geo/land/useLandReady';
import { useStoredWeather } from '../../weather/at/storedWeather';
import { useLoadedWeatherForWarnings } from '../../weather/at/useWeatherAt';
import { fetchCycloneAdvisories, isInCycloneSeason } from '../../weather/cyclones/cycloneAdvisories';
import { isOfClimate, wayOf } from '../isochroneResult';
import { useChangesSinceRun } from '../panel/useChangesSinceRun';
import { useDeparturePlanner } from '../planner/useDeparturePlanner';
import type { Change } from '../runInputs';
import { OBJECTIVE_WEIGHTS, type RoutingObjective } from '../scores';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { type ComparedDepartures, comparedDepartures } from './comparedDepartures';
import { type DepartureWithEnsemble, withEnsembleOfRun } from './departureConfidence';
import { hasPassed, passesAtMs } from './departureTimes';
import { rejudged, shownScore } from './judgedDeparture';
import { useJudgingNow } from './useJudgingNow';
import { ensembleOnBoard, inWeatherOnBoard } from './weatherOnBoard';

/** The result of `useDeparturesNow`. */
export interface DeparturesNow extends ComparedDepartures {
  /** Whether the routes of more departures are being computed, or the stored ones can't be judged yet. */
  isSearching: boolean;
  /** What has changed since the last routing run. */
  runChanges: Change[];
  /** What has changed since the departures of the planner were compared. */
  planChanges: Change[];
}

/**
 * All computed departures of the active route, from the last routing run and from the departure planner, with
 * verdicts that are up to date.
 */
export function useDeparturesNow(): DeparturesNow {
  const run = useIsochroneRouting((s) => s.result);
  const plan = useDeparturePlanner((s) => s.plan);
  const isRunning = useIsochroneRouting((s) => s.status === 'fetching_weather' || s.status === 'computing');
  const isPlanning = useDeparturePlanner((s) => s.status === 'computing');
  const judging = useJudgingNow(HOUR_MS);
  // Until then nobody can tell whether stored departures are for this route.
  const isLandReady = useLandReady();
  const isWeatherRead = useStoredWeather((s) => s.isRead);
  const isReady = isLandReady && isWeatherRead;
  const onHand = useDeferredValue(useLoadedWeatherForWarnings()); // forecasts arrive in bursts
  const now = useNow(60_000);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `now` repeats the request when the advisories are stale
  useEffect(() => {
    const windows = [...(run?.departureWindows ?? []), ...(plan?.entries ?? [])];
    if (windows.some(({ route }) => route && isInCycloneSeason(wayOf(route)))) void fetchCycloneAdvisories();
  }, [run, plan, now]);
  const runChanges = useChangesSinceRun(run);
  const planChanges = useChangesSinceRun(plan);
  const [isRunChanged, isPlanChanged] = [runChanges.length > 0, planChanges.length > 0];
  // `comparedDepartures` gets the time at which the last departure passed, in place of `now`: it has the same result, but
  // isn't called every minute, so that the chart isn't redrawn needlessly.
  const passedAtMs = [...(run?.departureWindows ?? []), ...(plan?.entries ?? [])]
    .filter((window) => hasPassed(window, now))
    .map(passesAtMs);
  const lastPassedAtMs = Math.max(0, ...passedAtMs);
  const compared = useMemo(() => {
    const judged = <Window extends DepartureWithEnsemble>(
      windows: readonly Window[],
      objective: RoutingObjective,
      { madeAtMs, ...criteria }: { madeAtMs: number; isClimate: boolean; isChanged: boolean },
    ) =>
      windows.map((window) => {
        const { coveredShare, score } = window;
        if (!window.route) return window;
        const limits = coveredShare === undefined ? judging.never : null;
        const isWait = window.verdict === 'WAIT';
        const reread = isWait ? window.route : inWeatherOnBoard(window.route, onHand, limits);
        const isDated = reread.weatherMadeAtMs !== undefined; // not in stored results of earlier versions
        const route = isDated ? reread : { ...reread, weatherMadeAtMs: madeAtMs };
        const ensemble = ensembleOnBoard(window.ensemble, window.route, onHand);
        const inWeather = isWait
          ? window
          : rejudged({ ...window, route, ensemble }, { ...judging, ...criteria });
        const isOpen = !isWeatherRead && inWeather.verdict === 'GO';
        const now = isOpen ? { ...inWeather, verdict: 'CHECKING' as const } : inWeather;
        return score > 0 ? { ...now, score: shownScore(route, coveredShare ?? 1, objective, judging) } : now;
      });
    const ofRun = run && {
      windows: judged(withEnsembleOfRun(run, run.departureWindows ?? []), run.config.objective, {
        isClimate: isOfClimate(run),
        madeAtMs: run.forecastAt ?? run.computedAt,
        isChanged: isRunChanged,
      }),
      computedAt: run.computedAt,
      forecastAt: run.forecastAt,
      objective: run.config.objective,
      weights:
        run.paretoFront[run.windowsParetoIndex ?? -1]?.weights ?? OBJECTIVE_WEIGHTS[run.config.objective],
      recommends: isReady && !isRunChanged && !isOfClimate(run) && (run.departureWindows ?? []).length > 0,
    };
    const ofPlan = plan && {
      ...plan,
      windows: judged(
        run && !isRunChanged ? withEnsembleOfRun(run, plan.entries) : plan.entries,
        plan.objective,
        {
          isClimate: plan.isClimate,
          madeAtMs: plan.forecastAt ?? plan.computedAt,
          isChanged: isPlanChanged,
        },
      ),
      recommends: isReady && !isPlanChanged && !plan.isClimate && plan.entries.length > 0,
    };
    return comparedDepartures(ofRun, ofPlan, lastPassedAtMs);
  }, [run, plan, onHand, judging, isRunChanged, isPlanChanged, lastPassedAtMs, isReady, isWeatherRead]);
  return { ...compared, isSearching: isRunning || isPlanning || !isReady, runChanges, planChanges };
}
