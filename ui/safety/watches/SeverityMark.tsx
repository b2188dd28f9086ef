import { useText } from '../../core/i18n/texts';
import styles from './watches.module.css';
import { severities } from './watchScheduleTexts';
import type { WatchSeverity } from './watchSlots';

/** The weather of a watch: a word with a coloured dot. */
export function SeverityMark({ severity }: { severity: WatchSeverity }) {
  const t = useText();
  return (
    <span className={styles.severity} data-severity={severity}>
      {t(severities[severity])}
    </span>
  );
}
