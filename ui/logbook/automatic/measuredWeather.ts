import type { InstrumentSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { depthPath, oldReadings } from '../../onboard/signalk/readingAge';
import { trueWind } from '../../onboard/signalk/trueWind';
import { ifKnown, msToKnots, paToHpa } from '../../onboard/signalk/units';
import type { LogEntry } from './logbook';

export type Weather = Pick<LogEntry, 'windSpeed' | 'windDir' | 'pressure' | 'windFrom' | 'pressureFrom'>;

/** What the boat measures now. */
export function measuredWeather(
  data: InstrumentSnapshot | null,
  now: number,
): Weather & { depth: number | null } {
  const old = data ? oldReadings(data.seenAt, now) : {};
  const present = (path: string, value: number | null | undefined) =>
    data?.connected && !(path in old) ? (value ?? null) : null;
  const { wind, outsidePressure, depth } = data?.environment ?? {};
  const reckoned = trueWind(data, now);
  const speedTrue = present('environment.wind.speedTrue', wind?.speedTrue);
  const apparent = present('environment.wind.speedApparent', wind?.speedApparent);
  return {
    windSpeed: reckoned?.speedKn ?? ifKnown(speedTrue ?? apparent, msToKnots),
    windDir: reckoned?.fromDeg ?? null,
    ...(!reckoned && speedTrue === null && apparent !== null && { windFrom: 'apparent' as const }),
    pressure: ifKnown(present('environment.outside.pressure', outsidePressure), paToHpa),
    depth: present(depthPath(data?.seenAt ?? {}), depth),
  };
}
