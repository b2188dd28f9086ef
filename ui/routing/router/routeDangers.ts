import { maxBy } from '../../../common/maxBy';
import { HOUR_MS } from '../../../common/utcTime';
import { crossSeaOf } from '../../weather/crossSea';
import { heightInStream } from '../../weather/heightInStream';
import { type Current, GALE_KN, type WaveState, type Wind } from '../../weather/passage/weatherGrid';
import { DANGEROUS_FALL_HPA } from '../../weather/pressure/dangerousFall';
import { STEEP_FROM_M, waveSteepness } from '../../weather/seaState';
import { windAgainstCurrentRisk } from '../../weather/windAgainstCurrent';
import {
  dependsOnUnknownStreams,
  type Moment,
  type RouteDangers,
  type RoutedRoute,
} from '../isochroneResult';
import { type RouteDanger, reasonsIn } from '../reasons';
import { departureVerdict, isMoreCareful } from '../verdicts';
import { isStrongerThanBoat } from './sailing';

/** The weather where the boat is at a time. Null is unknown. */
export interface WeatherMoment extends Moment {
  wind: Wind | null;
  /** The wind at the same place after each of `GALE_MARGINS_HOURS`. */
  ifLate: readonly { hours: number; wind: Wind | null }[];
  /** The wind that blew there as many hours before. Null before the departure. */
  before: readonly { hours: number; wind: Wind | null }[];
  waves: WaveState | null;
  current: Current | null;
  /** The current is the stream at a tidal station. */
  isTidal: boolean;
  /** Hectopascals. */
  pressure: number | null;
}

type Finding = RouteDangers[RouteDanger] | false;

type DangerValues = Readonly<Record<string, number>>;

/** By what the worst place of a danger is found. Where nothing measures a danger, the first place counts. */
const AMOUNTS: Record<RouteDanger, (values: DangerValues) => number> = {
  strongCurrent: () => 0,
  galeBehind: ({ wind = 0 }) => wind,
  galeAhead: ({ wind = 0 }) => wind,
  race: ({ rate = 0, wave = 0 }) => rate * wave ** 2,
  breakingBar: ({ wave = 0 }) => wave,
  breakingSea: ({ wave = 0, period = 0 }) => waveSteepness(wave, period).steepness,
  pressureFall: ({ fall = 0 }) => fall,
  crossSea: ({ angle = 0 }) => angle,
  opposingWind: () => 0,
  periodUnknown: ({ wave = 0 }) => wave,
};

/** Joins the dangers of several legs, or of a way in several forecasts. Of each danger the worst place is kept. */
export const worstDangers = (dangersOfParts: readonly (RouteDangers | undefined)[]): RouteDangers =>
  Object.fromEntries(
    (Object.keys(AMOUNTS) as RouteDanger[]).flatMap((danger) => {
      const places = dangersOfParts.flatMap((dangers): DangerValues[] => {
        const values = dangers?.[danger];
        return values ? [values] : [];
      });
      const worst = maxBy(places, AMOUNTS[danger]);
      return worst ? [[danger, worst]] : [];
    }),
  );

/** A boat is easily so much later than planned, or a gale so much earlier or longer than forecast. */
export const GALE_MARGINS_HOURS = [3, 6] as const;

/**
 * The strongest gale that a boat escapes by at most `GALE_MARGINS_HOURS`. One for which she waits anyway is told by its wind, and so
 * is one that is no stronger than what she meets.
 */
function galeMissed(moments: readonly WeatherMoment[], when: 'ifLate' | 'before'): Finding {
  const metKn = Math.max(0, ...moments.map(({ wind }) => wind?.speed ?? 0));
  if (departureVerdict(100, metKn, 0) === 'WAIT') return false;
  const gales = moments.flatMap(({ [when]: winds, time }) =>
    winds.flatMap(({ wind, hours }) =>
      wind && wind.speed >= GALE_KN && Math.round(wind.speed) > Math.round(metKn)
        ? [{ wind: Math.round(wind.speed), hours, atMs: time }]
        : [],
    ),
  );
  return maxBy(gales, AMOUNTS.galeBehind) ?? false;
}

/** The stream of a tidal race. */
const MIN_STREAM_KN = 3;
/** The waves in which a race or a wind against the current is dangerous. */
const MIN_WAVE_M = 1.5;

/** Whether a sea is dangerous in a strong current. A moderate one is if the current makes it steep. */
const isRoughIn = (current: Current, waves: WaveState) =>
  waves.height >= MIN_WAVE_M || heightInStream(waves, current) >= STEEP_FROM_M;

/** The worst place where a strong stream runs through a rough sea at a tidal station, with the sea's height in that stream. */
function raceOn(moments: readonly WeatherMoment[]): Finding {
  const races = moments.flatMap(({ isTidal, current, waves, time }) => {
    if (!isTidal || !current || !waves || current.velocity < MIN_STREAM_KN) return [];
    return isRoughIn(current, waves)
      ? [{ rate: current.velocity, wave: heightInStream(waves, current), atMs: time }]
      : [];
  });
  return maxBy(races, AMOUNTS.race) ?? false;
}

