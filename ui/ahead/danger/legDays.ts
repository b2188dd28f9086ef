import { DAY_MS, utcDate } from '../../../common/utcTime';
import type { WeatherHere } from '../../weather/at/weatherAt';
import { waveComfortScore } from '../../weather/seaState';

/** The highest wind, gust and sea, the lowest pressure and comfort of some hours. Null where nothing is known. */
export interface WorstValues {
  windKn: number | null;
  /** Degrees that the strongest wind comes from. */
  windFrom: number | null;
  gustKn: number | null;
  wavesM: number | null;
  pressureHpa: number | null;
  /** 0 to 100, higher is better. */
  comfort: number | null;
}

/** The weather of a leg on one of the coming days. */
export interface LegDay {
  /** The waypoint before the leg. */
  waypointIndex: number;
  /** UTC: "2026-12-20". */
  day: string;
  /** Anywhere on the leg. */
  onLeg: WorstValues;
  /** Where the boat is; null on a day when she is on another leg. */
  met: WorstValues | null;
  /** Every hour is known everywhere on the leg, from a forecast of today. */
  isKnown: boolean;
}

const NOTHING: WorstValues = {
  windKn: null,
  windFrom: null,
  gustKn: null,
  wavesM: null,
  pressureHpa: null,
  comfort: null,
};

const most = (a: number | null, b: number | null | undefined) =>
  b == null ? a : a === null ? b : Math.max(a, b);
const least = (a: number | null, b: number | null | undefined) =>
  b == null ? a : a === null ? b : Math.min(a, b);

function comfortIn({ sea }: WeatherHere): number | null {
  if (sea?.value.period === undefined) return null; // a short sea would pass as a long one
  const { height: waveHeight, period: wavePeriod, ...others } = sea.value;
  const { swellHeight = null, swellPeriod = null, swellDirection = null } = others;
  const { windWaveHeight = null, windWaveDirection = null } = others;
  const swell = { swellHeight, swellPeriod, swellDirection };
  return Math.round(
    waveComfortScore({ waveHeight, wavePeriod, ...swell, windWaveHeight, windWaveDirection }),
  );
}

function worseOf(worst: WorstValues, here: WeatherHere): WorstValues {
  const wind = here.wind?.value;
  return {
    windKn: most(worst.windKn, wind?.speed),
    windFrom: wind && wind.speed > (worst.windKn ?? -1) ? wind.direction : worst.windFrom,
    gustKn: most(worst.gustKn, wind?.gust),
    wavesM: most(worst.wavesM, here.sea?.value.height),
    pressureHpa: least(worst.pressureHpa, here.pressure?.value),
    comfort: least(worst.comfort, comfortIn(here)),
  };
}

/** The worst of several legs or days. */
export const worstOfAll = (all: readonly WorstValues[]): WorstValues =>
  all.reduce(
    (worst, one) => ({
      windKn: most(worst.windKn, one.windKn),
      windFrom: (one.windKn ?? -1) > (worst.windKn ?? -1) ? one.windFrom : worst.windFrom,
      gustKn: most(worst.gustKn, one.gustKn),
      wavesM: most(worst.wavesM, one.wavesM),
      pressureHpa: least(worst.pressureHpa, one.pressureHpa),
      comfort: least(worst.comfort, one.comfort),
    }),
    NOTHING,
  );

/** Collects the worst of each leg and day, hour by hour. */
export function worstOfLegDays() {
  const days = new Map<string, LegDay>();
  const dayOf = (waypointIndex: number, timeMs: number): LegDay => {
    const key = `${waypointIndex} ${Math.floor(timeMs / DAY_MS)}`;
    const known = days.get(key);
    if (known) return known;
    const begun: LegDay = {
      waypointIndex,
      day: utcDate(timeMs),
      onLeg: NOTHING,
      met: null,
      isKnown: true,
    };
    days.set(key, begun);
    return begun;
  };
  return {
    add(waypointIndex: number, timeMs: number, here: WeatherHere, isClear: boolean) {
      const day = dayOf(waypointIndex, timeMs);
      day.onLeg = worseOf(day.onLeg, here);
      day.isKnown &&= isClear;
    },
    addMet(waypointIndex: number, timeMs: number, here: WeatherHere) {
      const day = dayOf(waypointIndex, timeMs);
      day.onLeg = worseOf(day.onLeg, here);
      day.met = worseOf(day.met ?? NOTHING, here);
    },
    all: () =>
      [...days.values()].sort((a, b) => a.waypointIndex - b.waypointIndex || a.day.localeCompare(b.day)),
  };
}
