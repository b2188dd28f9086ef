import { HOUR_MS } from '../../../common/utcTime';
import { pause } from '../../core/net/pause';
import { judgedPassage, type PassageJudging } from '../passage/judgedPassage';
import { type PassageInput, simulatePassage } from '../passage/simulatePassage';
import { isAdvisable } from './rankedDepartures';

const STEP_MS = 6 * HOUR_MS;

/** Land and zones on the way are there at every departure, and a computed way leads round them. */
const WEATHER_ALONE = { closed: { affected: [], isChecking: false }, zones: [] };

/**
 * The first departure after the last compared one that can be advised, by the weather on the route as drawn. Null if there is none within
 * the forecast.
 */
export async function findLaterDeparture(
  passageInput: PassageInput,
  judging: PassageJudging,
  lastMs: number,
  signal?: AbortSignal,
): Promise<number | null> {
  for (let departureMs = lastMs + STEP_MS; ; departureMs += STEP_MS) {
    const passage = simulatePassage({ ...passageInput, departureMs });
    if (passage.outcome.isPartialRoute) return null;
    const judged = judgedPassage(passage, { ...judging, ...WEATHER_ALONE });
    if (!judged.isUnsettled && isAdvisable(judged)) return departureMs;
    await pause(0, signal);
  }
}
