import { HOUR_MS } from '../../../common/utcTime';
import { useRouteWatch } from '../../ahead/danger/useRouteWatch';
import { newsLines } from '../../ahead/danger/watchTexts';
import { isInDanger } from '../../core/alarm/alarms';
import { inBothLanguages, textsIn } from '../../core/i18n/texts';
import { byNewClock } from '../../core/session/whenClockIsSet';
import { readDraught } from '../../core/settings/draught';
import { nextMarkOf } from '../../onboard/autopilot/sentRoute';
import { useBarometer } from '../../onboard/instruments/useBarometer';
import { realBoat } from '../../onboard/ship/openBoat';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { getSignalKEndpoint } from '../../onboard/signalk/signalKEndpoint';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { beforeScenario, ownActiveRoute } from '../../onboard/simulation/beforeScenario';
import { courseOf } from '../../planning/routes/legOfBoat';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { type LogEntry, readLogbookBackwards } from '../automatic/logbook';
import { loggedPosition } from '../automatic/loggedPosition';
import { useAutoLog } from '../automatic/useAutoLog';
import type { Observations } from './conditions';
import { type InstrumentHistorySample, sampleOf, withSample } from './instrumentHistory';
import { currentBarometerReadings, type PressureReading } from './pressureTrend';
import { type LastHeard, updateLastHeard } from './silentSensors';

/** The instrument data collected since the recording or the program was started. */
export interface ObserverState {
  startedAt: number;
  history: readonly InstrumentHistorySample[];
  lastHeard: LastHeard;
  /** Older pressures, from log entries that were recorded before the last restart. */
  loggedPressures: readonly PressureReading[];
}

/** Returns the pressures measured on board. Those of a forecast would falsify the trend. */
const measuredPressures = (entries: readonly LogEntry[]): PressureReading[] =>
  entries.flatMap(({ timestamp, pressure, pressureFrom }) =>
    pressure === null || pressureFrom ? [] : { at: Date.parse(timestamp), hpa: pressure },
  );

/** Reads the pressures of the recording's newest log entries. */
export async function readLoggedPressures(sessionId: string): Promise<readonly PressureReading[]> {
  // Returns after the first chunk, which has the newest entries.
  for await (const newest of readLogbookBackwards())
    return measuredPressures(newest.filter((entry) => entry.sessionId === sessionId).toReversed());
  return [];
}

/** Shifts all stored times after the computer's clock was set, so that their distance to now stays the same. */
export function shiftTimes(observer: ObserverState, byMs: number, now = Date.now()): void {
  const { history, lastHeard, loggedPressures } = observer;
  const shifted = (timeMs: number) => byNewClock(timeMs, byMs, now);
  observer.history = history.map((sample) => ({ ...sample, timestamp: shifted(sample.timestamp) }));
  observer.lastHeard = Object.fromEntries(
    Object.entries(lastHeard).map(([sensor, timeMs]) => [sensor, shifted(timeMs)]),
  );
  observer.loggedPressures = loggedPressures.map((reading) => ({ ...reading, at: shifted(reading.at) }));
  observer.startedAt = shifted(observer.startedAt);
}

/** Hours ahead for which the wind must be known. Farther ahead there are always gaps in the forecast. */
const NEAR_HOURS = 12;

/** Returns the worst finding of the route watch. Without any, the weather is unknown if the watch is off or lacks a forecast. */
function worstAhead(now: number): Observations['ahead'] {
  if (beforeScenario()?.activeRouteId) return null; // during a demonstration the findings are about its route
  const { findings } = useRouteWatch.getState();
  const route = ownActiveRoute();
  if (!findings) return route && route.waypoints.length > 1 && !route.progress?.hasArrived ? 'unknown' : null;
  const known = { ...findings, unknown: [], isTooEarly: false };
  const [worst] = newsLines(known, textsIn('en'));
  const text = inBothLanguages((language) => newsLines(known, textsIn(language))[0]?.short ?? '');
  if (worst) return { severity: worst.severity, text };
  const isNearUnknown = findings.passage.moments.some(
    ({ timeMs, weather }) => timeMs < now + NEAR_HOURS * HOUR_MS && !weather.wind,
  );
  return isNearUnknown ? 'unknown' : null;
}

/**
 * Adds the instruments' current values to `observer` and returns the input for the rules. All values are those of the real
 * boat, never simulated ones.
 */
export function observe(observer: ObserverState, now: number): Observations {
  const { data } = useSignalK.getState();
  if (data || observer.history.length > 0)
    observer.history = withSample(
      observer.history,
      sampleOf(data ?? { ...emptySignalKSnapshot(), connected: false }, now),
    );
  // No sensor counts as silent after the sailor has removed the instruments' address.
  observer.lastHeard =
    data || getSignalKEndpoint() ? updateLastHeard(observer.lastHeard, observer.history) : {};
  // Ignores times in the future, which are from before the clock was set back.
  const lastValueAt = Math.max(0, ...Object.values(data?.seenAt ?? {}).filter((timeMs) => timeMs <= now));
  const position = loggedPosition(now);
  const route = ownActiveRoute();
  const boat = realBoat();
  return {
    now,
    history: observer.history,
    lastHeard: observer.lastHeard,
    position,
    ahead: worstAhead(now),
    barometer: currentBarometerReadings(observer.loggedPressures, useBarometer.getState(), now),
    lastValueAt: lastValueAt >= observer.startedAt ? lastValueAt : null,
    entry: useAutoLog.getState().last,
    destination:
      (position && route?.waypoints[nextMarkOf(route, { ...position, course: boat && courseOf(boat) })]) ??
      null,
    polar: activePolar(usePolarSelection.getState()),
    isAlarmed: isInDanger(),
    keelM: readDraught().draughtM,
  };
}
