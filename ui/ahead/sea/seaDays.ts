import { maxBy } from '../../../common/maxBy';
import { utcDate } from '../../../common/utcTime';
import { allowsAllClear, type WeatherHour, type WeatherValue } from '../../weather/at/weatherAt';
import { comfortScoreOf, windWithGusts } from '../../weather/comfort';
import { type CrossSea, crossSeaOf } from '../../weather/crossSea';
import type { Current, WaveState } from '../../weather/passage/weatherGrid';
import { seaOf, waveSteepness } from '../../weather/seaState';

/** The sea at a place on one day. Each value is that of its worst hour. */
export interface SeaDay {
  /** UTC: "2026-12-20". */
  date: string;
  /** The sea in the hour with the highest waves; null where nothing is known. */
  sea: WeatherValue<WaveState> | null;
  /** The strongest wind, gusts included. */
  windKn: number | null;
  /** Comfort in the least comfortable hour, 0 to 100. Null unless wave height and period are known for every hour. */
  comfort: number | null;
  /** The worst crossing of swell and wind waves. */
  cross: CrossSea;
  /** Height over length of the steepest waves. */
  steepness: number;
  isBreaking: boolean;
  /** The strongest current of the day. */
  current: WeatherValue<Current> | null;
  /** Number of hours with a known sea, of the `hours` that remain of the day. */
  knownHours: number;
  hours: number;
  /** Every hour is known from a forecast less than a day old, so that the day may be called good. */
  isSure: boolean;
}

const RISKS = ['none', 'moderate', 'high'] as const;
/** Ranks cross seas by risk, then by angle. */
const crossSeaRank = ({ cross }: SeaHour) => RISKS.indexOf(cross.risk) * 1000 + cross.angle;

interface SeaHour {
  sea: WeatherValue<WaveState>;
  comfort: number | null;
  cross: CrossSea;
  steep: ReturnType<typeof waveSteepness>;
}

function seaHourOf({ wind, sea }: WeatherHour): SeaHour | null {
  if (!sea) return null;
  const { height, period } = sea.value;
  const parts = seaOf(sea.value);
  return {
    sea,
    comfort: comfortScoreOf({ wind, sea }),
    cross: crossSeaOf(parts),
    steep: waveSteepness(height, period ?? 0),
  };
}

/** Groups the hours of a place by day, in the order of time. */
export function seaDays(hours: readonly WeatherHour[], nowMs: number): SeaDay[] {
  const dates = [...new Set(hours.map(({ timeMs }) => utcDate(timeMs)))];
  return dates.map((date) => {
    const hoursOfDay = hours.filter(({ timeMs }) => utcDate(timeMs) === date);
    const seaHours = hoursOfDay.map(seaHourOf).filter((hour) => hour !== null);
    const comforts = seaHours.flatMap(({ comfort }) => comfort ?? []);
    const isFullyKnown = comforts.length === hoursOfDay.length;
    const steepest = maxBy(seaHours, ({ steep }) => steep.steepness)?.steep;
    return {
      date,
      hours: hoursOfDay.length,
      knownHours: seaHours.length,
      sea: maxBy(seaHours, ({ sea }) => sea.value.height)?.sea ?? null,
      windKn: maxBy(
        hoursOfDay.flatMap(({ wind }) => (wind ? windWithGusts(wind.value) : [])),
        (knots) => knots,
      ),
      comfort: isFullyKnown ? Math.round(Math.min(...comforts)) : null,
      cross: maxBy(seaHours, crossSeaRank)?.cross ?? { angle: 0, risk: 'none' },
      steepness: steepest?.steepness ?? 0,
      isBreaking: seaHours.some(({ steep }) => steep.breaking),
      current: maxBy(
        hoursOfDay.flatMap(({ current }) => current ?? []),
        ({ value }) => value.velocity,
      ),
      isSure: isFullyKnown && seaHours.every(({ sea }) => allowsAllClear(sea, nowMs)),
    };
  });
}
