/*
 * Renders forecasts as a wide table with a column for each hour, which scrolls sideways and lets
 * the sailor choose the time shown on the chart. A click or an arrow key is turned into an index
 * into `times`, and `showTime` passes that time to the session. The choice comes back through
 * `useShownTime` and only moves an overlay, while the memoized `Cells` stay as they are. Columns,
 * overlays and scroll positions are all computed from `COLUMN_PX`.
 */
import {
  Cloud,
  CloudDrizzle,
  CloudFog,
  CloudLightning,
  CloudMoon,
  CloudRain,
  CloudSnow,
  CloudSun,
  type LucideIcon,
  Moon,
  Sun,
} from 'lucide-react';
import { type KeyboardEvent, type MouseEvent, memo, useEffect, useRef } from 'react';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { useNow } from '../../core/kit/useNow';
import { showTime, useShownTime } from '../../core/session/useShown';
import { modelComparison } from '../models/comparisonTexts';
import { WAVE_MODEL_LABELS } from '../models/waveModels';
import { skies as skyTexts, timeline as texts } from './texts';
import styles from './timeline.module.css';
import { skyOf, type TimelineMetric, timelineCellColors } from './timelineCells';
import type { Skies, TimelineRow, TimelineRows } from './timelineRows';
import { TIMELINE_MODEL_LABELS } from './useModelTimeline';

const COLUMN_PX = 58;
/** Hours before the present or chosen one that stay visible. */
const PAST_HOURS = 4;

interface HourGridProps extends TimelineRows {
  metric: TimelineMetric;
  skies?: Skies;
  isBusy: boolean;
}

/** Table of hours. Now and the chosen hour are marked by overlays, so that the table's many cells aren't rendered again. */
export function HourGrid({ metric, times, rows, skies, isBusy }: HourGridProps) {
  const t = useText();
  const scroller = useRef<HTMLDivElement>(null);
  // The index is -1 if the table doesn't contain the present hour, and then the column isn't
  // marked.
  const now = times.indexOf(useNow(HOUR_MS));
  const shownAt = useShownTime();
  // Times in between belong to the hour that has begun: 14:40 selects the column of 14:00. The
  // result is -1 without a chosen time or outside the table.
  const selected = shownAt === null ? -1 : times.indexOf(Math.floor(shownAt / HOUR_MS) * HOUR_MS);
  // Holds the value of the first render, so the table scrolls once when it opens and doesn't jump
  // when a new hour begins. With the present hour at index 14 it scrolls to (14 - 4) * 58 = 580
  // px.
  const initialHour = useRef(now);
  useEffect(() => {
    scroller.current?.scrollTo({ left: Math.max(0, initialHour.current - PAST_HOURS) * COLUMN_PX });
  }, []);
  const showHour = (hour: number) => {
    // An index before the first or after the last hour gives undefined and is ignored, so the
    // callers needn't check the range.
    const time = times[hour];
    if (time !== undefined) showTime(time);
  };
  const onClick = (event: MouseEvent) => {
    // The click may hit an icon or a figure within a cell, so the cell around it is looked up.
    // Names of rows and days have no `data-hour` and do nothing.
    const cell = (event.target as Element).closest('td, th');
    const hour = cell instanceof HTMLTableCellElement ? cell.dataset.hour : undefined;
    if (hour !== undefined) showHour(Number(hour));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    // Other keys keep their usual effect, such as Tab for moving the focus.
    if (!step) return;
    // Without this the browser would also scroll the table by its own step.
    event.preventDefault();
    // The first key press starts from the present hour if none is selected.
    const hour = (selected < 0 ? now : selected) + step;
    showHour(hour);
    scroller.current?.scrollTo({ left: Math.max(0, hour - PAST_HOURS) * COLUMN_PX });
  };
  return (
    <section
      ref={scroller}
      className={styles.scroller}
      data-busy={isBusy || undefined}
      aria-label={t(texts[metric])}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys go from hour to hour
      tabIndex={0}
      onKeyDown={onKeyDown}
      onClick={onClick}
    >
      <div className={styles.grid}>
        <Cells metric={metric} times={times} rows={rows} skies={skies} />
        {now >= 0 && <Column hour={now} className={styles.now} />}
        {selected >= 0 && <Column hour={selected} className={styles.selected} />}
      </div>
    </section>
  );
}

/**
 * The overlay starts after the column of names, whose width comes from the CSS variable `--names`.
 */
