import { askToNotify, mayNotify, notify } from '../../core/alarm/notify';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { subscribeOnlineStatus } from '../../core/net/useOfflineStatus';
import { useBoat } from '../../core/session/useBoat';
import { useSafeLegs } from '../../planning/passage/useSafeLegs';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { askForWay, useWayForecast } from '../../routing/passage/forecastOnTheWay';
import { passageToReckon } from '../../routing/passage/passageToReckon';
import { reckonPassage } from '../../routing/passage/reckonPassage';
import { boatOnPassage, remainingPassage } from '../../routing/passage/remainingPassage';
import { useAlertThresholds } from '../alertThresholds';
import type { WeatherOnHand } from '../at/weatherAt';
import { useGribStack } from '../grib/files/useGribStack';
import { weatherToMeet } from './routeDanger';
import { changesSince, dangersToTell, stillStands } from './routeWatch';
import { watch } from './texts';
import { isWatchWanted, type RouteFindings, toldDangers, useRouteWatch, WATCH_OFF } from './useRouteWatch';
import { useShelterConfig } from './useShelterConfig';
import { alertText, changeText } from './watchTexts';

const periodMs = () => useShelterConfig.getState().config.alertPollMinutes * 60_000;
/** Where no new forecast came, it looks again soon: the network may be back. */
const AGAIN_MS = 2 * 60_000;
/** Polled against the clock, since a timer stands still while the computer sleeps. */
const LOOK_EVERY_MS = 10_000;

/** After a restart at sea the first fix takes a moment: until then the passage would begin in harbour again. */
const FIRST_FIX_MS = 10_000;

let newest = 0;
let fixAwaitedUntil = 0;
let nextCheckAt = 0;
let lastOnHand: WeatherOnHand | null = null;

/** The active route's passage as it lies before the boat. */
function passageAhead(nowMs: number) {
  const toReckon = passageToReckon(nowMs);
  if (!toReckon) return null;
  const ahead = remainingPassage(toReckon, boatOnPassage(useBoat.getState(), nowMs), nowMs);
  return { ...ahead, onHand: toReckon.onHand, passage: reckonPassage(ahead.toReckon) };
}

async function checkRoute() {
  if (!useBoat.getState().position && Date.now() < fixAwaitedUntil) {
    nextCheckAt = fixAwaitedUntil;
    return;
  }
  const check = ++newest;
  nextCheckAt = Date.now() + periodMs();
  const planned = passageAhead(Date.now());
  if (!planned) {
    useRouteWatch.setState({ isChecking: false, found: null });
    return;
  }
  useRouteWatch.setState({ isChecking: true });
  lastOnHand ??= planned.onHand;
  await askForWay(planned.passage, planned.onHand, Date.now());
  const nowMs = Date.now();
  const ahead = check === newest && passageAhead(nowMs);
  if (!ahead) return;
  const { passage, firstLeg, isUnderWay, onHand } = ahead;
  const waypoints = activePassage(useUserRoutes.getState())?.waypoints ?? [];
  const limits = useAlertThresholds.getState().thresholds;
  const met = weatherToMeet({ passage, firstLeg, waypoints, limits, nowMs });
  const stay = (useRouteWatch.getState().found?.changes ?? []).filter((old) =>
    stillStands(old, onHand, nowMs),
  );
  const changes = changesSince(lastOnHand, passage, firstLeg);
  lastOnHand = onHand;
  if (useWayForecast.getState().hasFailed) nextCheckAt = nowMs + AGAIN_MS;
  const [place] = passage.moments;
  if (!place) return;
  const found = {
    ...{ ...met, changes: [...changes, ...stay] },
    ...{ place: { lat: place.lat, lng: place.lng }, passage, firstLeg, isUnderWay, checkedAt: nowMs },
  };
  useRouteWatch.setState({ isChecking: false, found });
  tell({ ...found, changes });
}

function tell({ alerts, changes, checkedAt }: RouteFindings) {
  if (!mayNotify()) return;
  const { news, told } = dangersToTell(alerts, toldDangers.read(), checkedAt);
  toldDangers.write(told);
  const t = textsIn(contentLanguage());
  const worse = changes.filter(({ severity }) => severity === 'danger');
  const lines = [
    ...news.map((alert) => alertText(alert, t)),
    ...worse.map((change) => changeText(change, t)),
  ];
  if (lines.length === 0) return;
  notify({ title: t(watch.notification), body: lines.join('\n'), tag: 'weather-alert', stays: false });
}

/** Whoever allows it only after the first check still hears of what that has found. */
export async function askToNotifyOfDanger(): Promise<void> {
  if (!(await askToNotify())) return;
  useRouteWatch.setState({ isHeard: true });
  const { found } = useRouteWatch.getState();
  if (found) tell(found);
}

let end: (() => void) | null = null;

/**
 * Checks the active route's passage at once, every quarter of an hour or as the sailor says, and whenever it, the limits, the forecast file or the network
 * change. It resumes after a restart, until it is stopped.
 */
export function startRouteWeatherMonitor({ isRestart = false } = {}): void {
  stopRouteWeatherMonitor();
  fixAwaitedUntil = isRestart ? Date.now() + FIRST_FIX_MS : 0;
  isWatchWanted.write(true);
  useRouteWatch.setState({ isRunning: true, isHeard: mayNotify() });
  const timer = setInterval(() => Date.now() >= nextCheckAt && void checkRoute(), LOOK_EVERY_MS);
  let { routes, activeRouteId } = useUserRoutes.getState();
  const follow = () => {
    const now = useUserRoutes.getState();
    if (now.routes === routes && now.activeRouteId === activeRouteId) return;
    ({ routes, activeRouteId } = now);
    useRouteWatch.setState({ found: null }); // what was found speaks of other waypoints
    void checkRoute();
  };
  const unsubscribe = [
    useUserRoutes.subscribe(follow),
    useBoat.subscribe((now, before) => now.position && !before.position && void checkRoute()),
    useSafeLegs.subscribe((now, before) => now.safeLegs !== before.safeLegs && void checkRoute()),
    useAlertThresholds.subscribe(() => void checkRoute()),
    useShelterConfig.subscribe(() => {
      nextCheckAt = Math.min(nextCheckAt, Date.now() + periodMs());
    }),
    useGribStack.subscribe((now, before) => now.gribFile !== before.gribFile && void checkRoute()),
    subscribeOnlineStatus((online) => online && void checkRoute()),
  ];
  end = () => {
    clearInterval(timer);
    for (const leave of unsubscribe) leave();
  };
  void checkRoute();
}

export function stopRouteWeatherMonitor(): void {
  newest++;
  end?.();
  end = null;
  lastOnHand = null;
  isWatchWanted.remove();
  useRouteWatch.setState(WATCH_OFF);
}
