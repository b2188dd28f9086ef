import type { LatLng } from '../../../common/sphere';
import { askToNotify, notify } from '../../core/alarm/notify';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { trueUntil } from '../../core/net/ask';
import { fetchPointForecast } from '../../core/net/pointForecast';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../alertThresholds';
import { type Known, weatherAt } from '../at/weatherAt';
import { weatherOnHand } from '../at/weatherOnHand';
import { useGribStack } from '../grib/files/useGribStack';
import {
  dangersToTell,
  type RouteWeatherAlert,
  routeAlertPointKey,
  type WatchedPoint,
  watchWaypoints,
} from './routeWatch';
import { watch } from './texts';
import { useRouteWatch, WATCH_OFF } from './useRouteWatch';

const PERIOD_MS = 30 * 60_000;

const watchedRoute = (): readonly LatLng[] => activePassage(useUserRoutes.getState())?.waypoints ?? [];

/** A forecast file counts for every hour that it holds. */
const isNew = ({ source, fetchedAt }: Known<unknown>, nowMs: number) =>
  source === 'file' || (fetchedAt !== null && nowMs < trueUntil('openMeteo', fetchedAt));

const inFile = (at: LatLng) => {
  const { wind, pressure } = weatherAt({ ...weatherOnHand(), areas: [], points: [] }, at, Date.now());
  return wind !== null && pressure !== null;
};

let newest = 0;

async function checkRoute() {
  const check = ++newest;
  const waypoints = watchedRoute();
  const keys = waypoints.map(routeAlertPointKey);
  const ofRoute = ({ key }: WatchedPoint) => keys.includes(key);
  useRouteWatch.setState(({ points }) => ({ isChecking: true, points: points.filter(ofRoute) }));
  for (const waypoint of waypoints) {
    if (!inFile(waypoint)) await fetchPointForecast(waypoint.lat, waypoint.lng);
    if (check !== newest) return;
  }
  const nowMs = Date.now();
  const { points: before } = useRouteWatch.getState();
  const limits = useAlertThresholds.getState().thresholds;
  const points = watchWaypoints(waypoints, before, weatherOnHand(), limits, isNew, nowMs);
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
  if (await askToNotify()) notifyRouteDangerAlerts(dangersToTell(useRouteWatch.getState().points, []));
}

let end: (() => void) | null = null;

/** Checks the active route at once, every half hour, and whenever it, the limits or the forecast file change. */
export function startRouteWeatherMonitor(): void {
  stopRouteWeatherMonitor();
  useRouteWatch.setState({ isRunning: true });
  const placesOf = () => watchedRoute().map(routeAlertPointKey).join(' ');
  let places = placesOf();
  const follow = () => {
    if (places === placesOf()) return;
    places = placesOf();
    void checkRoute();
  };
  const timer = setInterval(checkRoute, PERIOD_MS);
  const unsubscribe = [
    useUserRoutes.subscribe(follow),
    useAlertThresholds.subscribe(checkRoute),
    useGribStack.subscribe((now, before) => now.gribFile !== before.gribFile && void checkRoute()),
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
  useRouteWatch.setState(WATCH_OFF);
}
