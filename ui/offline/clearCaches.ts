import { CACHE_NAME } from '../../common/responseCaches';
import { unlistAllTiles } from '../../common/tileList';
import { postClearCaches } from '../core/net/interceptor';
import { forgetAreas } from '../weather/areas/useForecastAreas';
import { invalidateTileList } from './routeTiles';

/** Deletes everything that can be fetched again: tiles, responses of services, forecasts. The program's own files stay. */
export async function clearCaches(): Promise<void> {
  await unlistAllTiles();
  for (const name of await caches.keys()) if (name !== CACHE_NAME) await caches.delete(name);
  invalidateTileList();
  postClearCaches(); // the interceptor may have stored more in the meantime
  await forgetAreas();
}
