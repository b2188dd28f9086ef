import { byNewClock } from '../../core/session/whenClockIsSet';
import { useBarometer } from '../../onboard/instruments/useBarometer';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { getSignalKEndpoint } from '../../onboard/signalk/signalKEndpoint';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { ownActiveRoute } from '../../onboard/simulation/beforeScenario';
import { nextWaypointIndex } from '../../planning/routes/nextWaypointIndex';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { type LogEntry, readLogbookBackwards } from '../automatic/logbook';
import { loggedPosition } from '../automatic/loggedPosition';
import { useAutoLog } from '../automatic/useAutoLog';
import type { Observations } from './conditions';
import { type InstrumentHistorySample, sampleOf, withSample } from './instrumentHistory';
import { barometerSince, type PressureReading } from './pressureTrend';
import { type Heard, withHeard } from './silence';

/** What one recording has gathered so far. */
export interface Observer {
  startedAt: number;
  history: readonly InstrumentHistorySample[];
  heard: Heard;
  /** Of the entries that were recorded before this start of the program. */
  logged: readonly PressureReading[];
}

/** Only what the boat has measured: a forecast's pressure has steps of its own. */
const measuredPressures = (entries: readonly LogEntry[]): PressureReading[] =>
  entries.flatMap(({ timestamp, pressure, pressureFrom }) =>
    pressure === null || pressureFrom ? [] : { at: Date.parse(timestamp), hpa: pressure },
  );

export async function readLoggedPressures(sessionId: string): Promise<readonly PressureReading[]> {
  for await (const newest of readLogbookBackwards())
    return measuredPressures(newest.filter((entry) => entry.sessionId === sessionId).toReversed());
  return [];
}

/** Keeps the order of what was observed when the computer's clock is set. */
export function followClock(observer: Observer, byMs: number, now = Date.now()): void {
  const { history, heard, logged } = observer;
  const moved = (at: number) => byNewClock(at, byMs, now);
  observer.history = history.map((sample) => ({ ...sample, timestamp: moved(sample.timestamp) }));
  observer.heard = Object.fromEntries(Object.entries(heard).map(([sensor, at]) => [sensor, moved(at)]));
  observer.logged = logged.map((reading) => ({ ...reading, at: moved(reading.at) }));
  observer.startedAt = moved(observer.startedAt);
}

/** Of the real boat, also while a demonstration runs. */
export function observe(observer: Observer, now: number): Observations {
  const { data } = useSignalK.getState();
  if (data || observer.history.length > 0)
    observer.history = withSample(
      observer.history,
      sampleOf(data ?? { ...emptySignalKSnapshot(), connected: false }, now),
    );
  // Of instruments that the sailor has put away he misses none.
  observer.heard = data || getSignalKEndpoint() ? withHeard(observer.heard, observer.history) : {};
  // A time from the future is that of a clock which has been set back since.
  const heardAt = Math.max(0, ...Object.values(data?.seenAt ?? {}).filter((at) => at <= now));
  const position = loggedPosition(now);
  const waypoints = ownActiveRoute()?.waypoints ?? [];
  return {
    ...{ now, history: observer.history, heard: observer.heard, position },
    barometer: barometerSince(observer.logged, useBarometer.getState(), now),
    heardAt: heardAt >= observer.startedAt ? heardAt : null,
    entry: useAutoLog.getState().last,
    destination: (position && waypoints[nextWaypointIndex(waypoints, position)]) ?? null,
    polar: activePolar(usePolarSelection.getState()),
  };
}