const Column = ({ hour, className }: { hour: number; className?: string }) => (
  <div className={className} style={{ left: `calc(var(--names) + ${hour * COLUMN_PX}px)` }} />
);

/**
 * `memo` compares the props by identity, so `times`, `rows` and `skies` must remain the same
 * objects as long as their content does.
 */
const Cells = memo(({ metric, times, rows, skies }: Omit<HourGridProps, 'isBusy'>) => {
  const language = useContentLanguage();
  // Each day starts at a UTC midnight, except the first, which starts with the table. Its heading
  // spans the columns up to the next day: if the table begins at 06:00, the first heading covers
  // 18 columns.
  const days = times.flatMap((time, hour) => (hour === 0 || time % DAY_MS === 0 ? [{ time, hour }] : []));
  return (
    <table style={{ width: `calc(var(--names) + ${times.length * COLUMN_PX}px)` }}>
      <colgroup>
        <col className={styles.names} />
        <col span={times.length} />
      </colgroup>
      <thead>
        <tr>
          <td />
          {days.map(({ time, hour }, i) => (
            <th key={time} scope="colgroup" colSpan={(days[i + 1]?.hour ?? times.length) - hour}>
              <span>{dayText(time, language)}</span>
            </th>
          ))}
        </tr>
        <tr>
          <td />
          {times.map((time, hour) => {
            // Looked up by time and not by index, since the sky comes from another request whose
            // hours may differ.
            const sky = skies?.get(time);
            return (
              <td key={time} data-hour={hour}>
                {sky && <SkyIcon {...sky} />}
              </td>
            );
          })}
        </tr>
        <tr>
          <td>UTC</td>
          {times.map((time, hour) => (
            <th key={time} scope="col" data-hour={hour}>
              {new Date(time).toISOString().slice(11, 13)}h
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <TimelineModelRow key={row.id} row={row} times={times} metric={metric} />
        ))}
      </tbody>
    </table>
  );
});

interface TimelineModelRowProps {
  row: TimelineRow;
  times: readonly number[];
  metric: TimelineMetric;
}

function TimelineModelRow({ row, times, metric }: TimelineModelRowProps) {
  const t = useText();
  // These lists run parallel to `times`: the same index means the same hour.
  const { id, primary, secondary, towards } = row;
  return (
    <tr>
      <th scope="row">
        {id === null
          ? t(modelComparison.onlyOne)
          : (TIMELINE_MODEL_LABELS[id] ?? WAVE_MODEL_LABELS[id] ?? id)}
      </th>
      {times.map((time, hour) => {
        // A list shorter than `times` gives undefined, which is treated like a missing value. A
        // real 0 is kept and shown as a figure.
        const value = primary[hour] ?? null;
        const [background, color] = timelineCellColors(metric, value);
        const direction = towards[hour];
        const secondaryValue = secondary?.[hour];
        return (
          <td key={time} data-hour={hour} style={{ background, color }}>
            {value !== null && direction != null && (
              <i className={styles.arrow} style={{ rotate: `${direction}deg` }} />
            )}
            <b>{value === null ? '—' : formatNumber(value, metric === 'wind' ? 0 : 1)}</b>
            {secondaryValue != null && (
              <small>
                {Math.round(secondaryValue)}
                {metric === 'waves' && 's'}
              </small>
            )}
          </td>
        );
      })}
    </tr>
  );
}

/**
 * The type demands a pair of icons for each kind of sky that `skyOf` can return, so a new kind
 * without icons fails to compile.
 */
const SKY_ICONS: Record<NonNullable<ReturnType<typeof skyOf>>, [day: LucideIcon, night: LucideIcon]> = {
  clear: [Sun, Moon],
  fair: [CloudSun, CloudMoon],
  cloudy: [CloudSun, CloudMoon],
  overcast: [Cloud, Cloud],
  fog: [CloudFog, CloudFog],
  drizzle: [CloudDrizzle, CloudDrizzle],
  rain: [CloudRain, CloudRain],
  snow: [CloudSnow, CloudSnow],
  thunder: [CloudLightning, CloudLightning],
};

function SkyIcon({ code, isDay }: { code: number; isDay: boolean }) {
  const t = useText();
  const sky = skyOf(code);
  // A code without a known kind of sky leaves the cell empty.
  if (!sky) return null;
  const Icon = SKY_ICONS[sky][isDay ? 0 : 1];
  return <Icon size={18} aria-label={t(skyTexts[sky])} />;
}
