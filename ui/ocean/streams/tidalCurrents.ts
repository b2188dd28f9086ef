import type { LatLng } from '../../../common/sphere';
import type { AskOptions, Settled } from '../../core/net/ask';
import { fetchNoaaTidalSeries } from './noaaStreams';
import { getShomTidalCurrents } from './shomCurrentService';
import type { TidalStationSeries } from './tidalStation';

/** All that is known of the tidal streams around a place on the UTC day of a moment. */
export async function fetchTidalCurrents(
  at: LatLng,
  timeMs: number,
  options: AskOptions = {},
): Promise<Settled<TidalStationSeries[]>> {
  const builtIn = getShomTidalCurrents(at.lat, at.lng, timeMs);
  const fetched = await fetchNoaaTidalSeries(at, timeMs, options);
  const known = { fetchedAt: Date.now(), isOld: false, ...fetched };
  const value = [...(fetched.phase === 'ready' ? fetched.value : []), ...builtIn];
  return value.length > 0 ? { ...known, phase: 'ready', value } : fetched;
}
