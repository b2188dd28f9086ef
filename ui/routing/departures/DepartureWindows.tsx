import { Star } from 'lucide-react';
import { HOUR_MS } from '../../../common/utcTime';
import { formatDate, formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { Chip, Notice, type Signal } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import {
  type IsochroneDepartureWindow,
  type IsochroneResult,
  type RoutedRoute,
  withUnknownSea,
} from '../isochroneResult';
import { formatDaysHoursMinutes } from '../panel/durations';
import { scoreText } from '../panel/RoutingResults';
import styles from '../routing.module.css';
import type { DepartureVerdict } from '../scores';
import { departures as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { formatUtcSlotLabel } from './departureWindows';

const SIGNALS: Record<DepartureVerdict, Signal> = { GO: 'good', CAUTION: 'warn', WAIT: 'danger' };

/** "Sat 02:10" */
function utcEtaLabel(departure: Date, hours: number): string {
  const arrival = new Date(departure.getTime() + hours * HOUR_MS);
  const weekday = formatDate(arrival.getTime(), { weekday: 'short', timeZone: 'UTC' });
  return `${weekday} ${arrival.toISOString().slice(11, 16)}`;
}

/** The next departures side by side, and which of them is best. */
export function DepartureWindows({ result }: { result: IsochroneResult }) {
  const t = useText();
  const now = useNow(60_000);
  const isSearching = useIsochroneRouting((s) => s.status === 'computing');
  const { departureWindows: windows = [], windowsParetoIndex, selectedParetoIndex, notices = [] } = result;
  // Labels are whole hours: who leaves now still does so a moment later.
  const best = windows.find(
    ({ verdict, departureTime }) => verdict !== 'WAIT' && departureTime.getTime() > now - HOUR_MS,
  );
  return (
    <div className={styles.stack}>
      {windowsParetoIndex !== selectedParetoIndex && <Notice signal="warn">{t(texts.formerRoute)}</Notice>}
      {notices.some(({ text }) => text === 'climate') && <Notice signal="warn">{t(texts.climate)}</Notice>}
      {best ? (
        <Notice
          signal={SIGNALS[best.verdict]}
          icon={Star}
          title={t(isSearching ? texts.bestSoFar : texts.best, {
            departure: formatUtcSlotLabel(best.departureTime),
          })}
        >
          {best.route && formatDaysHoursMinutes(best.route.totalTimeHours)} · {best.verdict}
          {best.reason && ` · ${t(texts[best.reason])}`}
        </Notice>
      ) : (
        !isSearching && <Notice signal="danger">{t(texts.noneBest)}</Notice>
      )}
      <Section title={t(texts.matrixTitle)}>
        <div className={styles.wide}>
          <table className={styles.rows}>
            <thead>
              <tr>
                {[
                  texts.duration,
                  texts.eta,
                  texts.avgWind,
                  texts.maxWind,
                  texts.maxWave,
                  texts.safety,
                  texts.comfort,
                  texts.score,
                ].map((head) => (
                  <th key={head[0]} scope="col">
                    {t(head)}
                  </th>
                ))}
              </tr>
            </thead>
            {windows.map((window) => (
              <WindowRows key={window.label} window={window} isBest={window === best} t={t} />
            ))}
          </table>
        </div>
      </Section>
    </div>
  );
}

interface WindowRowsProps {
  window: IsochroneDepartureWindow;
  isBest: boolean;
  t: TextLookup;
}

function WindowRows({ window, isBest, t }: WindowRowsProps) {
  const { departureTime, verdict, reason, score } = window;
  // A passage that isn't known to its end has no figures to compare.
  const route = score > 0 ? window.route : null;
  const cells: ((route: RoutedRoute) => string | null)[] = [
    (r) => formatDaysHoursMinutes(r.totalTimeHours),
    (r) => utcEtaLabel(departureTime, r.totalTimeHours),
    (r) => (r.meanWind === undefined ? null : `${r.meanWind.toFixed(0)} kts`),
    (r) => `${r.maxWind.toFixed(0)} kts`,
    (r) => withUnknownSea(r, `${formatNumber(r.maxWave, 1)} m`, '≥'),
    (r) => scoreText(r, r.safetyScore, t),
    (r) => scoreText(r, r.comfortScore, t),
    () => score.toFixed(0),
  ];
  return (
    <tbody>
      <tr>
        <th scope="rowgroup" colSpan={cells.length}>
          <div className={styles.chips}>
            <b className={styles.departure}>{formatUtcSlotLabel(departureTime)}</b>
            {isBest && <Star size={12} aria-label={t(texts.isBest)} color="var(--chosen)" />}
            <Chip signal={SIGNALS[verdict]}>{verdict}</Chip>
            {reason && <span className={styles.soft}>{t(texts[reason])}</span>}
          </div>
        </th>
      </tr>
      {route && (
        <tr className={styles.figures}>
          {cells.map((cell, i) => (
            <td key={i}>{cell(route) ?? UNKNOWN}</td>
          ))}
        </tr>
      )}
    </tbody>
  );
}
