import { ChevronDown, ChevronUp, OctagonAlert, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../i18n/texts';
import { keepFree } from '../kit/floating';
import { IconButton } from '../kit/IconButton';
import { common } from '../kit/texts';
import styles from './net.module.css';
import { formatServiceMessage } from './serviceMessage';
import { clearServiceErrors, useServiceErrors } from './serviceStatus';
import { api } from './texts';

const FOLDS_AFTER_MS = 10_000;

/** Over the chart: the outside services that fail now. Opens when their number changes, then folds by itself. */
export function ApiUnavailableBanner() {
  const t = useText();
  const entries = useServiceErrors();
  const count = entries.length;
  const [open, setOpen] = useState(true);
  useEffect(() => {
    if (count === 0) return;
    setOpen(true);
    const timer = setTimeout(setOpen, FOLDS_AFTER_MS, false);
    return () => clearTimeout(timer);
  }, [count]);
  if (count === 0) return null;
  const title = `${count} ${count === 1 ? 'service' : 'services'} ${t(api.unavailable)}`;
  return (
    <section className={styles.failing} {...keepFree} role="alert" aria-label={title}>
      <div className={styles.failingHead}>
        <OctagonAlert size={16} aria-hidden />
        <strong>{open ? title : count}</strong>
        <IconButton
          icon={open ? ChevronUp : ChevronDown}
          label={t(open ? common.fold : common.unfold)}
          aria-expanded={open}
          onClick={() => setOpen(!open)}
        />
        {open && <IconButton icon={X} label={t(common.close)} onClick={clearServiceErrors} />}
      </div>
      {open && (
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
