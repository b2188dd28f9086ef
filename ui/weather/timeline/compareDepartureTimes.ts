import { HOUR_MS } from '../../../common/utcTime';
import { breather } from '../../core/breather';
import { type Judging, judgedDeparture, rankedDepartures } from '../../routing/departures/judgedDeparture';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import {
  type Passage,
  type PassageMoment,
  type PassageToReckon,
  reckonPassage,
  worstOf,
} from '../../routing/passage/reckonPassage';
import type { AlertThresholds } from '../alertThresholds';
import { OLD_AFTER_MS, oldestOf } from '../at/weatherAt';

const DEPARTURES = 8;
export const DEPARTURE_STEP_MS = 6 * HOUR_MS;

export interface DepartureTime {
  window: IsochroneDepartureWindow;
  passage: Passage;
  /** The worst hour, and another where there is clearly more wind or sea. Empty where nothing is known. */
  worst: PassageMoment[];
  /** 0 to 100, higher is better weather. Null when wind and sea aren't known all the way. */
  weatherScore: number | null;
}

type PassageJudging = Omit<Judging, 'isClimate' | 'isOld'> & { nowMs: number };

/** The same passage begun at other times, each judged, in the order of their departures. The page stays free meanwhile. */
export async function compareDepartureTimes(
  toReckon: PassageToReckon,
  judging: PassageJudging,
  signal?: AbortSignal,
): Promise<DepartureTime[]> {
  const breathe = breather();
  const passages: Passage[] = [];
  for (let i = 0; i < DEPARTURES; i++) {
    const departureMs = toReckon.departureMs + i * DEPARTURE_STEP_MS;
    passages.push(reckonPassage({ ...toReckon, departureMs }));
    await breathe();
    signal?.throwIfAborted();
  }
  const windows = rankedDepartures(passages.map((passage) => judgedPassage(passage, judging)));
  return passages.flatMap((passage) => {
    const window = windows.find(({ departureTime }) => departureTime.getTime() === passage.departureMs);
    const worst = worstHours(passage, judging.limits);
    return window ? [{ window, passage, worst, weatherScore: weatherScoreOf(passage) }] : [];
  });
}

function judgedPassage(passage: Passage, { nowMs, ...judging }: PassageJudging): IsochroneDepartureWindow {
  const used = passage.moments.flatMap(({ weather }) => [weather.wind, weather.sea]);
  const isOld = nowMs - (oldestOf(used) ?? nowMs) > OLD_AFTER_MS;
  return judgedDeparture(passage.found, passage.departureMs, { ...judging, isOld, isClimate: false });
}

const knotsOf = ({ weather }: PassageMoment) => Math.round(weather.wind?.value.speed ?? 0);
const metresOf = ({ weather }: PassageMoment) => Math.round(10 * (weather.sea?.value.height ?? 0)) / 10;

/** So much more wind or sea is worth telling beside the worst hour. */
const CLEARLY_MORE = [
  { amount: knotsOf, by: 3 },
  { amount: metresOf, by: 0.5 },
];

function worstHours({ moments }: Passage, limits: AlertThresholds): PassageMoment[] {
  const worst = worstOf(moments, limits);
  if (!worst) return [];
  const others = CLEARLY_MORE.flatMap(({ amount, by }) => {
    const highest = moments.reduce((most, moment) => (amount(moment) > amount(most) ? moment : most), worst);
    return amount(highest) >= amount(worst) + by ? [highest] : [];
  });
  return [worst, ...others];
}

function weatherScoreOf({ moments }: Passage): number | null {
  if (moments.some(({ weather }) => !weather.wind || !weather.sea)) return null;
  const windScore = Math.max(0, 100 - 2.5 * Math.max(...moments.map(knotsOf)));
  const waveScore = Math.max(0, 100 - 20 * Math.max(...moments.map(metresOf)));
  return Math.round((windScore + waveScore) / 2);
}

/**
 * Where the comparison begins: at the planned departure. When the sailor takes one of its rows, the others stay.
 */
export function firstDepartureToCompare(firstMs: number, plannedMs: number, nowMs: number): number {
  const row = (plannedMs - firstMs) / DEPARTURE_STEP_MS;
  const isAmongThem = Number.isInteger(row) && row >= 0 && row < DEPARTURES;
  return isAmongThem && firstMs >= nowMs ? firstMs : plannedMs;
}
