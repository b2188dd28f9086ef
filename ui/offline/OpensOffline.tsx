/*
 * Looks in the installed cache for the entry that shows a complete installation, and repeats this
 * at messages from the service worker.
 */
import { useEffect, useState } from 'react';
import { CACHE_NAME, INSTALLED_FILES } from '../../common/responseCaches';
import { useText } from '../core/i18n/texts';
import { Chip, Notice } from '../core/kit/signals';
import { desktopBridge } from '../core/net/desktopBridge';
import { subscribeSwMessages } from '../core/net/interceptor';
import { offline as texts } from './texts';

/** Says whether the page opens without a network. The desktop program always does. */
export function OpensOffline() {
  const t = useText();
  const [isWhole, setIsWhole] = useState(false);
  // Browsers offer service workers only in secure contexts, such as HTTPS or localhost.
  const canInstall = 'serviceWorker' in navigator;
  useEffect(() => {
    if (!canInstall) return;
    const look = async () => {
      const cache = await caches.open(CACHE_NAME);
      setIsWhole((await cache.keys()).some(({ url }) => url.endsWith(INSTALLED_FILES)));
    };
    void look();
    // The returned function ends the subscription when the component unmounts.
    return subscribeSwMessages(() => void look());
  }, [canInstall]);
  // Comes after the hooks, which React needs in the same order at every render.
  if (desktopBridge()) return null;
  if (isWhole) return <Chip signal="good">{t(texts.opensOffline)}</Chip>;
  return <Notice signal="warn">{t(canInstall ? texts.notOfflineYet : texts.notOverHttp)}</Notice>;
}
