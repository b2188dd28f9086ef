/*
 * Draws the tide near a place as an SVG curve, with its extremes, its source and any warnings as
 * text around it. `TideCurve` asks for a prediction around the time shown and, while there is no
 * usable one, shows a waiting, failed or empty state instead. With one, `Curve` has `tideRange`
 * work out the nearest gauge's curve, the band between the gauges compared and the turns.
 * `Drawing` turns these into pixels with two linear scales that its paths and labels share. The
 * clock times are UTC.
 */
import { scaleLinear } from 'd3-scale';
import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { TidePrediction } from '../../../common/tideService';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import { formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import chart from '../../core/kit/chart/chart.module.css';
import { MomentLine } from '../../core/kit/chart/chartParts';
import { areaPath, bandPath, linePath, multiplesWithin, type Plot } from '../../core/kit/chart/plot';
import { Fold } from '../../core/kit/Fold';
import kit from '../../core/kit/kit.module.css';
import { Empty, Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { tides } from '../oceanTexts';
import { stationText } from './stationText';
import { TidesOffline } from './TidesOffline';
import { heightText, type TideRange, tideRange } from './tideRange';
import styles from './tides.module.css';
import type { TideHeight } from './tideTurns';
import { useTideTime } from './useTideHeights';
import { useTidePrediction } from './useTidePrediction';

/** Width of a popup's content, so that the texts in the drawing aren't scaled. */
const WIDTH = 320;
const HEIGHT = 200;
/**
 * Leaves a plot 261 px wide (45 to 306) and 108 px high (38 to 146). The space above holds the two
 * lines of a high water's label, the space below those of a low water and the clock times of the
 * axis.
 */
const MARGIN = { top: 38, right: 14, bottom: 54, left: 45 };
/** Width of a bold figure, and the length of "13:42": they keep the labels off the scale and inside the drawing. */
const LETTER_PX = 7;
const CLOCK_LENGTH = 5;
const LINE_HEIGHT = 13;
const BEFORE_MS = 6 * HOUR_MS;
const AFTER_MS = 18 * HOUR_MS;
/**
 * Multiples of six hours since the epoch fall on 00:00, 06:00, 12:00 and 18:00 UTC, so the ticks
 * stand at round clock times wherever the curve starts.
 */
const TICK_MS = 6 * HOUR_MS;
/**
 * Shown as the source when the service names no station. Then it isn't ours, but one that the user runs with a global tide model,
 * which is usually this one.
 */
const MODEL = 'FES2022';

/**
 * Cuts off 11 characters, the length of a date like YYYY-MM-DD and one separator, and keeps the
 * clock.
 */
const utcClock = (timeMs: number) => utcText(timeMs).slice(11);

/** The tide curve near a place for 24 hours, from six hours before the time shown. */
export function TideCurve({ position }: { position: LatLng }) {
  const t = useText();
  const moment = useTideTime();
  const { tide, retry } = useTidePrediction(position, moment - BEFORE_MS, moment + AFTER_MS);
  if (tide === 'waiting') return <Waiting>{t(tides.waiting)}</Waiting>;
  if (!tide) return <TidesOffline onRetry={retry} />;
  // Has to come before `Curve`, which takes the minimum and maximum of the heights: without any,
  // those would be Infinity and -Infinity.
  if (tide.predictions.length === 0) return <Empty>{t(tide.remark ?? tides.noneHere)}</Empty>;
  return <Curve tide={tide} moment={moment} />;
}

function Curve({ tide, moment }: { tide: TidePrediction; moment: number }) {
  const t = useText();
  const language = useContentLanguage();
  const { station, remark } = tide;
  const range = useMemo(() => tideRange(tide), [tide]);
  const { heights } = range;
  const metres = (height: number, decimals: number) => formatWithUnit(height, 'm', decimals);
  const time = (height?: TideHeight) => {
    const timeMs = height?.timeMs ?? moment;
    return `${dayText(timeMs, language)} ${utcClock(timeMs)}`;
  };
  // Taken from the outer curves and not from `heights`, so that the band between the gauges fits
  // into the drawing too.
  const min = Math.min(...range.lowest.map(({ heightM }) => heightM));
  const max = Math.max(...range.highest.map(({ heightM }) => heightM));
  return (
    <div className={styles.curve}>
      <b>{t(tides.span, { from: time(heights[0]), to: time(heights.at(-1)) })}</b>
      {station && <span className={kit.soft}>{stationText(tide, t)}</span>}
      {remark && <Notice signal="warn">{t(remark)}</Notice>}
      {tide.is_out_of_range && <Notice signal="warn">{t(tides.useTable)}</Notice>}
      <Drawing range={range} moment={moment} min={min} max={max} metres={metres} />
      <span>
        {metres(min, 2)} — {metres(max, 2)}
        {station ? ` | ${t(tides.datum, { datum: station.datum })}` : ` | ${MODEL}`}
      </span>
      {station && (
        <Fold head={<span className={kit.soft}>{t(tides.heightsFrom)}</span>}>
          <small className={kit.soft}>{station.attribution}</small>
        </Fold>
      )}
    </div>
  );
}

interface DrawingProps {
  range: TideRange;
  moment: number;
  min: number;
  max: number;
  metres: (height: number, decimals: number) => string;
}

function Drawing({ range, moment, min, max, metres }: DrawingProps) {
  const t = useText();
  const { heights, lowest, highest } = range;
  const first = heights[0]?.timeMs ?? 0;
  const last = heights.at(-1)?.timeMs ?? 0;
  const x = scaleLinear([first, last], [MARGIN.left, WIDTH - MARGIN.right]);
  // SVG counts y downwards, so the range is reversed: the lowest height lies at 146 and the
  // highest at 38. Between 0 m and 4 m, a height of 1 m lands at 119.
  const y = scaleLinear([min, max], [HEIGHT - MARGIN.bottom, MARGIN.top]);
  const plot: Plot = { x, y };
  const course = heights.map(({ timeMs, heightM }) => [x(timeMs), y(heightM)] as const);
  return (
    <svg className={chart.chart} width={WIDTH} height={HEIGHT} role="img" aria-label={t(tides.curve)}>
      <path className={styles.below} d={areaPath(course, HEIGHT - MARGIN.bottom)} />
      {lowest.some(({ heightM }, i) => heightM !== highest[i]?.heightM) && (
        <path
          className={styles.between}
          d={bandPath(
            lowest.map(({ timeMs, heightM }, i) => [
              x(timeMs),
              y(heightM),
              y(highest[i]?.heightM ?? heightM),
            ]),
          )}
        />
      )}
      <path className={styles.height} d={linePath(course)} />
      {first <= moment && moment <= last && <MomentLine plot={plot} timeMs={moment} />}
      {multiplesWithin([first, last], TICK_MS).map((tick) => (
        <text key={tick} x={x(tick)} y={HEIGHT - 4}>
          {utcClock(tick)}
        </text>
      ))}
      {[min, (min + max) / 2, max].map((height) => (
        <text key={height} className={styles.axis} x={MARGIN.left - 4} y={y(height) + 4}>
          {metres(height, 1)}
        </text>
      ))}
      {range.turns.map((turn) => {
        const { timeMs, isHigh, lowestM, highestM } = turn;
        const text = heightText(turn, (height) => metres(height, 1));
        // Half the width of the longer of the two lines. "2.4–4.6 m" has 9 characters, so half is
        // 31.5 px, and the next line keeps the label's x between 76.5 and 288.5, clear of the
        // scale and the edge.
        const half = (Math.max(CLOCK_LENGTH, text.length) * LETTER_PX) / 2;
        const labelX = Math.max(MARGIN.left + half, Math.min(WIDTH - half, x(timeMs)));
        // This is the baseline of the clock time; the height follows 13 px lower. At a high water
        // the height thus stands 6 px above the highest gauge, at a low water the clock time 15 px
        // below the lowest.
        const labelY = isHigh ? y(highestM) - 6 - LINE_HEIGHT : y(lowestM) + 15;
        return (
          <text key={timeMs} className={styles.turn} y={labelY}>
            <tspan x={labelX}>{utcClock(timeMs)}</tspan>
            <tspan x={labelX} dy={LINE_HEIGHT}>
              {text}
            </tspan>
          </text>
        );
      })}
    </svg>
  );
}
