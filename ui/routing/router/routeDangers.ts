import { maxBy } from '../../../common/maxBy';
import { HOUR_MS } from '../../../common/utcTime';
import { crossSeaOf } from '../../weather/crossSea';
import type { Current, WaveState, Wind } from '../../weather/passage/weatherGrid';
import { DANGEROUS_FALL_HPA } from '../../weather/pressure/dangerousFall';
import { waveSteepness } from '../../weather/seaState';
import { windAgainstCurrentRisk } from '../../weather/windAgainstCurrent';
import type { RouteDanger, RouteDangers } from '../isochroneResult';
import type { Moment } from './hourlyMoments';

/** The weather where the boat is at a time. Null is unknown. */
export interface WeatherMoment extends Moment {
  wind: Wind | null;
  waves: WaveState | null;
  current: Current | null;
  /** The current is the stream at a tidal station. */
  isTidal: boolean;
}

type Finding = RouteDangers[RouteDanger] | false;

/** The stream of a tidal race, and the waves in which a race or a wind against the current is dangerous. */
const MIN_STREAM_KN = 3;
const MIN_WAVE_M = 1.5;

/** The strongest stream that runs through a rough sea at a tidal station. */
function raceOn(moments: readonly WeatherMoment[]): Finding {
  const races = moments.flatMap(({ isTidal, current, waves, time }) =>
    isTidal && current && waves && current.velocity >= MIN_STREAM_KN && waves.height >= MIN_WAVE_M
      ? [{ rate: current.velocity, wave: waves.height, atMs: time }]
      : [],
  );
  return maxBy(races, ({ rate }) => rate) ?? false;
}

function opposingWindOn(moments: readonly WeatherMoment[]): Finding {
  const isDangerous = ({ wind, waves, current }: WeatherMoment) =>
    wind &&
    current &&
    (waves?.height ?? 0) >= MIN_WAVE_M &&
    windAgainstCurrentRisk(wind, current) === 'severe';
  const first = moments.find(isDangerous);
  return first ? { atMs: first.time } : false;
}

function breakingSeaOn(moments: readonly WeatherMoment[]): Finding {
  const seas = moments.flatMap(({ waves }) => {
    const { height: wave = 0, period = 0 } = waves ?? {};
    const { breaking, steepness } = waveSteepness(wave, period);
    return breaking ? [{ wave, period, steepness }] : [];
  });
  const worst = maxBy(seas, ({ steepness }) => steepness);
  return worst ? { wave: worst.wave, period: worst.period } : false;
}

function crossSeaOn(moments: readonly WeatherMoment[]): Finding {
  const seas = moments.flatMap(({ waves }) => (waves ? [crossSeaOf(waves)] : []));
  const worst = maxBy(seas, ({ angle, risk }) => (risk === 'high' ? angle : null));
  return worst ? { angle: Math.round(worst.angle) } : false;
}

/** Hectopascals where the boat is at a time, by epoch milliseconds. */
type Pressures = ReadonlyMap<number, number | null>;

/** The deepest of the dangerous falls. */
function pressureFallIn(pressures: Pressures): Finding {
  const falls = [...pressures].flatMap(([time, pressure]) =>
    Object.entries(DANGEROUS_FALL_HPA).flatMap(([duration, hPa]) => {
      const hours = Number(duration);
      const before = pressures.get(time - hours * HOUR_MS);
      const fall = before == null || pressure === null ? 0 : before - pressure;
      return fall >= hPa ? [{ fall, hours }] : [];
    }),
  );
  return maxBy(falls, ({ fall }) => fall) ?? false;
}

const roundedToTenths = (values: Readonly<Record<string, number>>) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, Math.round(10 * value) / 10]));

/** The dangers in the weather on a way that neither the speed of the wind nor the height of the waves shows. */
export function dangersIn(moments: readonly WeatherMoment[], pressures: Pressures): RouteDangers {
  const findings: Record<Exclude<RouteDanger, 'strongCurrent'>, Finding> = {
    race: raceOn(moments),
    opposingWind: opposingWindOn(moments),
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
