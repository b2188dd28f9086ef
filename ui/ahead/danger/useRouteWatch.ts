import * as v from 'valibot';
import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { storedValue, transientKey } from '../../core/store/storedValue';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import type { Passage } from '../../routing/passage/simulatePassage';
import type { ForecastConfidence } from '../watch/forecastConfidence';
import type { PredictiveAlert } from '../watch/predictiveAlerts';
import type { WindowsFound } from '../watch/windowsToLeave';
import type { RouteWeatherAlert } from './forecastChanges';
import type { GaleOnTheWay, MetWeather, RouteForecastAlert } from './routeDanger';
import type { NotifiedDanger } from './weatherToNotify';

/** What a check of the route watch found on the remaining passage. */
export interface RouteFindings extends MetWeather {
  gales: readonly GaleOnTheWay[];
  /** The hours at which the newest forecast has worsened most since the previous one. */
  changes: readonly RouteWeatherAlert[];
  /** Start of the remaining passage: the boat's position, or before the departure the first waypoint. */
  place: LatLng;
  /** The remaining passage, hour by hour. */
  passage: Passage;
  /** The verdict on the remaining passage, as in the briefing. */
  judged: IsochroneDepartureWindow;
  /** The boat is sailing, not lying in harbour or at anchor. */
  isSailing: boolean;
  /** Signs of worse weather, or of an uncertain forecast, where the boat will be. */
  predictiveAlerts: readonly PredictiveAlert[];
  windows: WindowsFound;
  /** Null until two runs of the forecast could be compared. */
  confidence: ForecastConfidence | null;
  checkedAt: number;
}

export interface RouteWatch {
  isRunning: boolean;
  isChecking: boolean;
  /** The sailor allows notifications, which reach him also while the window is hidden. */
  canNotify: boolean;
  /** Null before the first check, and without a route. */
  findings: RouteFindings | null;
}

export const WATCH_OFF: RouteWatch = {
  isRunning: false,
  isChecking: false,
  canNotify: false,
  findings: null,
};

/** State of the watch over the active route's weather. The checks run in `routeMonitor.ts`. */
export const useRouteWatch = create<RouteWatch>()(() => WATCH_OFF);

/**
 * Subscribes to the findings of the watch. The listener gets null when they no longer apply, because the watch was
 * stopped or the route changed. Returns the unsubscribe function.
 */
export const onRouteCheck = (listener: (findings: RouteFindings | null) => void): (() => void) =>
  onChangeOf(useRouteWatch, ({ findings }, before) => {
    if (findings !== before.findings) listener(findings);
  });

/**
 * The coming alerts for weather that the boat will meet: first those of severity "danger", then the warnings, each sorted by
 * time.
 */
export const alertsAhead = ({ alerts }: Pick<RouteFindings, 'alerts'>, nowMs: number): RouteForecastAlert[] =>
  alerts
    .filter(({ isMetByBoat, timeMs }) => isMetByBoat && timeMs >= nowMs)
    .sort((a, b) => a.severity.localeCompare(b.severity) || a.timeMs - b.timeMs);

export const WATCH_KEY = 'brivanta-route-watch';
/** Whether the watch runs, also after a restart and in other windows. Null until this is first set. */
export const isWatchWanted = storedValue(WATCH_KEY, v.nullable(v.boolean()), null);

const NotifiedDangers = v.array(
  v.object({
    lat: v.number(),
    lng: v.number(),
    timeMs: v.number(),
    untilMs: v.optional(v.number()),
    strain: v.number(), // share of the sailor's danger limit
    toldAt: v.number(),
    isGale: v.optional(v.boolean()),
    toldUntilMs: v.optional(v.number()),
    missingSince: v.optional(v.number()),
    severity: v.optional(v.picklist(['danger', 'warning']), 'danger'),
    subject: v.optional(v.picklist(['passage', 'berth', 'advisories', 'verdict', 'unknown']), 'passage'),
    fromDeg: v.optional(v.number()),
    cyclone: v.optional(v.string()),
  }),
);

/** Weather that the sailor was notified of. Stored, so that he isn't notified of it again after a restart. */
export const notifiedDangers = storedValue<NotifiedDanger[]>(
  transientKey('brivanta-route-watch-told'),
  NotifiedDangers,
  [],
);

/** Whether the watch is running and has something to show: findings, gaps in the forecast, or that it is still checking. */
export const hasWatchNews = ({ isRunning, findings }: RouteWatch) =>
  isRunning &&
  (!findings ||
    findings.isTooEarly ||
    [findings.alerts, findings.changes, findings.predictiveAlerts, findings.unknown].some(
      ({ length }) => length > 0,
    ));
