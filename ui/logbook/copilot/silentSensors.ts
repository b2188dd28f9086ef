import type { InstrumentHistorySample } from './instrumentHistory';

/** The sensors whose failure is reported. */
export const SENSORS = ['wind', 'pressure', 'position', 'heading', 'depth', 'batteries'] as const;
export type Sensor = (typeof SENSORS)[number];

/**
 * When each sensor last sent a value since the automatic logbook began to record. Kept separately, because the history of the
 * instruments covers only three hours.
 */
export type LastHeard = Readonly<Partial<Record<Sensor, number>>>;

const STALE_MS = 2 * 60_000;

/** Returns the sensors that have stopped sending values during this recording. */
export const silentSensors = (lastHeard: LastHeard, now: number): { sensor: Sensor; heardAt: number }[] =>
  SENSORS.flatMap((sensor) => {
    const heardAt = lastHeard[sensor] ?? now;
    return now - heardAt > STALE_MS ? [{ sensor, heardAt }] : [];
  });

/** In deeper water a depth sounder can lose the bottom without being broken. */
export const SHALLOW_M = 20;
/**
 * In deep water a sounder shows occasional false depths. So the water counts as shallow only if at least this many of the
 * last ten samples have a depth, and all of these are shallow.
 */
const MIN_SOUNDINGS = 8;
const SOUNDINGS_MS = 5 * 60_000;

function isReliablyShallow(history: readonly InstrumentHistorySample[], now: number): boolean {
  const depths = history
    .filter(({ timestamp }) => timestamp <= now && now - timestamp < SOUNDINGS_MS)
    .flatMap(({ depth }) => depth ?? []);
  return depths.length >= MIN_SOUNDINGS && depths.every((depth) => depth < SHALLOW_M);
}

/** Returns the times updated with the newest sample of the history. */
export function updateLastHeard(
  lastHeard: LastHeard,
  history: readonly InstrumentHistorySample[],
): LastHeard {
  const sample = history.at(-1);
  if (!sample) return lastHeard;
  const { timestamp, windSpeed, pressure, sog, heading, depth, batteries } = sample;
  const { depth: soundedAt, ...others } = lastHeard;
  // A silent depth sounder is reported only if its last depths were reliably shallow.
  const shallowAt =
    depth === null ? soundedAt : isReliablyShallow(history, timestamp) ? timestamp : undefined;
  return {
    ...others,
    ...(windSpeed !== null && { wind: timestamp }),
    ...(pressure !== null && { pressure: timestamp }),
    ...(sog !== null && { position: timestamp }),
    ...(heading !== null && { heading: timestamp }),
    ...(shallowAt !== undefined && { depth: shallowAt }),
    ...(batteries.length > 0 && { batteries: timestamp }),
  };
}
