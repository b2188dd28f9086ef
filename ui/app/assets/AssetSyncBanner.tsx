/*
 * Turns the status reported by the desktop program into a strip with a count of bundles, a count
 * of bytes and a progress bar. It renders nothing outside the two working phases, which includes
 * having no status at all.
 */
import { Progress } from '@mantine/core';
import { Download } from 'lucide-react';
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { formatBytes } from '../../core/kit/formatBytes';
import { Notice } from '../../core/kit/signals';
import { desktopBridge } from '../../core/net/desktopBridge';
import { useHostStatus } from '../../core/net/useHostStatus';
import styles from './assets.module.css';
import { assetSync as texts } from './texts';

/** The progress of the desktop program's download of images and texts for use offline. */
export function AssetSyncBanner() {
  const t = useText();
  const status = useHostStatus(desktopBridge()?.assetSync);
  if (status?.phase !== 'downloading' && status?.phase !== 'extracting') return null;
  // `totalBundles` has no default on purpose: while it is undefined the count is left out, whereas
  // a missing `completedBundles` reads as 0.
  const { totalBundles, completedBundles = 0, currentBundle } = status;
  const { totalBytesReceived: received = 0, totalBytesNeeded: needed = 0 } = status;
  // Received 30 of 40 bytes gives 75. A needed size of 0 gives 0 instead of a division by zero,
  // and receiving more than announced stops at 100.
  const percent = needed > 0 ? Math.min(100, Math.round((100 * received) / needed)) : 0;
  return (
    <Notice strip signal="info" icon={Download}>
      <div className={styles.line} aria-live="off">
        <strong>{t(texts.title)}</strong>
        {totalBundles !== undefined && <span>{`· ${completedBundles}/${totalBundles}`}</span>}
        {currentBundle && <span className={styles.bundle}>{`· ${currentBundle}`}</span>}
        <span className={styles.bytes}>
          {formatBytes(received)} / {formatBytes(needed)} ({formatWithUnit(percent, '%')})
        </span>
      </div>
      <Progress value={percent} size={4} color="blue" aria-label={t(texts.title)} />
    </Notice>
  );
}
