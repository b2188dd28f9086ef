import type { LatLng } from '../../../common/sphere';
import type { AskOptions, Settled } from '../../core/net/ask';
import { fetchNoaaTidalSeries } from './noaaStreams';
import { getShomTidalCurrents } from './shomCurrentService';
import type { TidalStationSeries } from './tidalStation';
import { getUkhoTidalCurrents, isUkhoConfigured } from './ukhoTidalService';

const NOTHING = { phase: 'nothing' } as const;

/**
 * The tidal streams around a place from all sources. The predictions begin at the start of the UTC day of `timeMs`, those of
 * British stations at `timeMs` itself. The result is "ready" if any source has data.
 */
export async function fetchTidalCurrents(
  place: LatLng,
  timeMs: number,
  options: AskOptions & { stations?: number; days?: number } = {},
): Promise<Settled<TidalStationSeries[]>> {
  const builtIn = getShomTidalCurrents(place.lat, place.lng, timeMs, options.days);
  const answers = await Promise.all([
    fetchNoaaTidalSeries(place, timeMs, options),
    isUkhoConfigured() ? getUkhoTidalCurrents(place, timeMs, options) : NOTHING,
  ]);
  const value = [...answers.flatMap((answer) => (answer.phase === 'ready' ? answer.value : [])), ...builtIn];
  const failure = answers.find(({ phase }) => phase === 'failed');
  if (value.length === 0) return failure ?? NOTHING;
  const readyAnswers = answers.flatMap((answer) => (answer.phase === 'ready' ? [answer] : []));
  return {
    phase: 'ready',
    value,
    fetchedAt: Math.min(Date.now(), ...readyAnswers.map(({ fetchedAt }) => fetchedAt)),
    isOld: readyAnswers.some(({ isOld }) => isOld),
  };
}
