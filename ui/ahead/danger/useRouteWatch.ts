import * as v from 'valibot';
import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { storedValue, transientKey } from '../../core/store/storedValue';
import type { Passage } from '../../routing/passage/reckonPassage';
import type { ForecastConfidence } from '../watch/forecastConfidence';
import type { PredictiveAlert } from '../watch/predictiveAlerts';
import type { WindowsFound } from '../watch/windowsToLeave';
import type { MetWeather, RouteForecastAlert } from './routeDanger';
import type { RouteWeatherAlert, ToldDanger } from './routeWatch';

/** What a check has found on the passage that lies before the boat. */
export interface RouteFindings extends MetWeather {
  changes: readonly RouteWeatherAlert[];
  /** Where the boat is; before the departure the waypoint that she leaves from. */
  place: LatLng;
  /** What lies before her, hour by hour. */
  passage: Passage;
  /** Which leg of the route the passage begins with. */
  firstLeg: number;
  /** Reckoned from where the boat is; else from the planned departure. */
  isUnderWay: boolean;
  /** Under way, and making way. */
  isSailing: boolean;
  /** What wind, pressure and the forecast itself announce where she will be. */
  announced: readonly PredictiveAlert[];
  windows: WindowsFound;
  /** Null until two runs of the forecast could be compared. */
  confidence: ForecastConfidence | null;
  checkedAt: number;
}

export interface RouteWatch {
  isRunning: boolean;
  isChecking: boolean;
  /** A danger is notified also while the window is out of sight. */
  isHeard: boolean;
  /** Null before the first check, and without a route. */
  found: RouteFindings | null;
}

export const WATCH_OFF: RouteWatch = { isRunning: false, isChecking: false, isHeard: false, found: null };

/** What the watch over the active route's weather has found. It works in `routeMonitor.ts`. */
export const useRouteWatch = create<RouteWatch>()(() => WATCH_OFF);

/**
 * Subscribes to the checks of the watch. The listener gets null as soon as nothing that was found holds any longer: the watch
 * is off, or the route is another one. Returns the unsubscribe function.
 */
export const onRouteCheck = (listener: (found: RouteFindings | null) => void): (() => void) =>
  onChangeOf(useRouteWatch, ({ found }, before) => {
    if (found !== before.found) listener(found);
  });

/** The weather beyond her limits that she is still to meet, each with the hour when she is there: dangers first, the soonest first. */
export const dangersAhead = (
  { alerts }: Pick<RouteFindings, 'alerts'>,
  nowMs: number,
): RouteForecastAlert[] =>
  alerts
    .filter(({ isMet, timeMs }) => isMet && timeMs >= nowMs)
    .sort((a, b) => a.severity.localeCompare(b.severity) || a.timeMs - b.timeMs);

/** The watch that the sailor has started goes on after a restart. Null until he has started or stopped it himself. */
export const isWatchWanted = storedValue('brivanta-route-watch', v.nullable(v.boolean()), null);

const Told = v.array(
  v.object({
    lat: v.number(),
    lng: v.number(),
    timeMs: v.number(),
    strain: v.number(),
    toldAt: v.number(),
    severity: v.optional(v.picklist(['danger', 'warning']), 'danger'),
    isAtAnchor: v.optional(v.boolean(), false),
  }),
);

/** Nobody is told of the same danger again after a restart. */
export const toldDangers = storedValue<ToldDanger[]>(transientKey('brivanta-route-watch-told'), Told, []);

/** A watch that is quiet has looked at the whole passage within the forecast, in new weather, and found nothing. */
export const hasWatchNews = ({ isRunning, found }: RouteWatch) =>
  isRunning &&
  (!found ||
    found.isTooEarly ||
    [found.alerts, found.changes, found.announced, found.unknown].some(({ length }) => length > 0));
