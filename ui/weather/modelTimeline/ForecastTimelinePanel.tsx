import {
  Cloud,
  CloudDrizzle,
  CloudFog,
  CloudLightning,
  CloudMoon,
  CloudRain,
  CloudSnow,
  CloudSun,
  Locate,
  type LucideIcon,
  Moon,
  Settings2,
  Sun,
  Waves,
  WavesArrowUp,
  Wind,
  X,
} from 'lucide-react';
import { type KeyboardEvent, type MouseEvent, memo, useEffect, useMemo, useRef, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { formatAge } from '../../core/i18n/durations';
import { formatLatLng2, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Age, Empty, Failed, Waiting } from '../../core/kit/phases';
import { onChangeOf } from '../../core/kit/reportFaults';
import { Tabs } from '../../core/kit/Tabs';
import { common } from '../../core/kit/texts';
import { useNow } from '../../core/kit/useNow';
import type { Answer } from '../../core/net/answer';
import { useAnswer } from '../../core/net/useAnswer';
import { useBelowChart } from '../../core/session/useBelowChart';
import { useFlyTo } from '../../core/session/useFlyTo';
import { showTime, useShownTime } from '../../core/session/useShown';
import { modelComparison } from '../models/comparisonTexts';
import { comparisonPath, ModelComparisons } from '../models/modelComparison';
import { WAVE_MODEL_LABELS, WaveEnsembles, waveModelsPath } from '../models/waveModels';
import { ModelPicker } from './ModelPicker';
import { skies as skyTexts, timeline as texts } from './texts';
import styles from './timeline.module.css';
import { skyOf, type TimelineMetric, timelineCellColors } from './timelineCells';
import {
  CurrentRows,
  currentsPath,
  type Skies,
  SkyAnswer,
  skiesPath,
  type TimelineRow,
  type TimelineRows,
  waveRows,
  windRows,
} from './timelineRows';
import {
  closeTimeline,
  putTimelinePoint,
  TIMELINE_MODEL_LABELS,
  useModelTimeline,
  useTimelinePlace,
} from './useModelTimeline';

/** What the figures of a metric are, where knots alone don't say it. */
const UNITS: Partial<Record<TimelineMetric, Text>> = { wind: texts.unit, waves: texts.waveUnit };

const COLUMN_PX = 58;
/** Hours before now that stay in sight. */
const PAST_HOURS = 4;

/** Seven days of one place, hour by hour, as each model sees them. */
export function ForecastTimelinePanel() {
  const t = useText();
  const place = useTimelinePlace();
  const custom = useModelTimeline((s) => s.customPoint);
  const [metric, setMetric] = useState<TimelineMetric>('wind');
  const [isPicking, setIsPicking] = useState(false);
  // Whoever chooses a place from a list wants to read of it here, too.
  useEffect(
    () =>
      onChangeOf(useFlyTo, ({ chosen }, before) => {
        if (chosen && chosen !== before.chosen) putTimelinePoint(chosen);
      }),
    [],
  );
  useBelowChart(closeTimeline);
  return (
    <section className={styles.timeline} aria-label={t(texts.open)}>
      <header>
        <div className={styles.metrics}>
          <Tabs
            level="boxes"
            label={t(texts.open)}
            selected={metric}
            onSelect={setMetric}
            tabs={[
              { id: 'wind', label: t(texts.wind), icon: Wind },
              { id: 'waves', label: t(texts.waves), icon: WavesArrowUp },
              { id: 'currents', label: t(texts.currents), icon: Waves },
            ]}
          />
        </div>
        <span className={kit.soft}>{UNITS[metric] ? t(UNITS[metric]) : 'kts'}</span>
        <span className={styles.spacer} />
        {place && !custom && (
          <>
            <Locate size={14} aria-hidden />
            <b>{place.of === 'boat' ? t(texts.boat) : place.name || 'WPT 1'}</b>
            <span className={kit.soft}>{t(texts.otherPlace)}</span>
          </>
        )}
        {custom && (
          <>
            <Locate size={14} aria-hidden />
            {formatLatLng2(custom.lat, custom.lng)}
            <IconButton icon={X} label={t(texts.clearPoint)} onClick={() => putTimelinePoint(null)} />
          </>
        )}
        {metric === 'wind' && (
          <IconButton
            icon={Settings2}
            label={t(texts.modelSettings)}
            aria-pressed={isPicking}
            onClick={() => setIsPicking(!isPicking)}
          />
        )}
        <IconButton icon={X} label={t(common.close)} onClick={closeTimeline} />
      </header>
      <div className={styles.body}>
        {!place && <Empty>{t(texts.noPosition)}</Empty>}
        {place && metric === 'wind' && <WindTimeline place={place} />}
        {place && metric === 'waves' && <WaveTimeline place={place} />}
        {place && metric === 'currents' && <CurrentTimeline place={place} />}
        {metric === 'wind' && isPicking && <ModelPicker onClose={() => setIsPicking(false)} />}
      </div>
    </section>
  );
}

function WindTimeline({ place }: { place: LatLng }) {
  const t = useText();
  const chosen = useModelTimeline((s) => s.activeModels);
  // The service answers nothing at all when it doesn't know one of them.
  const active = useMemo(() => chosen.filter((id) => id in TIMELINE_MODEL_LABELS), [chosen]);
  const path = active.length > 0 ? comparisonPath([place], active) : null;
  const answer = useAnswer('openMeteo', path, ModelComparisons);
  const comparison = answer?.phase === 'ready' ? answer.value[0] : undefined;
  const rows = useMemo(() => comparison && windRows(comparison, active), [comparison, active]);
  if (!answer) return <Empty>{t(texts.noModels)}</Empty>;
  return <Timeline metric="wind" place={place} answer={answer} rows={rows} />;
}

function WaveTimeline({ place }: { place: LatLng }) {
  const answer = useAnswer('openMeteoMarine', waveModelsPath([place]), WaveEnsembles);
  const ensemble = answer.phase === 'ready' ? answer.value[0] : undefined;
  const rows = useMemo(() => ensemble && waveRows(ensemble), [ensemble]);
  return <Timeline metric="waves" place={place} answer={answer} rows={rows} />;
}

function CurrentTimeline({ place }: { place: LatLng }) {
  const answer = useAnswer('openMeteoMarine', currentsPath(place), CurrentRows);
  const rows = answer.phase === 'ready' ? (answer.value ?? undefined) : undefined;
  return <Timeline metric="currents" place={place} answer={answer} rows={rows} />;
}

interface TimelineProps {
  metric: TimelineMetric;
  place: LatLng;
  answer: Answer<unknown>;
  rows?: TimelineRows;
}

function Timeline({ metric, place, answer, rows }: TimelineProps) {
  const t = useText();
  const sky = useAnswer('openMeteo', skiesPath(place), SkyAnswer);
  // The old rows stay until the new place has its own.
  const last = useRef<TimelineRows>(undefined);
  if (rows) last.current = rows;
  const shown = rows ?? (answer.phase === 'loading' ? last.current : undefined);
  if (answer.phase === 'failed')
    return (
      <Failed isOffline={answer.isOffline} title={t(texts.failed)}>
        {t(answer.reason)}
      </Failed>
    );
  if (answer.phase === 'nothing') return <Empty>{t(texts.noData)}</Empty>;
  if (!shown) return <Waiting lines={5}>{t(texts.loading)}</Waiting>;
  return (
    <>
      {answer.phase === 'ready' && answer.isOld && (
        <Age>{t(texts.old, { age: formatAge(Date.now() - answer.fetchedAt) })}</Age>
      )}
      <HourGrid
        metric={metric}
        isBusy={answer.phase === 'loading'}
        skies={sky.phase === 'ready' ? sky.value : undefined}
        {...shown}
      />
    </>
  );
}

interface HourGridProps extends TimelineRows {
  metric: TimelineMetric;
  skies?: Skies;
  isBusy: boolean;
}

/** The cells are drawn once; what moves over them are two marks. */
function HourGrid({ metric, times, rows, skies, isBusy }: HourGridProps) {
  const t = useText();
  const scroller = useRef<HTMLDivElement>(null);
  const now = times.indexOf(useNow(HOUR_MS));
  const shownAt = useShownTime();
  const selected = shownAt === null ? -1 : times.indexOf(Math.floor(shownAt / HOUR_MS) * HOUR_MS);
  const first = useRef(now);
  useEffect(() => {
    scroller.current?.scrollTo({ left: Math.max(0, first.current - PAST_HOURS) * COLUMN_PX });
  }, []);
  const show = (hour: number) => {
    const time = times[hour];
    if (time !== undefined) showTime(time);
  };
  const onClick = (event: MouseEvent) => {
    const cell = (event.target as Element).closest('td, th');
    const hour = cell instanceof HTMLTableCellElement ? cell.dataset.hour : undefined;
    if (hour !== undefined) show(Number(hour));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const hour = (selected < 0 ? now : selected) + step;
    show(hour);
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

const Column = ({ hour, className }: { hour: number; className?: string }) => (
  <div className={className} style={{ left: `calc(var(--names) + ${hour * COLUMN_PX}px)` }} />
);

const Cells = memo(({ metric, times, rows, skies }: Omit<HourGridProps, 'isBusy'>) => {
  const language = useContentLanguage();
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
  const { id, primary, secondary, towards } = row;
  return (
    <tr>
      <th scope="row">
        {id === null
          ? t(modelComparison.onlyOne)
          : (TIMELINE_MODEL_LABELS[id] ?? WAVE_MODEL_LABELS[id] ?? id)}
      </th>
      {times.map((time, hour) => {
        const value = primary[hour] ?? null;
        const [background, color] = timelineCellColors(metric, value);
        const direction = towards[hour];
        const gust = secondary?.[hour];
        return (
          <td key={time} data-hour={hour} style={{ background, color }}>
            {value !== null && direction != null && (
              <i className={styles.arrow} style={{ rotate: `${direction}deg` }} />
            )}
            <b>{value === null ? '—' : formatNumber(value, metric === 'wind' ? 0 : 1)}</b>
            {gust != null && (
              <small>{metric === 'waves' ? `${Math.round(gust)}s` : `↑${Math.round(gust)}`}</small>
            )}
          </td>
        );
      })}
    </tr>
  );
}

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
  if (!sky) return null;
  const Icon = SKY_ICONS[sky][isDay ? 0 : 1];
  return <Icon size={18} aria-label={t(skyTexts[sky])} />;
}
