import type { LatLng } from '../../../common/sphere';
import { askToNotify, mayNotify, notify } from '../../core/alarm/notify';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { trueUntil } from '../../core/net/ask';
import { fetchForecastsTogether } from '../../core/net/pointForecast';
import { subscribeOnlineStatus } from '../../core/net/useOfflineStatus';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../alertThresholds';
import { fileKnows, type Known } from '../at/weatherAt';
import { weatherOnHand } from '../at/weatherOnHand';
import { useGribStack } from '../grib/files/useGribStack';
import { dangersToTell, type RouteWeatherAlert, routeAlertPointKey, watchWaypoints } from './routeWatch';
import { watch } from './texts';
import { isWatchWanted, useRouteWatch, WATCH_OFF } from './useRouteWatch';

const PERIOD_MS = 30 * 60_000;
/** Where no new forecast came, it looks again soon: the network may be back. */
const AGAIN_MS = 2 * 60_000;
/** Polled against the clock, since a timer stands still while the computer sleeps. */
const LOOK_EVERY_MS = 30_000;

const watchedRoute = (): readonly LatLng[] => activePassage(useUserRoutes.getState())?.waypoints ?? [];

/** A forecast file counts for every hour that it holds. */
const isNew = ({ source, fetchedAt }: Known<unknown>, nowMs: number) =>
  source === 'file' || (fetchedAt !== null && nowMs < trueUntil('openMeteo', fetchedAt));

let newest = 0;
let nextCheckAt = 0;

async function checkRoute() {
  const check = ++newest;
  nextCheckAt = Date.now() + PERIOD_MS;
  const waypoints = watchedRoute();
  const keys = waypoints.map(routeAlertPointKey);
  useRouteWatch.setState(({ points }) => {
    const known = points.filter(({ key }) => keys.includes(key));
    return { isChecking: keys.some((key) => known.every((point) => point.key !== key)), points: known };
  });
  const file = useGribStack.getState().gribFile;
  const beyondFile = waypoints.filter((at) => !fileKnows(file, at, Date.now(), ['wind', 'pressure']));
  await fetchForecastsTogether(beyondFile, { hasTime: true });
  if (check !== newest) return;
  const nowMs = Date.now();
  const { points: before } = useRouteWatch.getState();
  const limits = useAlertThresholds.getState().thresholds;
  const points = watchWaypoints(waypoints, before, weatherOnHand(), limits, isNew, nowMs);
  if (points.some(({ checkedAt }) => checkedAt !== nowMs)) nextCheckAt = nowMs + AGAIN_MS;
  useRouteWatch.setState({ isChecking: false, points, checkedAt: nowMs });
  notifyRouteDangerAlerts(dangersToTell(points, before));
}

function notifyRouteDangerAlerts(dangers: readonly RouteWeatherAlert[]) {
  if (dangers.length === 0) return;
  const t = textsIn(contentLanguage());
  const body = dangers.map(({ message }) => t(message.text, message.values)).join('\n');
  notify({ title: t(watch.notification), body, tag: 'weather-alert', stays: false });
}

/** Whoever allows it only after the first check still hears of what that has found. */
export async function askToNotifyOfDanger(): Promise<void> {
  if (!(await askToNotify())) return;
  useRouteWatch.setState({ isHeard: true });
  notifyRouteDangerAlerts(dangersToTell(useRouteWatch.getState().points, []));
}

let end: (() => void) | null = null;

/**
 * Checks the active route at once, every half hour, and whenever it, the limits, the forecast file or the network
 * change. It resumes after a restart, until it is stopped.
 */
export function startRouteWeatherMonitor(): void {
  stopRouteWeatherMonitor();
  isWatchWanted.write(true);
  useRouteWatch.setState({ isRunning: true, isHeard: mayNotify() });
  const placesOf = () => watchedRoute().map(routeAlertPointKey).join(' ');
  let places = placesOf();
  const follow = () => {
    if (places === placesOf()) return;
    places = placesOf();
    void checkRoute();
  };
  const timer = setInterval(() => Date.now() >= nextCheckAt && void checkRoute(), LOOK_EVERY_MS);
  const unsubscribe = [
    useUserRoutes.subscribe(follow),
    useAlertThresholds.subscribe(checkRoute),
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
  isWatchWanted.remove();
  useRouteWatch.setState(WATCH_OFF);
}
