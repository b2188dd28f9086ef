import { TextError } from '../../core/i18n/textError';
import { shownWeights } from '../departures/departureWindows';
import type { IsochroneResult } from '../isochroneResult';
import { type PassageRequest, preparePassage } from '../preparePassage';
import { ensembleRouting as texts } from '../texts';
import type { EnsembleBundle } from './ensembleBundle';
import { computeEnsembleRoutes } from './ensembleRoutes';
import { membersFor } from './members';

interface SailOptions {
  signal: AbortSignal;
  /** Of fetching the members, then of sailing through them. */
  onWeather(done: number, total: number, isWaiting: boolean): void;
  onProgress(done: number, total: number): void;
}

/** The passage of a result through every member there is. Throws with a text for the sailor. */
export async function sailThroughMembers(
  wanted: PassageRequest,
  result: IsochroneResult,
  { signal, onWeather, onProgress }: SailOptions,
): Promise<EnsembleBundle | null> {
  const passage = await preparePassage(wanted, signal, () => {});
  if (passage.weather.source === 'climatology') throw new TextError(texts.tooFarAhead);
  const { totalTimeHours } = result.optimizedRoute;
  const members = await membersFor(passage, wanted.gribFile, totalTimeHours, signal, onWeather);
  signal.throwIfAborted();
  const task = { ...passage.task, weights: shownWeights(result) };
  return computeEnsembleRoutes(task, result, members, { signal, onProgress });
}
