import { ChevronDown, ChevronUp } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { signalIcon } from '../../core/kit/signals';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import styles from './danger.module.css';
import { watch } from './texts';
import { useRouteWatch } from './useRouteWatch';
import { newsLines } from './watchTexts';

/**
 * Strip at the sidebar's foot with the worst finding of the route watch in one line. A click lists all findings above it.
 */
export function RouteAlertStrip() {
  const t = useText();
  const findings = useRouteWatch((s) => s.findings);
  const hasRoute = useUserRoutes((s) => activePassage(s) !== null);
  const [isOpen, setIsOpen] = useState(false);
  const lines = findings ? newsLines(findings, t) : [];
  const [worst] = lines;
  if (!worst) {
    return (
      <p className={`${styles.strip} ${styles.message} ${kit.note}`} role="status">
        {t(hasRoute ? watch.checking : watch.noRoute)}
      </p>
    );
  }
  const FoldIcon = isOpen ? ChevronDown : ChevronUp;
  return (
    <div className={styles.strip}>
      {isOpen && (
        <ul className={styles.news}>
          {lines.map(({ severity, text }) => (
            <li key={text} className={styles.alert}>
              <SeverityIcon severity={severity} />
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
          <SeverityIcon severity={worst.severity} />
          <span>{worst.short}</span>
          {lines.length > 1 && <b>+{lines.length - 1}</b>}
          <FoldIcon size={16} aria-hidden />
        </button>
      </div>
    </div>
  );
}

function SeverityIcon({ severity }: { severity: 'danger' | 'warning' }) {
  const signal = severity === 'danger' ? 'danger' : 'warn';
  const Icon = signalIcon[signal];
  return <Icon size={16} color={`var(--${signal})`} aria-hidden />;
}