/** The first place where the current is stronger than the boat, so that she can't turn back. One that waits there isn't in it. */
function strongCurrentOn(moments: readonly WeatherMoment[]): Finding {
  const first = moments.find(
    ({ current, boatSpeed = 0 }) =>
      current && boatSpeed > 0 && isStrongerThanBoat(current.velocity, boatSpeed),
  );
  return first ? { atMs: first.time } : false;
}

function opposingWindOn(moments: readonly WeatherMoment[]): Finding {
  const isDangerous = ({ wind, waves, current }: WeatherMoment) =>
    wind &&
    current &&
    waves &&
    windAgainstCurrentRisk(wind, current) === 'severe' &&
    isRoughIn(current, waves);
  const first = moments.find(isDangerous);
  return first ? { atMs: first.time } : false;
}

function breakingSeaOn(moments: readonly WeatherMoment[]): Finding {
  const seas = moments.flatMap(({ waves, time }) => {
    const { height: wave = 0, period = 0 } = waves ?? {};
    return waveSteepness(wave, period).breaking ? [{ wave, period, atMs: time }] : [];
  });
  return maxBy(seas, AMOUNTS.breakingSea) ?? false;
}

/** The highest sea of which nobody knows whether it breaks. */
function seaWithoutPeriodOn(moments: readonly WeatherMoment[]): Finding {
  const seas = moments.flatMap(({ waves, time }) =>
    waves && !waves.period && waves.height >= STEEP_FROM_M ? [{ wave: waves.height, atMs: time }] : [],
  );
  return maxBy(seas, AMOUNTS.periodUnknown) ?? false;
}

function crossSeaOn(moments: readonly WeatherMoment[]): Finding {
  const seas = moments.flatMap(({ waves, time }) => {
    const { risk, angle } = crossSeaOf(waves ?? {});
    return risk === 'high' ? [{ angle: Math.round(angle), atMs: time }] : [];
  });
  return maxBy(seas, AMOUNTS.crossSea) ?? false;
}

/** Hectopascals where the boat is at a time, by epoch milliseconds and source. */
type Pressures = ReadonlyMap<number, Readonly<Record<string, number>>>;

/** The deepest of the dangerous falls in one source. */
function pressureFallIn(pressures: Pressures): Finding {
  const falls = [...pressures].flatMap(([time, now]) =>
    Object.entries(DANGEROUS_FALL_HPA).flatMap(([duration, hPa]) => {
      const hours = Number(duration);
      const before = pressures.get(time - hours * HOUR_MS) ?? {};
      const fall = Math.max(
        ...Object.entries(now).map(([source, value]) => (before[source] ?? value) - value),
      );
      return fall >= hPa ? [{ fall, hours, atMs: time }] : [];
    }),
  );
  return maxBy(falls, AMOUNTS.pressureFall) ?? false;
}

const roundedToTenths = (values: Readonly<Record<string, number>>) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, Math.round(10 * value) / 10]));

/**
 * The dangers in the weather on a way that neither the speed of the wind nor the height of the waves shows. `withBars` adds breaking bars.
 */
export function dangersIn(moments: readonly WeatherMoment[], pressures: Pressures): RouteDangers {
  const findings: Record<Exclude<RouteDanger, 'breakingBar'>, Finding> = {
    strongCurrent: strongCurrentOn(moments),
    galeBehind: galeMissed(moments, 'ifLate'),
    galeAhead: galeMissed(moments, 'before'),
    race: raceOn(moments),
    opposingWind: opposingWindOn(moments),
    periodUnknown: seaWithoutPeriodOn(moments),
    breakingSea: breakingSeaOn(moments),
    crossSea: crossSeaOn(moments),
    pressureFall: pressureFallIn(pressures),
  };
  return Object.fromEntries(
    Object.entries(findings).flatMap(([danger, values]) =>
      values ? [[danger, roundedToTenths(values)]] : [],
    ),
  );
}

/**
 * Whether a way has fewer dangers than another one, none that the other lacks, and no rougher weather. So has one in whose streams the
 * boat is told, beside one through unknown streams.
 */
export function isSaferThan(way: RoutedRoute, other: RoutedRoute): boolean {
  const dangersOn = (route: RoutedRoute) =>
    reasonsIn({ ...route.dangers, streamUnknown: dependsOnUnknownStreams(route) });
  const verdictOn = ({ safetyScore, maxWind, maxWave }: RoutedRoute) =>
    departureVerdict(safetyScore, maxWind, maxWave);
  const [dangers, othersDangers] = [dangersOn(way), dangersOn(other)];
  return (
    dangers.length < othersDangers.length &&
    dangers.every((danger) => othersDangers.includes(danger)) &&
    !isMoreCareful(verdictOn(way), verdictOn(other))
  );
}
