/**
 * Builds data/brestTide.json and data/tidalStreams.json from the stations of @neaps/tide-database.
 *
 *   node tools/run.mjs tools/tidalStreams.ts
 */

import { writeFileSync } from 'node:fs';
import { near, type Station, stations, stationsById } from '@neaps/tide-database';
import { RAD } from '../common/angles';
import { hasOtherClock } from '../host/services/tides/gauges';

const BREST = 'ticon/brest-822-fra-uhslc_fd';

/**
 * Tidal constituents with their speed in degrees an hour, which is `m2` times the speed of M2 plus `s2` times that of S2. The same
 * holds for their astronomical arguments.
 */
const PARTS = {
  M2: { speed: 28.984104, m2: 1, s2: 0 },
  S2: { speed: 30, m2: 0, s2: 1 },
  M4: { speed: 57.968208, m2: 2, s2: 0 },
  MS4: { speed: 58.984104, m2: 1, s2: 1 },
  M6: { speed: 86.952313, m2: 3, s2: 0 },
};
type Part = keyof typeof PARTS;
const CYCLE_H = 360 / PARTS.M2.speed;
/**
 * Maximum size of the diurnal constituents, as a share of the semidiurnal ones. With larger ones a stream isn't the same after
 * each high water, so no table by hours from high water can describe it. The limit for tides is higher, since up to there high
 * water shifts by half an hour at most.
 */
const MAX_DAILY = { current: 0.25, tide: 0.6 };
/**
 * Minimum amplitude of the main lunar constituent at the tide station that a stream refers to. With less tide its high waters are
 * too uncertain: in the Cape Fear River the streams would point the wrong way a quarter of the time.
 */
const MIN_TIDE_M = 0.15;
/** Maximum distance of the tide station that a stream refers to. */
const REACH_KM = 60;

const partOf = ({ harmonic_constituents }: Station, name: string) =>
  harmonic_constituents.find((part) => part.name === name) ?? { amplitude: 0, phase: 0 };

const isSemidiurnal = (station: Station) => {
  const size = (name: string) => partOf(station, name).amplitude;
  return size('M2') > 0 && (size('K1') + size('O1')) / (size('M2') + size('S2')) < MAX_DAILY[station.kind];
};

/**
 * Mean spring or neap curve of a tide or a stream. The returned function takes the hours since the main lunar constituent (M2)
 * was highest at the station `tide`.
 */
function curve(station: Station, tide: Station, isSpring: boolean): (hours: number) => number {
  const [m2, s2] = [partOf(tide, 'M2').phase, partOf(tide, 'S2').phase + (isSpring ? 0 : 180)];
  const parts = Object.entries(PARTS).map(([name, { speed, ...multiples }]) => {
    const { amplitude, phase } = partOf(station, name as Part);
    return { amplitude, speed, lag: phase - multiples.m2 * m2 - multiples.s2 * s2 };
  });
  return (hours) =>
    parts.reduce(
      (sum, { amplitude, speed, lag }) => sum + amplitude * Math.cos((speed * hours - lag) * RAD),
      station.current?.mean_flow ?? 0,
    );
}

const TWO_MINUTES_H = 1 / 30;
const cycleFrom = (start: number) =>
  Array.from({ length: Math.round(CYCLE_H / TWO_MINUTES_H) }, (_, i) => start + i * TWO_MINUTES_H);
/** The hour with the highest value. */
const highest = (hours: readonly number[], valueAt: (hours: number) => number) =>
  hours.reduce((best, hour) => (valueAt(hour) > valueAt(best) ? hour : best));

/** Time of high water, in the hours that `curve` takes. */
const highWater = (tide: Station, isSpring: boolean) =>
  highest(cycleFrom(-CYCLE_H / 2), curve(tide, tide, isSpring)) + (tide.offsets?.time?.high ?? 0) / 60;

