import { useElementSize } from '@mantine/hooks';
import { type CSSProperties, useEffect, useState } from 'react';
import { formatDate, formatLatLng2, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { highlightWaypoint } from '../../planning/waypoint/useHighlightedWaypoint';
import type { Passage, PassageMoment } from '../../routing/passage/reckonPassage';
import { useAlertThresholds } from '../../weather/alertThresholds';
import sea from '../sea/sea.module.css';
import { predictive } from './predictiveTexts';
import styles from './watch.module.css';
import { PROFILE_HEIGHT, strongestHour, windProfile } from './windProfile';

interface RouteWindChartProps {
  passage: Passage;
  /** Which leg of the route the passage begins with. */
  firstLeg: number;
}

/** The wind that the boat meets, hour by hour. One hour tells all its weather. */
export function RouteWindChart({ passage: { moments, legs }, firstLeg }: RouteWindChartProps) {
  const t = useText();
  const language = useContentLanguage();
  const limits = useAlertThresholds((s) => s.thresholds);
  const { ref, width } = useElementSize();
  const [chosenMs, setChosenMs] = useState<number | null>(null);
  useEffect(() => () => highlightWaypoint(null), []);
  const chart = windProfile(moments, limits, width);
  const { left, right, top, bottom, x } = chart;
  const known = moments.findIndex(({ timeMs }) => timeMs === chosenMs);
  const index = known < 0 ? strongestHour(moments) : known;
  const moment = moments[index];
  if (!moment) return null;
  const choose = (next: number) => {
    const chosen = moments[next];
    if (!chosen) return;
    setChosenMs(chosen.timeMs);
    highlightWaypoint(chosen.legIndex + firstLeg + (chosen === moments.at(-1) ? 1 : 0));
  };
  const point = (clientX: number, box: DOMRect) => {
    const at = clientX - box.left;
    const away = moments.map(({ timeMs }) => Math.abs(x(timeMs) - at));
    choose(away.indexOf(Math.min(...away)));
  };
  const waypointsMs = [...legs.map(({ startMs }) => startMs), legs.at(-1)?.endMs ?? 0];
  return (
    <div className={kit.stack}>
      <div ref={ref} className={styles.chart}>
        <svg className={`${kit.drawing} ${sea.chart}`} width={width} height={PROFILE_HEIGHT} aria-hidden>
          {chart.scale.map(({ y, knots }) => (
            <g key={knots}>
              <path className={sea.grid} d={`M${left} ${y}H${right}`} />
              <text x={left - 4} y={y + 4} textAnchor="end">
                {knots}
              </text>
            </g>
          ))}
          {chart.days.map((dayMs) => (
            <g key={dayMs}>
              <path className={sea.grid} d={`M${x(dayMs)} ${top}V${bottom}`} />
              <text x={x(dayMs) + 2} y={bottom + 14}>
                {formatDate(dayMs, { weekday: 'short', day: 'numeric', timeZone: 'UTC' }, language)}
              </text>
            </g>
          ))}
          {chart.limits.map(({ y, knots, signal }) => (
            <g key={signal} style={{ '--limit': `var(--${signal})` } as CSSProperties}>
              <path className={sea.limit} d={`M${left} ${y}H${right}`} />
              <text className={sea.limitName} x={right + 4} y={y + 4}>
                {knots}
              </text>
            </g>
          ))}
          {waypointsMs.map((timeMs, i) => (
            <text key={i} x={x(timeMs)} y={top - 5} textAnchor="middle">
              {i === 0 && firstLeg > 0 ? '' : firstLeg + i + 1}
            </text>
          ))}
          <path className={styles.gusts} d={chart.lines.gusts} />
          <path className={styles.wind} d={chart.lines.wind} />
          <path className={sea.reached} d={`M${x(moment.timeMs)} ${top}V${bottom}`} />
        </svg>
        <input
          type="range"
          aria-label={t(predictive.windProfile)}
          aria-valuetext={dayAndClockText(moment.timeMs, language)}
          min={0}
          max={moments.length - 1}
          value={index}
          onChange={(event) => choose(Number(event.currentTarget.value))}
          onPointerLeave={() => highlightWaypoint(null)}
          onPointerMove={(event) => point(event.clientX, event.currentTarget.getBoundingClientRect())}
        />
      </div>
      <div className={kit.keys}>
        <Key className={styles.wind} name={`${t(predictive.wind)} (kts)`} />
        <Key className={styles.gusts} name={t(predictive.gusts)} />
      </div>
      <Reading moment={moment} />
    </div>
  );
}

const Key = ({ className, name }: { className?: string; name: string }) => (
  <span>
    <svg className={`${kit.drawing} ${sea.chart}`} width={20} height={8} aria-hidden>
      <path className={className} d="M0 4H20" />
    </svg>
    {name}
  </span>
);

/** All the weather of an hour, and where the boat is then. */
function Reading({ moment: { lat, lng, timeMs, weather } }: { moment: PassageMoment }) {
  const t = useText();
  const language = useContentLanguage();
  const { wind, sea: waves, pressure, current } = weather;
  const told = <T,>(value: T | null | undefined, say: (value: T) => string) =>
    value == null ? UNKNOWN : say(value);
  const kts = (knots: number) => `${Math.round(knots)} kts`;
  const parts = [
    `${t(predictive.wind)} ${told(wind?.value, ({ speed, direction }) => `${kts(speed)} ${Math.round(direction)}°`)}`,
    `${t(predictive.gusts)} ${told(wind?.value.gust, kts)}`,
    `${t(predictive.waves)} ${told(waves?.value.height, (metres) => `${formatNumber(metres, 1)} m`)}`,
    told(pressure?.value, (hPa) => `${Math.round(hPa)} hPa`),
    ...(current && current.value.velocity > 0.05
      ? [
          `${t(predictive.current)} ${formatNumber(current.value.velocity, 1)} kn ${Math.round(current.value.direction)}°`,
        ]
      : []),
  ];
  return (
    <p className={kit.note}>
      <b>{`${dayAndClockText(timeMs, language)}, ${formatLatLng2(lat, lng)}`}</b>
      <br />
      {parts.join(' · ')}
    </p>
  );
}
