import { Star } from 'lucide-react';
import { HOUR_MS } from '../../../common/utcTime';
import { formatDate } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { UNKNOWN } from '../../core/kit/Figures';
import { Section } from '../../core/kit/Panel';
import { Chip, Notice, type Signal } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import type {
  DepartureVerdict,
  IsochroneDepartureWindow,
  IsochroneResult,
  RoutedRoute,
} from '../isochroneResult';
import { formatDaysHoursMinutes } from '../panel/durations';
import { scoreText } from '../panel/RoutingResults';
import styles from '../routing.module.css';
import { departures as texts } from '../texts';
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
          title={t(texts.best, { departure: formatUtcSlotLabel(best.departureTime) })}
        >
          {best.route && formatDaysHoursMinutes(best.route.totalTimeHours)} · {best.verdict}
          {best.reason && ` · ${t(texts[best.reason])}`}
        </Notice>
      ) : (
        <Notice signal="danger">{t(texts.noneBest)}</Notice>
      )}
      <Section title={t(texts.matrixTitle)}>
        <div className={styles.wide}>
          <table className={styles.rows}>
            <thead>
              <tr>
                {[
                  texts.time,
                  texts.verdict,
                  texts.duration,
                  texts.eta,
                  texts.avgWind,
                  texts.maxWind,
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
            <tbody>
              {windows.map((window) => (
                <WindowRow key={window.label} window={window} isBest={window === best} t={t} />
              ))}
            </tbody>
          </table>
        </div>
      </Section>
    </div>
  );
}

interface WindowRowProps {
  window: IsochroneDepartureWindow;
  isBest: boolean;
  t: TextLookup;
}

function WindowRow({ window, isBest, t }: WindowRowProps) {
  const { departureTime, verdict, reason, score } = window;
  // A passage that isn't known to its end has no figures to compare.
  const route = score > 0 ? window.route : null;
  const cells: ((route: RoutedRoute) => string | null)[] = [
    (r) => formatDaysHoursMinutes(r.totalTimeHours),
    (r) => utcEtaLabel(departureTime, r.totalTimeHours),
    (r) => (r.meanWind === undefined ? null : `${r.meanWind.toFixed(0)} kts`),
    (r) => `${r.maxWind.toFixed(0)} kts`,
    (r) => scoreText(r, r.safetyScore, t),
    (r) => scoreText(r, r.comfortScore, t),
    () => score.toFixed(0),
  ];
  return (
    <tr>
      <th scope="row">
        {formatUtcSlotLabel(departureTime)}{' '}
        {isBest && <Star size={12} aria-label={t(texts.isBest)} color="var(--chosen)" />}
        {reason && <div className={styles.soft}>{t(texts[reason])}</div>}
      </th>
      <td>
        <Chip signal={SIGNALS[verdict]}>{verdict}</Chip>
      </td>
      {cells.map((cell, i) => (
        <td key={i}>{(route && cell(route)) ?? UNKNOWN}</td>
      ))}
    </tr>
  );
}
