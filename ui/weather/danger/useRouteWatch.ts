import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../../core/store/storedValue';
import type { WatchedPoint } from './routeWatch';

export interface RouteWatch {
  isRunning: boolean;
  isChecking: boolean;
  /** A danger is notified also while the window is out of sight. */
  isHeard: boolean;
  /** The waypoints of the active route, in its order; empty before the first check. */
  points: readonly WatchedPoint[];
  /** When the last check ended; null before the first. */
  checkedAt: number | null;
}

export const WATCH_OFF: RouteWatch = {
  isRunning: false,
  isChecking: false,
  isHeard: false,
  points: [],
  checkedAt: null,
};

/** What the watch over the active route's weather has found. It works in `routeMonitor.ts`. */
export const useRouteWatch = create<RouteWatch>()(() => WATCH_OFF);

/** The watch that the sailor has started goes on after a restart. */
export const isWatchWanted = storedValue('brivanta-route-watch', v.boolean(), false);

/** A watch that is quiet has looked everywhere and found nothing. */
export const hasWatchNews = ({ isRunning, isChecking, points, checkedAt }: RouteWatch) =>
  isRunning &&
  (isChecking ||
    points.length === 0 ||
    points.some((point) => point.checkedAt !== checkedAt || point.alerts.length > 0));
