import { HOUR_MS } from '../../../common/utcTime';
import { hasBecomeWorse, isSameWeather } from '../../ahead/danger/routeWatch';
import { onRouteCheck } from '../../ahead/danger/useRouteWatch';
import { useShelterConfig } from '../../ahead/danger/useShelterConfig';
import { onChangeOf } from '../../core/kit/reportFaults';
import { setOverlay } from '../../core/session/overlays';
import { useBoat } from '../../core/session/useBoat';
import { useSimulatedSignalK } from '../../onboard/simulation/useSimulatedSignalK';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { type Demonstration, demonstratedDanger } from './demonstration';
import { findShelters } from './findShelters';
import { isShelterRoute } from './shelterRoute';
import { dangerZone, isSearchDue, type LastSearch, type ShelterCandidate } from './shelters';
import { dangerOnRoute, type Situation } from './situation';
import { NO_DANGER, useShelterSearch } from './useShelterSearch';

/** Several things change together: another route, its forecast, the boat's first position. */
const DELAY_MS = 2000;
/** The same shelters look different in new weather. */
const AGAIN_MS = HOUR_MS;

/** Along a coast each search finds other anchorages, and the terrain of one costs as much as the forecast of 180 places. */
const TERRAIN_EVERY_MS = 12 * HOUR_MS;
let terrainAskedAt = Number.NEGATIVE_INFINITY;

let last: LastSearch | null = null;
let timer: ReturnType<typeof setTimeout> | undefined;
let running = new AbortController();
let demonstrationStartedAt = 0;

const situationAt = (nowMs: number): Situation | Demonstration | null =>
  demonstratedDanger(demonstrationStartedAt, nowMs) ?? dangerOnRoute(nowMs);

function stop() {
  clearTimeout(timer);
  timer = undefined;
  running.abort();
  last = null;
}

/** The one that she is on her way to, else the best. */
function firstChoice(candidates: readonly ShelterCandidate[]): string | null {
  const route = activeRoute(useUserRoutes.getState());
  const chosen = candidates.find((candidate) => isShelterRoute(route, candidate)) ?? candidates[0];
  return chosen?.id ?? null;
}

async function search({ isWanted = false } = {}) {
  timer = undefined;
  const nowMs = Date.now();
  const situation = situationAt(nowMs);
  if (!situation) return;
  const { from, alert } = situation;
  last = { from, alert, atMs: nowMs };
  running.abort();
  running = new AbortController();
  const { signal } = running;
  const question = situation.question();
  const { config } = useShelterConfig.getState();
  useShelterSearch.setState({
    status: 'searching',
    danger: dangerZone(alert, question.line),
    demonstration: 'route' in situation ? situation.route : null,
  });
  const tell = (candidates: readonly ShelterCandidate[], corridorNm: number) =>
    useShelterSearch.setState(({ selectedId }) => ({
      candidates,
      corridorNm,
      selectedId: candidates.some(({ id }) => id === selectedId) ? selectedId : firstChoice(candidates),
    }));
  try {
    const mayAsk = isWanted || Math.abs(nowMs - terrainAskedAt) >= TERRAIN_EVERY_MS;
    const mostNew = mayAsk ? question.mostNew : 0;
    const onNewTerrain = () => {
      terrainAskedAt = nowMs;
    };
    await findShelters({ ...question, config, mostNew, onNewTerrain }, tell, signal);
    if (!signal.aborted) useShelterSearch.setState({ status: 'ready' });
  } catch (error) {
    if (signal.aborted) return;
    useShelterSearch.setState({ status: 'error' });
    reportError(error);
  }
}

/** Has shelter searched soon, if a search would find something else than the last one. */
function look() {
  const nowMs = Date.now();
  const situation = situationAt(nowMs);
  if (!situation) {
    stop();
    if (useShelterSearch.getState().danger) useShelterSearch.setState(NO_DANGER);
    return;
  }
  const { from, alert } = situation;
  const { isDismissed, danger } = useShelterSearch.getState();
  // The same gale has another worst hour in each forecast.
  const isKnown = danger && isSameWeather(danger.alert, alert) && !hasBecomeWorse(alert, danger.alert);
  if (isDismissed && isKnown) return;
  if (timer !== undefined || !isSearchDue(last, from, alert, nowMs, AGAIN_MS)) return;
  useShelterSearch.setState({ isDismissed: false });
  timer = setTimeout(() => void search(), DELAY_MS);
}

/** Searches anew, whatever was found or put away before. */
export function refreshShelters() {
  stop();
  useShelterSearch.setState({ isDismissed: false });
  void search({ isWanted: true });
}

/** Puts the danger and its shelters away, until another danger comes. */
export function dismissShelters() {
  stop();
  useShelterSearch.setState({ status: 'idle', candidates: [], selectedId: null, isDismissed: true });
  setOverlay('showShelterRoute', false);
}

/** Searches whenever the watch over the route sees danger ahead, and as the boat sails on. Returns the clean-up. */
export function followShelters(): () => void {
  const unfollow = [
    onRouteCheck(look),
    onChangeOf(useBoat, (now, before) => {
      if (now.newest !== before.newest) look();
    }),
    onChangeOf(useSimulatedSignalK, (now, before) => {
      if (now.scenario === before.scenario) return;
      demonstrationStartedAt = Date.now();
      stop();
      useShelterSearch.setState(NO_DANGER);
      look();
    }),
  ];
  look();
  return () => {
    for (const leave of unfollow) leave();
    stop();
    useShelterSearch.setState(NO_DANGER);
  };
}
