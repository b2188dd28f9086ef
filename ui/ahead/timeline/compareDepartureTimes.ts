import { HOUR_MS } from '../../../common/utcTime';
import { pause } from '../../core/net/pause';
import { rankedDepartures } from '../../routing/departures/judgedDeparture';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import { judgedPassage, type PassageJudging } from '../../routing/passage/judgedPassage';
import {
  type Passage,
  type PassageMoment,
  type PassageToReckon,
  reckonPassage,
  worstOf,
} from '../../routing/passage/reckonPassage';
import type { AlertThresholds } from '../../weather/alertThresholds';

const DEPARTURES = 8;
const DEPARTURE_STEP_MS = 6 * HOUR_MS;

export interface DepartureTime extends IsochroneDepartureWindow {
  passage: Passage;
  /** The worst hour, and another where there is clearly more wind or sea. Empty where nothing is known. */
  worst: PassageMoment[];
  /** 0 to 100, higher is better weather. Null when wind and sea aren't known all the way. */
  weatherScore: number | null;
}

/** The same passage begun at other times, each judged, the best first. The page stays free meanwhile. */
export async function compareDepartureTimes(
  toReckon: PassageToReckon,
  judging: PassageJudging,
  signal?: AbortSignal,
): Promise<DepartureTime[]> {
  const times: DepartureTime[] = [];
  for (let i = 0; i < DEPARTURES; i++) {
    const departureMs = toReckon.departureMs + i * DEPARTURE_STEP_MS;
    const passage = reckonPassage({ ...toReckon, departureMs });
    times.push({
      ...judgedPassage(passage, judging),
      passage,
      worst: worstHours(passage, judging.limits),
      weatherScore: weatherScoreOf(passage),
    });
    await pause(0, signal); // a long passage takes half of what the page may stand still
  }
  return rankedDepartures(times);
}

const knotsOf = ({ weather }: PassageMoment) => Math.round(weather.wind?.value.speed ?? 0);
const metresOf = ({ weather }: PassageMoment) => Math.round(10 * (weather.sea?.value.height ?? 0)) / 10;

/** So much more wind or sea is worth telling beside the worst hour. */
const CLEARLY_MORE = [
  { amount: knotsOf, by: 5 },
  { amount: metresOf, by: 1 },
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
