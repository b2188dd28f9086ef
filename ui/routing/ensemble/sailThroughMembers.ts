import { TextError } from '../../core/i18n/textError';
import { shownWeights } from '../departures/computeDepartureWindows';
import type { IsochroneResult } from '../isochroneResult';
import { type PassageRequest, preparePassage } from '../preparePassage';
import { ensembleRouting as texts } from '../texts';
import { computeEnsembleRoutes } from './computeEnsembleRoutes';
import type { EnsembleBundle } from './ensembleBundle';
import { membersFor } from './members';

interface SailOptions {
  signal: AbortSignal;
  /** Progress of fetching the forecasts of the ensemble's members. */
  onWeather(done: number, total: number, isWaiting: boolean): void;
  /** Progress of computing a route for each member. */
  onProgress(done: number, total: number): void;
}

/**
 * Computes the passage of a routing result again in the forecast of each ensemble member. Null if the boat arrives in none of
 * them. Throws a `TextError` if there is no forecast for the passage.
 */
export async function sailThroughMembers(
  request: PassageRequest,
  result: IsochroneResult,
  { signal, onWeather, onProgress }: SailOptions,
): Promise<EnsembleBundle | null> {
  const passage = await preparePassage(request, signal, () => {});
  if (passage.weather.source === 'climatology') throw new TextError(texts.tooFarAhead);
  const { totalTimeHours } = result.optimizedRoute;
  const members = await membersFor(passage, request.gribFile, totalTimeHours, signal, onWeather);
  signal.throwIfAborted();
  const task = { ...passage.task, weights: shownWeights(result) };
  return computeEnsembleRoutes(task, result, members, { signal, onProgress });
}