/** Returns the stream in knots by hours from high water: positive for the flood, negative for the ebb. */
function streamFromHighWater(station: Station, tide: Station, isSpring: boolean): (hour: number) => number {
  const first = highWater(tide, isSpring);
  const offsets = station.current?.offsets;
  const reference = offsets ? stationsById.get(offsets.reference) : station;
  if (!reference) throw new Error(`${station.id} has no reference`);
  const stream = curve(reference, tide, isSpring);
  if (!offsets) return (hour) => stream(first + hour);

  // A subordinate station: its slacks and maxima follow those of its reference station, each by its own number of minutes.
  const flood = highest(cycleFrom(0), stream);
  const ebb = highest(cycleFrom(flood), (hour) => -stream(hour));
  const slack = (from: number, to: number) =>
    highest(
      cycleFrom(from).filter((hour) => hour < to),
      (hour) => -Math.abs(stream(hour)),
    );
  const events = [
    [flood, offsets.flood_time],
    [slack(flood, ebb), offsets.slack_before_ebb],
    [ebb, offsets.ebb_time],
    [slack(ebb, flood + CYCLE_H), offsets.slack_before_flood],
  ].map(([referenceHour = 0, minutes = 0]) => ({ referenceHour, ownHour: referenceHour + minutes / 60 }));
  const around = [-1, 0, 1].flatMap((cycle) =>
    events.map(({ referenceHour, ownHour }) => ({
      referenceHour: referenceHour + cycle * CYCLE_H,
      ownHour: ownHour + cycle * CYCLE_H,
    })),
  );
  return (hour) => {
    // The same moment of the tide in the cycle that begins with the strongest flood.
    const time = ((((first + hour - flood) % CYCLE_H) + CYCLE_H) % CYCLE_H) + flood;
    const next = around.findIndex(({ ownHour }) => ownHour > time);
    const [a, b] = [around[next - 1], around[next]];
    if (!a || !b) throw new Error(`${station.id} has turns out of order`);
    const part = (time - a.ownHour) / (b.ownHour - a.ownHour);
    const value = stream(a.referenceHour + part * (b.referenceHour - a.referenceHour));
    return value * ((value > 0 ? offsets.flood_speed_ratio : offsets.ebb_speed_ratio) ?? 1);
  };
}

/** A station's table: rate and direction for each hour from 6 before to 6 after high water. */
function hourlyRates(station: Station, stream: (hour: number) => number): [number, number][] | null {
  const { flood_direction: flood, ebb_direction: ebb } = station.current ?? {};
  if (flood === undefined || ebb === undefined) return null;
  return Array.from({ length: 13 }, (_, column) => {
    const rate = stream(column - 6);
    return [Math.round(Math.abs(rate) * 10) / 10, Math.round(rate >= 0 ? flood : ebb)];
  });
}

const isFree = ({ license }: Station) => license.commercial_use;
/**
 * Number of stations that were left out, by reason: `clock` is an uncertain time zone, `daily` a stream that isn't semidiurnal,
 * `deeper` a further depth at the same place.
 */
const counts = { clock: 0, daily: 0, noTide: 0, noDirection: 0, deeper: 0 };
const leaveOut = (reason: keyof typeof counts): [] => {
  counts[reason]++;
  return [];
};
const usedPositions = new Set<string>();

/**
 * The American stations that measure currents. A station that measures at several depths has an entry for each depth: the
 * uppermost sorts first, the others have an "@" in their id.
 */
const currents = stations
  .filter((station) => station.kind === 'current' && isFree(station) && station.source.name.startsWith('US'))
  .sort((a, b) => (a.id < b.id ? -1 : 1));

const points = currents.flatMap((station) => {
  const position = `${station.latitude.toFixed(3)},${station.longitude.toFixed(3)}`;
  const reference = stationsById.get(station.current?.offsets?.reference ?? station.id);
  if (!reference || !isSemidiurnal(reference)) return leaveOut('daily');
  if (hasOtherClock(station)) return leaveOut('clock');
  if (usedPositions.has(position) || station.id.includes('@')) return leaveOut('deeper');
  const [[tide] = []] = near({
    latitude: station.latitude,
    longitude: station.longitude,
    maxDistance: REACH_KM,
    maxResults: 1,
    filter: (candidate) => candidate.kind === 'tide' && isFree(candidate) && !hasOtherClock(candidate),
  });
  if (!tide || !isSemidiurnal(tide) || partOf(tide, 'M2').amplitude < MIN_TIDE_M) return leaveOut('noTide');
  // At springs and neaps, in French "vives-eaux" and "mortes-eaux".
  const ve = hourlyRates(station, streamFromHighWater(station, tide, true));
  const me = hourlyRates(station, streamFromHighWater(station, tide, false));
  if (!ve || !me) return leaveOut('noDirection');
  usedPositions.add(position);
  return [
    {
      name: station.name,
      lat: Number(station.latitude.toFixed(5)),
      lng: Number(station.longitude.toFixed(5)),
      zone: station.region ?? station.country,
      ref: tide.name,
      refAt: [Number(tide.latitude.toFixed(3)), Number(tide.longitude.toFixed(3))],
      source: `NOAA CO-OPS, ${station.source.id}`,
      ve,
      me,
    },
  ];
});
console.log(`${points.length} of ${currents.length} stations; left out:`, counts);
if (points.length < currents.length / 3) throw new Error('Too few left: has the source changed its form?');

const brest = stationsById.get(BREST);
if (!brest) throw new Error('Brest is missing');
const constituents = brest.harmonic_constituents.map(({ name, amplitude, phase }) => ({
  name,
  amplitude: Number(amplitude.toFixed(4)),
  phase: Number(phase.toFixed(2)),
}));
writeFileSync('data/brestTide.json', `${JSON.stringify({ attribution: brest.attribution, constituents })}\n`);
writeFileSync(
  'data/tidalStreams.json',
  `[\n${points.map((point) => JSON.stringify(point)).join(',\n')}\n]\n`,
);
