import { utcDate } from '../../../common/utcTime';
import { allowsAllClear, type WeatherHour, type WeatherValue } from '../../weather/at/weatherAt';
import { type CrossSea, crossSeaOf } from '../../weather/crossSea';
import type { Current, WaveState } from '../../weather/passage/weatherGrid';
import { seaOf, waveComfortScore, waveSteepness } from '../../weather/seaState';

/** The sea of a place on one of the coming days, which is as rough as its roughest hour. */
export interface SeaDay {
  /** UTC: "2026-12-20". */
  date: string;
  /** Of the highest hour; null where nothing is known. */
  sea: WeatherValue<WaveState> | null;
  /** 0 to 100, of the least comfortable hour; null unless all hours are known, with the period of their waves. */
  comfort: number | null;
  /** The worst crossing of swell and wind waves. */
  cross: CrossSea;
  /** Of the steepest waves, height over length. */
  steepness: number;
  isBreaking: boolean;
  /** The strongest of the day. */
  current: WeatherValue<Current> | null;
  /** Hours that are known, of those that are left of the day. */
  knownHours: number;
  hours: number;
  /** All of it is known, from a forecast of today: it may be called good. */
  isSure: boolean;
}

const RISKS = ['none', 'moderate', 'high'] as const;
const risk = ({ cross }: Hour) => RISKS.indexOf(cross.risk) * 1000 + cross.angle;

interface Hour {
  sea: WeatherValue<WaveState>;
  comfort: number | null;
  cross: CrossSea;
  steep: ReturnType<typeof waveSteepness>;
}

function inHour({ sea }: WeatherHour): Hour[] {
  if (!sea) return [];
  const { height, period } = sea.value;
  const parts = seaOf(sea.value);
  return [
    {
      sea,
      comfort: period === undefined ? null : waveComfortScore(parts), // a short sea would pass as a long one
      cross: crossSeaOf(parts),
      steep: waveSteepness(height, period ?? 0),
    },
  ];
}

const most = <T>(list: readonly T[], of: (one: T) => number): T | null =>
  list.reduce<T | null>((best, one) => (best === null || of(one) > of(best) ? one : best), null);

/** The days of a place's hours, in their order. */
export function seaDays(hours: readonly WeatherHour[], nowMs: number): SeaDay[] {
  const dates = [...new Set(hours.map(({ timeMs }) => utcDate(timeMs)))];
  return dates.map((date) => {
    const ofDay = hours.filter(({ timeMs }) => utcDate(timeMs) === date);
    const known = ofDay.flatMap(inHour);
    const comforts = known.flatMap(({ comfort }) => comfort ?? []);
    const isWhole = comforts.length === ofDay.length;
    const steepest = most(known, ({ steep }) => steep.steepness)?.steep;
    return {
      date,
      hours: ofDay.length,
      knownHours: known.length,
      sea: most(known, ({ sea }) => sea.value.height)?.sea ?? null,
      comfort: isWhole ? Math.round(Math.min(...comforts)) : null,
      cross: most(known, risk)?.cross ?? { angle: 0, risk: 'none' },
      steepness: steepest?.steepness ?? 0,
      isBreaking: known.some(({ steep }) => steep.breaking),
      current: most(
        ofDay.flatMap(({ current }) => current ?? []),
        ({ value }) => value.velocity,
      ),
      isSure: isWhole && known.every(({ sea }) => allowsAllClear(sea, nowMs)),
    };
  });
}
