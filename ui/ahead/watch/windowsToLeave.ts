import { HOUR_MS } from '../../../common/utcTime';
import { pause } from '../../core/net/pause';
import { departureOf } from '../../planning/passage/usePassagePlan';
import { rankedDepartures } from '../../routing/departures/judgedDeparture';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import { judgedPassage, type PassageJudging } from '../../routing/passage/judgedPassage';
import { type Passage, type PassageToReckon, reckonPassage } from '../../routing/passage/reckonPassage';
import type { WeatherHour } from '../../weather/at/weatherAt';
import {
  type CalmDepartureWindow,
  findCalmDepartureWindows,
  findWeatherWindows,
  knownUntilMs,
  type WeatherWindow,
} from './weatherWindows';

type WithDeparture<Window> = Window & {
  /** The best one in it, which is never WAIT. Under way it is the passage as she goes on. */
  departure: IsochroneDepartureWindow;
};

export interface WindowsFound {
  /** The best departure first. */
  departureWindows: WithDeparture<CalmDepartureWindow>[];
  weatherWindows: WithDeparture<WeatherWindow>[];
  /** Calm spells that lead into weather to wait out. */
  leadIntoWait: number;
  /** So far everything is known that a window asks for; null where it isn't from now on. */
  knownUntilMs: number | null;
}

/** As "Departures" compares them. Each window has one, since none is shorter. */
const STEP_MS = 6 * HOUR_MS;
const MOST_WEATHER_WINDOWS = 3;
const LEAST_SCORE = 40;

const isWorthTelling = ({ quality, score }: WeatherWindow) => quality !== 'moderate' || score >= LEAST_SCORE;

interface Lying {
  /** Of the place where she lies. */
  hours: readonly WeatherHour[];
  toReckon: PassageToReckon;
  judging: PassageJudging;
  signal?: AbortSignal;
}

/** Windows for a boat that lies still, with the departures in them judged as everywhere. */
export async function windowsToLeave({ hours, toReckon, judging, signal }: Lying): Promise<WindowsFound> {
  const { limits, nowMs } = judging;
  const calm = findCalmDepartureWindows(hours, limits, nowMs);
  const fair = findWeatherWindows(hours, limits, nowMs).filter(isWorthTelling);
  const holds =
    (departureMs: number) =>
    ({ startMs, endMs }: CalmDepartureWindow) =>
      departureMs >= startMs && departureMs < endMs + HOUR_MS;
  const soonestMs = departureOf({ departureMs: null }, nowMs);
  const firstMs = soonestMs + ((((toReckon.departureMs - soonestMs) % STEP_MS) + STEP_MS) % STEP_MS);
  const lastMs = hours.at(-1)?.timeMs ?? 0;
  const times = [soonestMs];
  for (let timeMs = firstMs; timeMs <= lastMs; timeMs += STEP_MS) if (timeMs > soonestMs) times.push(timeMs);
  const judged: IsochroneDepartureWindow[] = [];
  for (const departureMs of times) {
    if (![...calm, ...fair].some(holds(departureMs))) continue;
    judged.push(judgedPassage(reckonPassage({ ...toReckon, departureMs }), judging));
    // The page stays free. Out of sight nobody waits for it, and its timers fire once a minute.
    if (!globalThis.document?.hidden) await pause(0, signal);
    signal?.throwIfAborted();
  }
  const ranked = rankedDepartures(judged).filter(({ verdict }) => verdict !== 'WAIT');
  const withDeparture = <Window extends CalmDepartureWindow>(windows: readonly Window[]) =>
    windows
      .flatMap((window): WithDeparture<Window>[] => {
        const departure = ranked.find(({ departureTime }) => holds(departureTime.getTime())(window));
        return departure ? [{ ...window, departure }] : [];
      })
      .sort((a, b) => a.departure.rank - b.departure.rank);
  const departureWindows = withDeparture(calm);
  return {
    departureWindows,
    weatherWindows: withDeparture(fair).slice(0, MOST_WEATHER_WINDOWS),
    leadIntoWait: calm.length - departureWindows.length,
    knownUntilMs: knownUntilMs(hours, nowMs),
  };
}

/** Fair spells on the way of a boat that sails: she has left already. */
export function windowsUnderWay(
  passage: Passage,
  hours: readonly WeatherHour[],
  judging: PassageJudging,
): WindowsFound {
  const departure = judgedPassage(passage, judging);
  const fair = findWeatherWindows(hours, judging.limits, judging.nowMs).filter(isWorthTelling);
  const mayTell = departure.verdict !== 'WAIT';
  return {
    departureWindows: [],
    weatherWindows: mayTell
      ? fair.slice(0, MOST_WEATHER_WINDOWS).map((window) => ({ ...window, departure }))
      : [],
    leadIntoWait: mayTell ? 0 : fair.length,
    knownUntilMs: knownUntilMs(hours, judging.nowMs),
  };
}
