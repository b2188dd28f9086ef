import type { LatLng } from '../../../common/sphere';
import type { AskOptions, Settled } from '../../core/net/ask';
import { fetchNoaaTidalSeries } from './noaaStreams';
import { getShomTidalCurrents } from './shomCurrentService';
import type { TidalStationSeries } from './tidalStation';
import { getUkhoTidalCurrents, isUkhoConfigured } from './ukhoTidalService';

const NOTHING = { phase: 'nothing' } as const;

/** All that is known of the tidal streams around a place from the beginning of a moment's UTC day on. */
export async function fetchTidalCurrents(
  at: LatLng,
  timeMs: number,
  options: AskOptions & { stations?: number; days?: number } = {},
): Promise<Settled<TidalStationSeries[]>> {
  const builtIn = getShomTidalCurrents(at.lat, at.lng, timeMs, options.days);
  const answers = await Promise.all([
    fetchNoaaTidalSeries(at, timeMs, options),
    isUkhoConfigured() ? getUkhoTidalCurrents(at, timeMs, options) : NOTHING,
  ]);
  const value = [...answers.flatMap((found) => (found.phase === 'ready' ? found.value : [])), ...builtIn];
  const failure = answers.find(({ phase }) => phase === 'failed');
  if (value.length === 0) return failure ?? NOTHING;
  const oldest = answers.flatMap((found) => (found.phase === 'ready' ? [found] : []));
  return {
    phase: 'ready',
    value,
    fetchedAt: Math.min(Date.now(), ...oldest.map(({ fetchedAt }) => fetchedAt)),
    isOld: oldest.some(({ isOld }) => isOld),
  };
}
