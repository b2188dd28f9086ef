import { useMemo } from 'react';
import { useText } from '../core/i18n/texts';
import { Busy, Failed } from '../core/kit/phases';
import { Notice, StateMark } from '../core/kit/signals';
import { useNow } from '../core/kit/useNow';
import { chartTimeOf } from './chart/chartTime';
import { useForecastGrid } from './chart/useForecastGrid';
import { useForecastView } from './chart/useForecastView';
import { knows, spotOf } from './chart/weatherSpot';
import type { ForecastClock } from './ForecastTimeSlider';
import { weather } from './texts';
import { clockText, formatUpdatedAgo } from './times';
import styles from './weather.module.css';

const STEP_MS = 15_000;

/** How old the forecast on the chart is; null without one. Keeps up with the clock. */
export function useForecastAge(): string | null {
  const fetchedAt = useForecastGrid((s) => s.grid?.fetchedAt);
  const now = useNow(STEP_MS);
  return fetchedAt === undefined ? null : formatUpdatedAgo(fetchedAt, now);
}

/** Whether the forecast leaves the chart empty: an empty sea would look like a calm. */
function useNothingToShow({ today, forecastDay, forecastHour }: ForecastClock): boolean {
  const points = useForecastGrid((s) => s.grid?.points);
  const viewMode = useForecastView((s) => s.viewMode);
  return useMemo(() => {
    const time = chartTimeOf(today, forecastDay, forecastHour);
    return points !== undefined && !points.some((point) => knows(spotOf(point, time), viewMode));
  }, [points, viewMode, today, forecastDay, forecastHour]);
}

/** Whether the forecast is on its way, has failed, lacks what is shown, or how old it is; and who made it. */
export function ForecastStatus(clock: ForecastClock) {
  const t = useText();
  const { load, reload } = useForecastGrid();
  const viewMode = useForecastView((s) => s.viewMode);
  const isEmpty = useNothingToShow(clock);
  const age = useForecastAge();
  return (
    <>
      {load.phase === 'loading' && (
        <div>
          <Busy percent={load.percent} label={t(weather.loading)} />
          <span className={styles.soft}>
            {load.waitsUntilMs
              ? t(weather.waits, { time: clockText(load.waitsUntilMs) })
              : t(weather.loading)}
          </span>
        </div>
      )}
      {load.phase === 'failed' && (
        <Failed title={t(weather.failed)} onRetry={reload}>
          {load.message}
        </Failed>
      )}
      {isEmpty && load.phase === 'idle' && (
        <Notice signal="warn">{t(weather.noData, { what: t(weather[viewMode]) })}</Notice>
      )}
      <div className={styles.source}>
        {age && <StateMark condition="connected">{t(weather.lastUpdated, { time: age })}</StateMark>}
        {age && ' · '}
        <a href="https://open-meteo.com/" target="_blank" rel="noreferrer">
          {t(weather.sourceOpenMeteo)}
        </a>
      </div>
    </>
  );
}
