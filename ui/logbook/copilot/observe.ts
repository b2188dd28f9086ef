import { HOUR_MS } from '../../../common/utcTime';
import { useBarometer } from '../../onboard/instruments/useBarometer';
import { emptySignalKSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { paToHpa } from '../../onboard/signalk/units';
import { useSignalK } from '../../onboard/signalk/useSignalK';
import { nextWaypointIndex } from '../../planning/routes/nextWaypointIndex';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { type LogEntry, readLogbookBackwards } from '../automatic/logbook';
import { loggedPosition } from '../automatic/loggedPosition';
import { useAutoLog } from '../automatic/useAutoLog';
import type { Observations } from './conditions';
import { type InstrumentHistorySample, sampleOf, withSample } from './instrumentHistory';
import type { PressureReading } from './pressureTrend';

/** What one recording has gathered so far. */
export interface Observer {
  startedAt: number;
  history: readonly InstrumentHistorySample[];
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

const BAROMETER_MS = 3 * HOUR_MS;

function barometerSince({ logged }: Observer, now: number): PressureReading[] {
  const kept = useBarometer.getState().map(({ at, pascal }) => ({ at, hpa: paToHpa(pascal) }));
  const since = kept[0]?.at ?? now;
  return [...logged.filter(({ at }) => at < since), ...kept].filter(
    ({ at }) => Math.abs(now - at) <= BAROMETER_MS,
  );
}

/** Of the real boat, also while a demonstration runs. */
export function observe(observer: Observer, now: number): Observations {
  const { data } = useSignalK.getState();
  if (data || observer.history.length > 0)
    observer.history = withSample(
      observer.history,
      sampleOf(data ?? { ...emptySignalKSnapshot(), connected: false }, now),
    );
  const heardAt = Math.max(0, ...Object.values(data?.seenAt ?? {}));
  const position = loggedPosition(now);
  const waypoints = activeRoute(useUserRoutes.getState())?.waypoints ?? [];
  return {
    ...{ now, history: observer.history, position },
    barometer: barometerSince(observer, now),
    heardAt: heardAt >= observer.startedAt ? heardAt : null,
    entry: useAutoLog.getState().last,
    destination: (position && waypoints[nextWaypointIndex(waypoints, position)]) ?? null,
    polar: activePolar(usePolarSelection.getState()),
  };
}
