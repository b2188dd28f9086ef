import { Gauge } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { useLanguage } from '../i18n/language';
import { useText } from '../i18n/texts';
import { Tooltip } from '../kit/Tooltip';
import { apiCallsToday, apiDailyLimit, onApiCount } from './apiCount';
import styles from './net.module.css';
import { api } from './texts';

/** Today's calls to the weather service, as a number (`used`) and as a text (`count`), and the daily limit as a text. */
export function useApiUsage() {
  const used = Math.round(useSyncExternalStore(onApiCount, apiCallsToday));
  const inNumbers = new Intl.NumberFormat(useLanguage((s) => s.language));
  return { used, count: inNumbers.format(used), limit: inNumbers.format(apiDailyLimit()) };
}

/** Shows how much of the weather service's free daily quota is used up. */
export function ApiUsageMeter() {
  const t = useText();
  const { used, count, limit } = useApiUsage();
  const percent = Math.min(100, (used / apiDailyLimit()) * 100);
  const level = percent >= 90 ? 'danger' : percent >= 70 ? 'warn' : null;
  return (
    <Tooltip content={t(api.usage, { count, limit })}>
      <div className={styles.meter}>
        <span style={{ color: `var(--${level ?? 'soft'})` }}>
          <Gauge size={12} aria-hidden /> {count}
        </span>
        <span className={styles.meterLimit}>/{Math.round(apiDailyLimit() / 1000)}k</span>
        <div className={styles.meterBar}>
          <div style={{ width: `${percent}%`, background: `var(--${level ?? 'accent'})` }} />
        </div>
      </div>
    </Tooltip>
  );
}
