import { WifiOff } from 'lucide-react';
import { API_CACHE, PRELOAD_CACHE, TILE_CACHE } from '../../../common/responseCaches';
import { useText } from '../i18n/texts';
import { Notice } from '../kit/signals';
import styles from './net.module.css';
import { api, offline } from './texts';
import { useOfflineStatus } from './useOfflineStatus';

/** A strip across the chart while the browser is offline: shows what still works, and how much is stored. */
export function OfflineBanner() {
  const t = useText();
  const online = useOfflineStatus((s) => s.online);
  const stats = useOfflineStatus((s) => s.cacheStats);
  if (online) return null;
  const tiles = (stats?.[TILE_CACHE] ?? 0) + (stats?.[PRELOAD_CACHE] ?? 0);
  const weather = stats?.[API_CACHE] ?? 0;
  return (
    <Notice strip signal="info" icon={WifiOff}>
      <strong>{t(api.noConnection)}</strong> {t(api.stillThere)}{' '}
      {tiles + weather > 0 && <span className={styles.stored}>{t(offline.stored, { tiles, weather })}</span>}
    </Notice>
  );
}
