/*
 * Draws the hourly forecast of one place as an SVG with two plots above each other, wind at the
 * top and pressure with rain below. `meteogramLayout` turns the hours into scales, and the
 * drawing, the cursor and the choice of an hour all use these same scales, so they stay aligned.
 * The index from `useChosenPlace` selects the hour that is both marked in the drawing and written
 * out below it.
 */
import { useElementSize } from '@mantine/hooks';
import { useMemo } from 'react';
import { compass8 } from '../../../common/compass';
import { DAY_MS } from '../../../common/utcTime';
import { formatDate, formatLetters, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import chart from '../../core/kit/chart/chart.module.css';
import { DayLines, ValueLines } from '../../core/kit/chart/chartParts';
import {
  areaPath,
  edgesOf,
  linePath,
  multiplesWithin,
  type Plot,
  type Point,
} from '../../core/kit/chart/plot';
import { useChosenPlace } from '../../core/kit/chart/useChosenPlace';
import { UNKNOWN } from '../../core/kit/Figures';
import type { WeatherHour } from '../at/weatherAt';
import styles from './meteogram.module.css';
import { MARGIN, type MeteogramLayout, meteogramLayout } from './meteogramLayout';
import { meteogram } from './texts';

/** Diagram of wind, pressure and rain by hour. The pointer or the arrow keys choose an hour to read out. */
export function MeteogramChart({ hours }: { hours: readonly WeatherHour[] }) {
  const t = useText();
  const { ref, width } = useElementSize();
  // The measured width is 0 until the element has been laid out. `|| undefined` then lets
  // `meteogramLayout` use its default width, where 0 would give a reversed time axis.
  const layout = useMemo(() => meteogramLayout(hours, width || undefined), [hours, width]);
  // Horizontal positions in the order of `hours`, so that an index into this array is also an
  // index into `hours`. The wind's scale serves for the whole diagram, since both plots share one
  // `x`.
  const places = useMemo(() => hours.map(({ timeMs }) => layout.wind.x(timeMs)), [hours, layout]);
  const [chosen, chartProps] = useChosenPlace(places, layout.width);
  const hour = chosen === null ? undefined : hours[chosen];
  return (
    <div ref={ref}>
      <svg
        className={`${chart.chart} ${chart.fitted} ${styles.chart}`}
        viewBox={`0 0 ${layout.width} ${layout.height}`}
        role="img"
        aria-label={t(meteogram.title)}
        {...chartProps}
      >
        <MeteogramDrawing hours={hours} layout={layout} />
        {hour && <Cursor hour={hour} layout={layout} />}
      </svg>
      <p className={styles.readout} aria-live="polite">
        {hour ? <Readout hour={hour} /> : t(meteogram.hoverHint)}
      </p>
      <p className={styles.legend}>
        {(['wind', 'gust', 'pressure', 'precip'] as const).map((series) => (
          <span key={series} className={styles[series]}>
            {t(meteogram[series])}
          </span>
        ))}
        <small>{t(meteogram.zone)}</small>
      </p>
    </div>
  );
}

interface DrawingProps {
  hours: readonly WeatherHour[];
  layout: MeteogramLayout;
}

/**
 * These readers give null or undefined for a missing value, so that it stays distinct from a real
 * 0, such as a calm.
 */
const speedOf = ({ wind }: WeatherHour) => wind?.value.speed;
const gustOf = ({ wind }: WeatherHour) => wind?.value.gust;
const pressureOf = ({ pressure }: WeatherHour) => pressure?.value;

const WIND_STEP_KN = 10;
/** Hours between two arrows. */
const ARROW_EVERY = 6;
/** Hours between two arrows on a narrow diagram. */
const FEW_ARROWS_EVERY = 12;
/** A diagram below this width is narrow. */
const NARROW_PX = 640;
const DAY_NAMES_Y = 12;

/** The first hour and all UTC midnights. */
const dayStarts = (hours: readonly WeatherHour[]) => [
  ...hours.slice(0, 1).map(({ timeMs }) => timeMs),
  ...hours.slice(1).flatMap(({ timeMs }) => (timeMs % DAY_MS === 0 ? timeMs : [])),
];

/**
 * Elements that come later are painted over earlier ones, so the lines of wind and pressure lie on
 * top of the filled area and the rain bars.
 */
function MeteogramDrawing({ hours, layout }: DrawingProps) {
  const { wind, arrowsY, pressure, rainHeight, width } = layout;
  // Baseline of the rain bars and lower end of the day lines. For the latter the wind's scale gets
  // a range down to here, so that they cross both plots. It is copied first, because `range`
  // changes a d3 scale in place and the layout is memoized.
  const { bottom } = edgesOf(pressure);
  const dayName = (timeMs: number) =>
    formatDate(timeMs, { weekday: 'short', day: '2-digit', timeZone: 'UTC' });
  const pointsOf = ({ x, y }: Plot, read: (hour: WeatherHour) => number | null | undefined) =>
    hours.map((hour): Point => {
      // `== null` catches both null and undefined but lets 0 through. An hour without a value
      // keeps its place in the array, with null as its height.
      const value = read(hour);
      return [x(hour.timeMs), value == null ? null : y(value)];
    });
  const winds = pointsOf(wind, speedOf);
  const arrowEvery = width < NARROW_PX ? FEW_ARROWS_EVERY : ARROW_EVERY;
  // The width of one hour less a gap of half a pixel. With 720 px and 144 hours that is 632 / 144
  // - 0.5, about 3.9 px. Many hours on a narrow diagram still get bars of 1 px.
  const barWidth = Math.max(1, (width - 2 * MARGIN) / hours.length - 0.5);
  const [lowest = 0, highest = 0] = pressure.y.domain();
  // The arrow's path points up, and a wind direction says where the wind comes from. Hence the
  // 180° added to its rotation: a north wind, 0°, gets an arrow pointing down.
  return (
    <>
      <DayLines
        plot={{ ...wind, y: wind.y.copy().range([bottom, edgesOf(wind).top]) }}
        daysMs={dayStarts(hours)}
        nameOf={dayName}
        nameY={DAY_NAMES_Y}
      />
      <ValueLines plot={wind} values={multiplesWithin(wind.y.domain(), WIND_STEP_KN)} />
      <text x={MARGIN - 4} y={DAY_NAMES_Y} textAnchor="end">
        kts
      </text>
      <path className={styles.windArea} d={areaPath(winds, edgesOf(wind).bottom)} />
      <path className={styles.gust} d={linePath(pointsOf(wind, gustOf))} />
      <path className={styles.wind} d={linePath(winds)} />

      {hours
        .filter((hour, i) => i % arrowEvery === 0 && hour.wind)
        .map((hour) => (
          <path
            key={hour.timeMs}
            className={styles.arrow}
            transform={`translate(${wind.x(hour.timeMs)} ${arrowsY}) rotate(${(hour.wind?.value.direction ?? 0) + 180})`}
            d="M0 9V-9M-4 -3L0 -9L4 -3"
          />
        ))}

      {hours.map(({ timeMs, rain }) => {
        // Hours without rain, or without a value for it, get height 0 and therefore no bar.
        const height = rainHeight(rain?.value ?? 0);
        return (
          height > 0 && (
            <rect
              key={timeMs}
              className={styles.precip}
              x={pressure.x(timeMs) - barWidth / 2}
              y={bottom - height}
              width={barWidth}
              height={height}
            />
          )
        );
      })}
      <path className={styles.pressure} d={linePath(pointsOf(pressure, pressureOf))} />
      <path className={chart.grid} d={`M${MARGIN} ${bottom}H${width - MARGIN}`} />
      <text x={width - MARGIN + 4} y={edgesOf(pressure).top + 4}>
        {Math.round(highest)}
      </text>
      <text x={width - MARGIN + 4} y={bottom}>
        {Math.round(lowest)}
      </text>
      <text x={width - MARGIN + 4} y={edgesOf(pressure).top - 10}>
        hPa
      </text>
    </>
  );
}

function Cursor({ hour, layout: { wind, pressure } }: { hour: WeatherHour; layout: MeteogramLayout }) {
  const x = wind.x(hour.timeMs);
  // Each value is paired with the scale of its own plot, so that its dot lies on the right line. A
  // missing value gets no dot.
  const values = [
    [speedOf(hour), wind.y],
    [gustOf(hour), wind.y],
    [pressureOf(hour), pressure.y],
  ] as const;
  return (
    <g className={chart.cursor}>
      <path d={`M${x} ${edgesOf(wind).top}V${edgesOf(pressure).bottom}`} />
      {values.map(([value, y], i) => value != null && <circle key={i} cx={x} cy={y(value)} r={3.5} />)}
    </g>
  );
}

function Readout({ hour }: { hour: WeatherHour }) {
  const t = useText();
  const time = dayAndClockText(hour.timeMs, useContentLanguage());
  const { wind, pressure, rain } = hour;
  const knots = (value: number | null | undefined) => (value == null ? null : `${Math.round(value)} kts`);
  // The remainder is taken after rounding, so that 359.6° reads as 0° and not 360°. Without wind
  // this is null.
  const direction = wind && Math.round(wind.value.direction) % 360;
  // Class, label and text of each figure; null is shown as `UNKNOWN`. `pressure` and `rain` are
  // objects or null, so the `&&` doesn't hide an amount of 0 mm.
  const values: [keyof typeof styles | '', string, string | null][] = [
    ['wind', t(meteogram.wind), knots(wind?.value.speed)],
    ['gust', t(meteogram.gust), knots(wind?.value.gust)],
    ['', t(meteogram.dir), direction === null ? null : `${direction}° ${formatLetters(compass8(direction))}`],
    ['pressure', t(meteogram.pressure), pressure && `${Math.round(pressure.value)} hPa`],
    ['precip', t(meteogram.precip), rain && `${formatNumber(rain.value, 1)} mm`],
  ];
  return (
    <>
      <b>{time}</b>
      {values.map(([series, label, value]) => (
        <span key={label} className={styles[series]}>
          {label} <b>{value ?? UNKNOWN}</b>
        </span>
      ))}
    </>
  );
}
