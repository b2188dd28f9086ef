import { ChevronDown, ChevronUp } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { signalIcon } from '../../core/kit/signals';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from './danger.module.css';
import { watch } from './texts';
import { useRouteWatch } from './useRouteWatch';
import { newsLines } from './watchTexts';

/** What the watch over the route has found, at the sidebar's foot: the worst in one line, which unfolds the rest above it. */
export function RouteAlertStrip() {
  const t = useText();
  const found = useRouteWatch((s) => s.found);
  const hasRoute = useUserRoutes((s) => activePassage(s) !== null);
  const [isOpen, setIsOpen] = useState(false);
  const lines = found ? newsLines(found, t) : [];
  const [worst] = lines;
  if (!worst) {
    return (
      <p className={`${styles.strip} ${styles.soft}`} role="status">
        {t(hasRoute ? watch.checking : watch.noRoute)}
      </p>
    );
  }
  const Fold = isOpen ? ChevronDown : ChevronUp;
  return (
    <div className={styles.strip}>
      {isOpen && (
        <ul className={styles.news}>
          {lines.map(({ severity, text }) => (
            <li key={text} className={styles.alert}>
              <Sign severity={severity} />
              {text}
            </li>
          ))}
        </ul>
      )}
      <div role="status">
        <button
          type="button"
          className={styles.worst}
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          <Sign severity={worst.severity} />
          <span>{worst.short}</span>
          {lines.length > 1 && <b>+{lines.length - 1}</b>}
          <Fold size={16} aria-hidden />
        </button>
      </div>
    </div>
  );
}

function Sign({ severity }: { severity: 'danger' | 'warning' }) {
  const signal = severity === 'danger' ? 'danger' : 'warn';
  const Icon = signalIcon[signal];
  return <Icon size={16} color={`var(--${signal})`} aria-hidden />;
}
