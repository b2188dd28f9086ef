import { ChevronDown, ChevronUp, OctagonAlert, WifiOff, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../i18n/texts';
import { firstNote, useChartRoom } from '../kit/chartRoom';
import { IconButton } from '../kit/IconButton';
import { common } from '../kit/texts';
import styles from './net.module.css';
import { formatServiceMessage, isUnreached } from './serviceMessage';
import { clearServiceErrors, useServiceErrors } from './serviceStatus';
import { api } from './texts';
import { useOfflineStatus } from './useOfflineStatus';

const FOLDS_AFTER_MS = 10_000;
/** On a narrower chart the list starts folded, and a missing network is then only an icon, so that it covers less. */
const MIN_WIDTH_TO_OPEN_PX = 680;

/**
 * Banner over the chart that lists the failing outside services. On a wide chart it unfolds whenever their number changes, and
 * folds again after ten seconds. If all of them are unreachable, the network is down: that is normal at sea, so it is a notice,
 * not an alert.
 */
export function ApiUnavailableBanner() {
  const t = useText();
  const online = useOfflineStatus((s) => s.online);
  const failing = useServiceErrors();
  // While the browser itself is offline, `OfflineBanner` reports that, and the unreachable services aren't listed here.
  const entries = online ? failing : failing.filter((entry) => !isUnreached(entry));
  const count = entries.length;
  const [open, setOpen] = useState(true);
  const isNarrow = useChartRoom(({ room }) => (room?.clientWidth ?? 0) < MIN_WIDTH_TO_OPEN_PX);
  useEffect(() => {
    if (count === 0) return;
    setOpen((useChartRoom.getState().room?.clientWidth ?? 0) >= MIN_WIDTH_TO_OPEN_PX);
    const timer = setTimeout(setOpen, FOLDS_AFTER_MS, false);
    return () => clearTimeout(timer);
  }, [count]);
  if (count === 0) return null;
  const isOffline = entries.every(isUnreached);
  const title = isOffline ? t(api.noConnection) : t(api.unavailable, { count });
  const Icon = isOffline ? WifiOff : OctagonAlert;
  const isIcon = isOffline && isNarrow && !open;
  return (
    <section
      className={`${styles.failing} ${isOffline ? styles.offline : ''} ${isIcon ? styles.atEdge : ''}`}
      role={isOffline ? 'status' : 'alert'}
      aria-label={title}
      {...firstNote}
    >
      <div className={styles.failingHead}>
        <Icon size={16} aria-hidden />
        {!isIcon && <strong>{open || isOffline ? title : count}</strong>}
        <IconButton
          icon={open ? ChevronUp : ChevronDown}
          label={t(open ? common.fold : common.unfold)}
          aria-expanded={open}
          onClick={() => setOpen(!open)}
        />
        {open && <IconButton icon={X} label={t(common.close)} onClick={clearServiceErrors} />}
      </div>
      {open && isOffline && (
        <p className={styles.failingList}>
          {entries.map(({ label }) => label).join(', ')}
          <br />
          {t(api.stillThere)}
        </p>
      )}
      {open && !isOffline && (
        <ul className={styles.failingList}>
          {entries.map((entry) => (
            <li key={entry.service}>
              <strong>{entry.label}</strong> — {formatServiceMessage(entry, t)}
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}
