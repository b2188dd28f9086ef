import { DAY_MS, utcDate } from '../../../common/utcTime';
import { seaFaults } from '../../weather/assessWeather';
import type { WeatherHere } from '../../weather/at/weatherAt';
import { comfortScoreOf } from '../../weather/comfort';

/** The worst values of several hours: highest wind, gust and waves, lowest pressure and comfort. Null means unknown. */
export interface WorstValues {
  windKn: number | null;
  /** Degrees that the strongest wind comes from. */
  windFrom: number | null;
  gustKn: number | null;
  wavesM: number | null;
  pressureHpa: number | null;
  /** 0 to 100, higher is better. */
  comfort: number | null;
  /** 1 in a steep or crossing sea, 2 where that is a danger, such as in breaking waves; else 0. */
  seaRisk: number | null;
}

/** The weather of a leg on one of the coming days. */
export interface LegDay {
  /** Index of the waypoint before the leg. */
  waypointIndex: number;
  /** UTC: "2026-12-20". */
  day: string;
  /** The worst values anywhere on the leg. */
  onLeg: WorstValues;
  /** The worst values that the boat meets; null on a day when she is on another leg. */
  met: WorstValues | null;
  /** Whether the weather of every hour is known along the whole leg, from a forecast less than a day old. */
  isKnown: boolean;
  /** The same for the hours and places that the boat meets, gusts included. */
  isMetKnown: boolean;
}

const UNKNOWN_VALUES: WorstValues = {
  windKn: null,
  windFrom: null,
  gustKn: null,
  wavesM: null,
  pressureHpa: null,
  comfort: null,
  seaRisk: null,
};

const highest = (a: number | null, b: number | null) =>
  a === null || b === null ? (a ?? b) : Math.max(a, b);
const lowest = (a: number | null, b: number | null) => (a === null || b === null ? (a ?? b) : Math.min(a, b));

const worseOf = (a: WorstValues, b: WorstValues): WorstValues => ({
  windKn: highest(a.windKn, b.windKn),
  windFrom: (b.windKn ?? -1) > (a.windKn ?? -1) ? b.windFrom : a.windFrom,
  gustKn: highest(a.gustKn, b.gustKn),
  wavesM: highest(a.wavesM, b.wavesM),
  pressureHpa: lowest(a.pressureHpa, b.pressureHpa),
  comfort: lowest(a.comfort, b.comfort),
  seaRisk: highest(a.seaRisk, b.seaRisk),
});

/** The worst values of several legs or days. */
export const worstOfAll = (values: readonly WorstValues[]): WorstValues =>
  values.reduce(worseOf, UNKNOWN_VALUES);

/** Comfort score. Null without a wind, because it could be a gale. */
function comfortIn(weather: WeatherHere): number | null {
  const score = weather.wind && comfortScoreOf(weather);
  return score && Math.round(score);
}

const seaRiskIn = (weather: WeatherHere): number | null =>
  weather.sea && Math.max(0, ...seaFaults([weather]).map(({ isDanger }) => (isDanger ? 2 : 1)));

const valuesOf = (weather: WeatherHere): WorstValues => ({
  windKn: weather.wind?.value.speed ?? null,
  windFrom: weather.wind?.value.direction ?? null,
  gustKn: weather.wind?.value.gust ?? null,
  wavesM: weather.sea?.value.height ?? null,
  pressureHpa: weather.pressure?.value ?? null,
  comfort: comfortIn(weather),
  seaRisk: seaRiskIn(weather),
});

/** Collects the worst values of each leg and day from single hours. */
export function legDayCollector() {
  const days = new Map<string, LegDay>();
  const dayOf = (waypointIndex: number, timeMs: number): LegDay => {
    const key = `${waypointIndex} ${Math.floor(timeMs / DAY_MS)}`;
    const day = days.get(key) ?? {
      waypointIndex,
      day: utcDate(timeMs),
      onLeg: UNKNOWN_VALUES,
      met: null,
      isKnown: true,
      isMetKnown: true,
    };
    days.set(key, day);
    return day;
  };
  return {
    /** Adds the weather of one hour at any place on the leg. */
    addHour(waypointIndex: number, timeMs: number, weather: WeatherHere, isKnown: boolean) {
      const day = dayOf(waypointIndex, timeMs);
      day.onLeg = worseOf(day.onLeg, valuesOf(weather));
      day.isKnown &&= isKnown;
    },
    /** Adds the weather of one hour at the place where the boat is then. */
    addMetHour(waypointIndex: number, timeMs: number, weather: WeatherHere, isKnown: boolean) {
      const day = dayOf(waypointIndex, timeMs);
      const values = valuesOf(weather);
      day.onLeg = worseOf(day.onLeg, values);
      day.met = worseOf(day.met ?? UNKNOWN_VALUES, values);
      day.isMetKnown &&= isKnown;
    },
    all: () =>
      [...days.values()].sort((a, b) => a.waypointIndex - b.waypointIndex || a.day.localeCompare(b.day)),
  };
}
