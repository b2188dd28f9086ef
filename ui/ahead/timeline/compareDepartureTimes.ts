import { maxBy } from '../../../common/maxBy';
import { HOUR_MS } from '../../../common/utcTime';
import { pause } from '../../core/net/pause';
import { rankedDepartures } from '../../routing/departures/rankedDepartures';
import type { IsochroneDepartureWindow } from '../../routing/isochroneResult';
import { judgedPassage, type PassageJudging } from '../../routing/passage/judgedPassage';
import {
  type Passage,
  type PassageInput,
  type PassageMoment,
  simulatePassage,
  worstOf,
} from '../../routing/passage/simulatePassage';
import type { AlertThresholds } from '../../weather/alertThresholds';
import { USUAL_GUST_RATIO } from '../../weather/grib/decode/gribFile';
import { figuresOf } from '../../weather/reachedLimits';

const DEPARTURES = 8;
const DEPARTURE_STEP_MS = 6 * HOUR_MS;

/** A departure with its verdict, its passage and the worst weather on the way. */
export interface DepartureTime extends IsochroneDepartureWindow {
  passage: Passage;
  /**
   * The hour that is worst by the sailor's limits. The hours with the strongest wind, gusts and the highest waves are added if they
   * have clearly more. Empty where nothing is known.
   */
  worst: PassageMoment[];
  /** 0 to 100, higher is better weather. Null when wind and sea aren't known all the way. */
  weatherScore: number | null;
}

/** Judges the passage for departures six hours apart, the best first. Pauses after each, so that the page stays responsive. */
export async function compareDepartureTimes(
  passageInput: PassageInput,
  judging: PassageJudging,
  signal?: AbortSignal,
): Promise<DepartureTime[]> {
  const times: DepartureTime[] = [];
  for (let i = 0; i < DEPARTURES; i++) {
    const departureMs = passageInput.departureMs + i * DEPARTURE_STEP_MS;
    const passage = simulatePassage({ ...passageInput, departureMs });
    const judged = judgedPassage(passage, judging);
    times.push({
      ...judged,
      passage,
      worst: worstHours(passage, judging.limits, judged.route?.maxWind),
      weatherScore: weatherScoreOf(passage),
    });
    await pause(0, signal);
  }
  return rankedDepartures(times);
}

const knotsOf = ({ weather }: PassageMoment) => Math.round(weather.wind?.value.speed ?? 0);
const gustsOf = ({ weather }: PassageMoment) => Math.round(figuresOf(weather).gustKn ?? 0);
const metresOf = ({ weather }: PassageMoment) => Math.round(10 * (weather.sea?.value.height ?? 0)) / 10;

/** An hour with this many more knots of wind, of gusts or metres of sea is listed beside the worst one. */
const CLEARLY_MORE = [
  { amountOf: knotsOf, difference: 5 },
  { amountOf: gustsOf, difference: 5 },
  { amountOf: metresOf, difference: 1 },
];

function worstHours({ moments }: Passage, limits: AlertThresholds, maxWindKn = 0): PassageMoment[] {
  const worst = worstOf(moments, limits);
  // None of the known hours is the worst if the forecast ends in a stronger wind.
  if (!worst || Math.max(...moments.map(knotsOf)) < maxWindKn - 1) return [];
  const furtherHours = CLEARLY_MORE.flatMap(({ amountOf, difference }) => {
    const highest = maxBy(moments, amountOf);
    return highest && amountOf(highest) >= amountOf(worst) + difference ? [highest] : [];
  });
  return [...new Set([worst, ...furtherHours])];
}

function weatherScoreOf({ moments }: Passage): number | null {
  if (moments.some(({ weather }) => !weather.wind || !weather.sea)) return null;
  // Gusts count as the wind in which they are usual.
  const windKn = Math.max(
    ...moments.flatMap((moment) => [knotsOf(moment), gustsOf(moment) / USUAL_GUST_RATIO]),
  );
  const windScore = Math.max(0, 100 - 2.5 * windKn);
  const waveScore = Math.max(0, 100 - 20 * Math.max(...moments.map(metresOf)));
  return Math.round((windScore + waveScore) / 2);
}

/**
 * The first departure of the comparison: normally the planned one. When the sailor plans one of the departures listed,
 * the list stays as it is until its first departure has passed.
 */
export function firstDepartureToCompare(firstMs: number, plannedMs: number, nowMs: number): number {
  const row = (plannedMs - firstMs) / DEPARTURE_STEP_MS;
  const isListed = Number.isInteger(row) && row >= 0 && row < DEPARTURES;
  return isListed && firstMs >= nowMs ? firstMs : plannedMs;
}
