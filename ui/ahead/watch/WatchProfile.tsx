import type { CSSProperties } from 'react';
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { hasArrived } from '../../routing/passage/wayAhead';
import { useRouteWatch } from '../danger/useRouteWatch';
import type { ForecastConfidence } from './forecastConfidence';
import { predictive } from './predictiveTexts';
import { RouteWindChart } from './RouteWindChart';
import styles from './watch.module.css';

/** The section "Profile" of the tab "Watch": a diagram of the wind on the way, and how stable its forecast is. */
export function WatchProfile() {
  const t = useText();
  const findings = useRouteWatch((s) => s.findings);
  if (!findings || hasArrived(findings.passage)) return null;
  const { passage, confidence } = findings;
  const isKnown = passage.moments.some(({ weather }) => weather.wind);
  return (
    <Section title={t(predictive.profileSection)}>
      <div className={kit.stack}>
        <h4 className={styles.title}>{t(predictive.windProfile)}</h4>
        {isKnown ? (
          <RouteWindChart passage={passage} />
        ) : (
          <p className={kit.note}>{t(predictive.noProfile)}</p>
        )}
        <Stability confidence={confidence} />
      </div>
    </Section>
  );
}

const signalOf = (score: number) => (score >= 75 ? 'good' : score >= 50 ? 'warn' : 'danger');

function Stability({ confidence }: { confidence: ForecastConfidence | null }) {
  const t = useText();
  if (!confidence) {
    return (
      <div>
        <h4 className={styles.title}>{t(predictive.confidence)}</h4>
        <p className={kit.note}>{t(predictive.notCompared)}</p>
      </div>
    );
  }
  const { score, trend, pressureSpread, windSpread } = confidence;
  const colours = { width: `${score}%`, background: `var(--${signalOf(score)})` } as CSSProperties;
  return (
    <div className={kit.stack}>
      <h4 className={styles.title}>
        {t(predictive.confidence)} {formatWithUnit(score, '%')}
      </h4>
      <div className={styles.bar} aria-hidden>
        <span style={colours} />
      </div>
      <p className={kit.note}>
        {t(predictive[`trend_${trend}`])} · P±{pressureSpread} W±{windSpread}
      </p>
    </div>
  );
}
