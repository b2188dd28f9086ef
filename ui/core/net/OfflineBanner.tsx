import { API_CACHE, TILE_CACHE } from '../../../common/responseCaches';
import { useText } from '../i18n/texts';
import { Notice } from '../kit/signals';
import { offline } from './texts';
import { useOfflineStatus } from './useOfflineStatus';

/** Across the window while there is no network: what there is to work with. */
export function OfflineBanner() {
  const t = useText();
  const online = useOfflineStatus((s) => s.online);
  const stats = useOfflineStatus((s) => s.cacheStats);
  if (online) return null;
  const [tiles, weather] = [stats?.[TILE_CACHE] ?? 0, stats?.[API_CACHE] ?? 0];
  const hasData = tiles + weather > 0;
  return (
    <Notice strip signal={hasData ? 'warn' : 'danger'}>
      <strong>{t(offline.bannerOffline)}</strong>{' '}
      {hasData ? `(${t(offline.bannerCachedData, { tiles, weather })})` : t(offline.bannerNoCache)}
    </Notice>
  );
}
