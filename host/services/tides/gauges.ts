import { near, type Station, stations, stationsById } from '@neaps/tide-database';

/** What the clocks of a zone show at one moment of the northern winter. */
const clocks = new Map<string, string>();
function clockIn(timeZone: string): string {
  const known = clocks.get(timeZone);
  const clock = known ?? new Date('2026-01-01').toLocaleTimeString('en', { timeZone });
  clocks.set(timeZone, clock);
  return clock;
}

/**
 * A secondary port or stream has the times of a standard one and a difference to them, both by the clocks of the place.
 * Where these differ, its times come out wrong by as much, and old clocks aren't known for certain.
 */
export function hasOtherClock({ offsets, current, timezone }: Station): boolean {
  const standard = stationsById.get((offsets ?? current?.offsets)?.reference ?? '');
  return standard !== undefined && clockIn(timezone) !== clockIn(standard.timezone);
}

const isFreeTide = (station: Station) =>
  station.kind === 'tide' && station.license.commercial_use && !hasOtherClock(station);

/** How far the moon's part of the tide rises there above the mean level. */
const moonTideM = ({ harmonic_constituents, offsets }: Station) =>
  (harmonic_constituents.find(({ name }) => name === 'M2')?.amplitude ?? 0) *
  (offsets?.height?.type === 'ratio' ? (offsets.height.high ?? 1) : 1);

const stationsWithin = ({ latitude, longitude }: Station, maxDistance: number) =>
  near({ latitude, longitude, maxDistance, maxResults: Number.POSITIVE_INFINITY }).flatMap(([other]) =>
    isFreeTide(other) ? other : [],
  );

/** A gauge above a lock or a weir knows next to nothing of the tide in the harbour below. */
const isBehindLock = (station: Station) =>
  stationsWithin(station, 3).some((other) => moonTideM(other) > Math.max(0.3, 10 * moonTideM(station)));

/** Several gauges have stood in some harbours: the short record of an old one can be ten minutes off. */
export const SAME_HARBOUR_KM = 2;
const MUCH_BETTER = 10;

/** Outside the United States the secondary ports are from old tables: a gauge knows better, even a poor one. */
const isFromOldTable = ({ offsets, country_code }: Station) => offsets !== undefined && country_code !== 'US';

const isOutdone = (station: Station) =>
  stationsWithin(station, SAME_HARBOUR_KM).some((other) => {
    if (isFromOldTable(other) !== isFromOldTable(station)) return isFromOldTable(station);
    const gain = (other.quality?.score ?? 0) - (station.quality?.score ?? 0);
    return gain >= MUCH_BETTER && !isBehindLock(other);
  });

let known: Set<Station> | undefined;

/** The gauges whose tide is told. Found out at the first question, so that the service is ready soon. */
export function gaugesInUse(): ReadonlySet<Station> {
  known ??= new Set(
    stations.filter((station) => isFreeTide(station) && !isBehindLock(station) && !isOutdone(station)),
  );
  return known;
}

/** Seven of the English gauges with such ids have each other's names. */
const NAMED_BY_ID = /^ticon\/(\w+)-\w+-gbr-cco$/;

export function gaugeName({ id, name }: Station): string {
  const words = NAMED_BY_ID.exec(id)?.[1]?.split('_');
  return words?.map((word) => word.charAt(0).toUpperCase() + word.slice(1)).join(' ') ?? name;
}
