import type { InstrumentHistorySample } from './instrumentHistory';

/** What a watch relies on without looking. */
export const SENSORS = ['wind', 'pressure', 'position', 'heading', 'depth', 'batteries'] as const;
export type Sensor = (typeof SENSORS)[number];

/** When each of them last told something, since the recording began: the history forgets after three hours. */
export type Heard = Readonly<Partial<Record<Sensor, number>>>;

const STALE_MS = 2 * 60_000;

/** Those that told something earlier in this recording, and no longer do. */
export const silentSensors = (heard: Heard, now: number): { sensor: Sensor; heardAt: number }[] =>
  SENSORS.flatMap((sensor) => {
    const heardAt = heard[sensor] ?? now;
    return now - heardAt > STALE_MS ? [{ sensor, heardAt }] : [];
  });

/** In deeper water a sounder may lose the bottom. */
export const SHALLOW_M = 20;
/** Far from any bottom it shows false ones between its silences: of ten samples so many have to agree. */
const LEAST_SOUNDINGS = 8;
const SOUNDINGS_MS = 5 * 60_000;

function isShallow(history: readonly InstrumentHistorySample[], now: number): boolean {
  const depths = history
    .filter(({ timestamp }) => timestamp <= now && now - timestamp < SOUNDINGS_MS)
    .flatMap(({ depth }) => depth ?? []);
  return depths.length >= LEAST_SOUNDINGS && depths.every((depth) => depth < SHALLOW_M);
}

/** After the newest sample of the history. */
export function withHeard(heard: Heard, history: readonly InstrumentHistorySample[]): Heard {
  const sample = history.at(-1);
  if (!sample) return heard;
  const { timestamp, windSpeed, pressure, sog, heading, depth, batteries } = sample;
  const { depth: soundedAt, ...others } = heard;
  const shallowAt = depth === null ? soundedAt : isShallow(history, timestamp) ? timestamp : undefined;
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
