import { useEffect, useMemo } from 'react';
import { HOUR_MS } from '../../common/utcTime';
import { useRouteCheck } from '../ahead/danger/useRouteCheck';
import { heatwavesOnRoute, isPastHeatwaves } from '../climate/heatwaves/heatwaves';
import { useHeatwaveSnapshot } from '../climate/heatwaves/useHeatwaveSnapshot';
import { useText } from '../core/i18n/texts';
import { useNow } from '../core/kit/useNow';
import { SETTINGS_STORAGE_KEYS, typedNumber, useSetting } from '../core/settings/settings';
import { ensureClimatologyLoaded, useClimatology } from '../geo/climate/useClimatology';
import { type HarboursNearWay, useHarboursNearWay } from '../harbours/nearWay/useHarboursNearWay';
import { usePassagePlan } from '../planning/passage/usePassagePlan';
import type { CalculatedRoute } from '../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { useIsLeaving } from '../routing/passage/isLeaving';
import { pointsOfPassage } from '../routing/passage/pointsOfPassage';
import type { Passage } from '../routing/passage/simulatePassage';
import { useExpectedPassage } from '../routing/passage/useExpectedPassage';
import { useJudgedPassage } from '../routing/passage/useJudgedPassage';
import { usePassage, useWholePassageInput } from '../routing/passage/usePassage';
import { activePolar, usePolarSelection } from '../routing/polar/usePolarSelection';
import { oldestOf } from '../weather/at/weatherAt';
import type { BriefingFacts } from './plainBriefing';
import { refugesAhead } from './refugesAhead';
import { useSynopsis } from './useSynopsis';
import { UNDER_WAY } from './useWrittenBriefing';

/** `PassageBriefingPanel` adds the refuges with `useRefuges`, because their search can take minutes. */
const NO_REFUGES: never[] = [];

/** Gathers the facts about the active route's passage, which all forms of the briefing share, and their load state. */
export function useBriefing({ waypoints }: CalculatedRoute) {
  const route = useUserRoutes(activeRoute);
  const passage = usePassage();
  const judged = useJudgedPassage();
  const t = useText();
  const points = useMemo(
    () => (passage ? pointsOfPassage(passage, waypoints, t) : []),
    [passage, waypoints, t],
  );
  const { check, isLoading, hasFailed, retry } = useRouteCheck(passage, waypoints);
  const { plan } = usePassagePlan();
  const polar = usePolarSelection(activePolar);
  const climatology = useClimatology((s) => s.climatology);
  useEffect(() => void ensureClimatologyLoaded(), []);
  const now = useNow(60_000);
  const hasLeft = useIsLeaving() || passage?.isUnderWay === true;
  const isPast = !hasLeft && plan.departureMs !== null && plan.departureMs < now - HOUR_MS;
  const synopsis = useSynopsis(passage, route);
  const latestHeatwaves = useHeatwaveSnapshot();
  const snapshot = latestHeatwaves && !isPastHeatwaves(latestHeatwaves, now) ? latestHeatwaves : null;
  const heatwaves = useMemo(() => heatwavesOnRoute(snapshot, waypoints), [snapshot, waypoints]);
  const { speedKn } = plan;
  const facts = useMemo(
    (): BriefingFacts | null =>
      passage &&
      judged && {
        passage,
        judged,
        check,
        speedKn,
        polar,
        climatology,
        refuges: NO_REFUGES,
        isPast,
        synopsis,
        heatwaves,
      },
    [passage, judged, check, speedKn, polar, climatology, isPast, synopsis, heatwaves],
  );
  return {
    facts,
    route,
    waypoints,
    /** The places between which the passage's legs lead: under way the first is the boat. */
    points,
    isLoading,
    /** There is no verdict yet. */
    isChecking: judged?.verdict === 'CHECKING',
    hasFailed,
    retry,
    /** The departure, for the id of a language model's text. It stays the same while the boat is under way. */
    departureId: passage?.isUnderWay ? UNDER_WAY : `${plan.departureMs ?? 'now'}`,
    forecastAtMs: passage && oldestOf(passage.moments.flatMap(({ weather }) => [weather.wind, weather.sea])),
  };
}
export type Briefing = ReturnType<typeof useBriefing>;

export interface Refuges extends HarboursNearWay {
  /** The boat's position is unknown. The refuges are those ahead of her if she left as planned. */
  isExpected: boolean;
}

/** The harbours and anchorages near the rest of the active route. */
export function useRefuges(passage: Passage): Refuges {
  const expected = useExpectedPassage();
  // All legs are searched once: the search takes minutes, and the boat moves.
  const nearRoute = useHarboursNearWay(useWholePassageInput()?.legs ?? null);
  return useMemo(
    () => ({
      ...nearRoute,
      harbours: nearRoute.harbours && refugesAhead(nearRoute.harbours, expected ?? passage),
      isExpected: expected !== null,
    }),
    [nearRoute, passage, expected],
  );
}

const DEFAULT_FUEL_LPH = 3;
/** Fuel consumption in litres per hour. */
export const useFuelLph = () =>
  typedNumber(useSetting(SETTINGS_STORAGE_KEYS.fuelLph), 'L/h') ?? DEFAULT_FUEL_LPH;
