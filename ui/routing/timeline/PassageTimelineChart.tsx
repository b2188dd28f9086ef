/*
 * Draws a passage as an SVG over a time axis, with a legend below. timelineChart turns the
 * timeline, names, tides and measured width into horizontal positions, and the components here
 * place them in the rows that ROWS defines. Sun bands arrive as times and go through the same
 * scale, shapes.x, so they line up with the rest. Pointing at a leg reports its index to the
 * caller, which passes it back as hoveredLeg, while pointing at a waypoint sets the shared
 * highlight directly.
 */
import { useElementSize } from '@mantine/hooks';
import { useMemo } from 'react';
import { utcText } from '../../../common/utcTime';
import { formatDate, formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import chart from '../../core/kit/chart/chart.module.css';
import { UNKNOWN } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { heightText } from '../../ocean/tides/tideRange';
import { highlightWaypoint } from '../../planning/waypoint/useHighlightedWaypoint';
import { windFromArrow } from '../../weather/wind';
import { waypointIndexOf } from '../passage/pointsOfPassage';
import type { ComfortMark, PassageTimeline } from './passageTimeline';
import type { SunBand } from './sunEvents';
import styles from './timeline.module.css';
import { ROWS, TIMELINE_CHART_HEIGHT, timelineChart } from './timelineChart';
import { passageTimeline as texts } from './timelineTexts';
import type { TideOnPassage } from './useTidesOnPassage';

interface PassageTimelineChartProps {
  timeline: PassageTimeline;
  /**
   * One name per waypoint of the passage, because the last index is taken from its length and
   * tides look up their waypoint's name here.
   */
  names: readonly string[];
  sun: readonly SunBand[];
  tides: readonly TideOnPassage[];
  /**
   * Compared with the position in shapes.legs, while the leg cards compare the same number with
   * fromIndex. Both must count legs alike for the chart and cards to mark the same one.
   */
  hoveredLeg: number | null;
  onHoverLeg(index: number | null): void;
}

/**
 * Derived from the function's result, so a change to what timelineChart returns shows up as a type
 * error in the components below.
 */
type Shapes = ReturnType<typeof timelineChart>;

/** "06:20", in UTC. */
const clock = (timeMs: number) => utcText(timeMs).slice(11);

/** Draws the passage against time, in rows: waypoints, comfort, day and night, wind, sea and tides. */
export function PassageTimelineChart(props: PassageTimelineChartProps) {
  const { timeline, names, sun, tides, hoveredLeg, onHoverLeg } = props;
  const t = useText();
  const language = useContentLanguage();
  // The width is 0 until the div has been measured. The shapes are then computed again, as they
  // are whenever the div is resized.
  const { ref, width } = useElementSize();
  // Hovering renders the chart again but reuses the shapes, provided the caller passes the same
  // timeline, names and tides objects and not fresh copies.
  const shapes = useMemo(() => timelineChart(timeline, names, tides, width), [timeline, names, tides, width]);
  // A passage without duration has no time span to draw. The check stands after the hooks because
  // they must run in the same order on each render.
  if (timeline.arrivalMs <= timeline.departureMs) return null;
  return (
    <div ref={ref}>
      <svg
        className={`${chart.chart} ${styles.chart}`}
        width={width}
        height={TIMELINE_CHART_HEIGHT}
        role="img"
        aria-label={t(texts.chart)}
      >
        <defs>
          <pattern id="unknownHours" width={6} height={6} patternUnits="userSpaceOnUse">
            <path d="M0 6L6 0" />
          </pattern>
        </defs>
        <WaypointMarks
          waypoints={shapes.waypoints}
          lastIndex={names.length - 1}
          width={width}
          timeline={timeline}
        />
        {shapes.bars.map(({ mark, ...bar }) => (
          <rect key={bar.x} {...bar} data-mark={mark} />
        ))}
        {shapes.legs.map((leg, i) => (
          <rect
            key={leg.x}
            {...leg}
            className={styles.leg}
            y={ROWS.comfort.top}
            height={ROWS.comfort.bottom - ROWS.comfort.top}
            data-hovered={i === hoveredLeg || undefined}
            data-narrow={leg.width < 5 || undefined}
            onPointerEnter={() => onHoverLeg(i)}
            onPointerLeave={() => onHoverLeg(null)}
          />
        ))}
        {sun.map(({ fromMs, toMs, isNight }) => (
          <rect
            key={fromMs}
            className={isNight ? styles.night : styles.day}
            x={shapes.x(fromMs)}
            y={ROWS.sun.top}
            width={Math.max(1, shapes.x(toMs) - shapes.x(fromMs))}
            height={ROWS.sun.bottom - ROWS.sun.top}
          />
        ))}
        <WindAndSea cells={shapes.cells} />
        {shapes.tides.map((tide) => (
          <text key={tide.timeMs} className={styles.tide} x={tide.x} y={ROWS.tides}>
            <title>{`${names[tide.waypointIndex]} ${clock(tide.timeMs)} UTC`}</title>
            {tide.isHigh ? '▲' : '▼'} {tide.isApproximate && '≈'}
            {heightText(tide, (height) => formatWithUnit(height, 'm', 1, language))}
          </text>
        ))}
        <TimeAxis shapes={shapes} timeline={timeline} width={width} />
      </svg>
      <Legend marks={new Set(shapes.bars.map(({ mark }) => mark))} hasTides={shapes.tides.length > 0} />
    </div>
  );
}

interface WaypointMarksProps {
  waypoints: Shapes['waypoints'];
  /**
   * Index of the passage's last waypoint, whose name is aligned to the right edge.
   */
  lastIndex: number;
  width: number;
  timeline: PassageTimeline;
}

/**
 * Each waypoint gets a diamond and a line down to the axis, but text only if hasName is set. The
 * index counts within the passage, so waypointIndexOf converts it before the waypoint is
 * highlighted.
 */
function WaypointMarks({ waypoints, lastIndex, width, timeline }: WaypointMarksProps) {
  return waypoints.map(({ text, hasName, index, x }) => {
    const isEnd = index === 0 || index === lastIndex;
    // Names at the ends grow inwards so that the edges don't cut them off. With lastIndex 3, name
    // 0 starts at x 0, name 3 ends at the full width, and names 1 and 2 are centred on their
    // marks.
    const anchor = index === 0 ? 'start' : isEnd ? 'end' : 'middle';
    return (
      <g
        key={index}
        className={isEnd ? styles.end : undefined}
        onPointerEnter={() => highlightWaypoint(waypointIndexOf(timeline, index))}
        onPointerLeave={() => highlightWaypoint(null)}
      >
        {hasName && (
          <text x={index === 0 ? 0 : isEnd ? width : x} y={ROWS.names} textAnchor={anchor}>
            {text}
          </text>
        )}
        <path d={`M${x} ${ROWS.marks - 5}l5 5l-5 5l-5 -5z`} />
        <path className={styles.waypointLine} d={`M${x} ${ROWS.marks + 5}V${ROWS.ticks}`} />
      </g>
    );
  });
}

/** The strongest wind and the highest waves in each column of the chart. */
function WindAndSea({ cells }: Pick<Shapes, 'cells'>) {
  const language = useContentLanguage();
  return (
    <>
      <text x={0} y={ROWS.wind}>
        kts
      </text>
      <text x={0} y={ROWS.sea}>
        m
      </text>
      {cells.map(({ wind: windPart, sea: seaPart, x }) => {
        // A column may lack a wind part or a wind value, and either way shows the unknown sign.
        // The value is an object, so a calm with speed 0 still counts as known and is drawn as 0.
        const wind = windPart?.weather.wind?.value;
        // Tested against undefined below, not for truthiness, because a height of 0 is a real
        // value and must not turn into the unknown sign.
        const heightM = seaPart?.weather.sea?.value.height;
        return (
          <g key={x} className={styles.value}>
            <text x={x} y={ROWS.wind}>
              {wind ? `${windFromArrow(wind.direction)}${Math.round(wind.speed)}` : UNKNOWN}
            </text>
            <text x={x} y={ROWS.sea}>
              {heightM === undefined ? UNKNOWN : formatNumber(heightM, 1, language)}
            </text>
          </g>
        );
      })}
    </>
  );
}

interface TimeAxisProps {
  shapes: Shapes;
  timeline: Pick<PassageTimeline, 'departureMs' | 'arrivalMs'>;
  /**
   * The arrival time ends at this full width, not at the right end of the axis line, so its text
   * stays inside the drawing.
   */
  width: number;
}

/** Departure, arrival and the hours or days between them. */
function TimeAxis({ shapes: { left, right, ticks }, timeline, width }: TimeAxisProps) {
  const language = useContentLanguage();
  // Fixed to UTC like the clock times beside it. In the browser's own time zone, a tick at
  // midnight UTC could be labelled with the day before.
  const day = (timeMs: number) =>
    formatDate(timeMs, { weekday: 'short', day: 'numeric', timeZone: 'UTC' }, language);
  return (
    <>
      <path className={styles.axis} d={`M${left} ${ROWS.ticks}H${right}`} />
      {ticks.map(({ timeMs, isDay, x }) => (
        <g key={timeMs}>
          <path className={styles.axis} d={`M${x} ${ROWS.ticks - 3}v6`} />
          <text x={x} y={ROWS.clock} textAnchor="middle">
            {isDay ? day(timeMs) : clock(timeMs)}
          </text>
        </g>
      ))}
      <g className={styles.end}>
        <text x={left} y={ROWS.clock} textAnchor="middle">
          {clock(timeline.departureMs)}
        </text>
        <text x={width} y={ROWS.clock} textAnchor="end">
          {clock(timeline.arrivalMs)}
        </text>
      </g>
    </>
  );
}

/** Marks that the legend always has, and those that it has only if they occur. */
const ALWAYS: readonly ComfortMark[] = ['good', 'moderate', 'rough'];
/**
 * Appended after the constant ones, in this order, whatever the order in which they occur in the
 * chart.
 */
const SOMETIMES: readonly ComfortMark[] = ['unsure', 'unknown'];

/**
 * The marks come from the bars drawn: with only good and unsure bars, the legend lists good,
 * moderate, rough and unsure, and adds the hint about unsure. Each swatch's y and height add up to
 * 12, so the small bars stand on a common baseline and differ only in height, as with 8 + 4 for
 * good and 4 + 8 for moderate.
 */
function Legend({ marks, hasTides }: { marks: ReadonlySet<ComfortMark>; hasTides: boolean }) {
  const t = useText();
  return (
    <>
      <div className={kit.keys}>
        {[...ALWAYS, ...SOMETIMES.filter((mark) => marks.has(mark))].map((mark) => (
          <span key={mark}>
            <svg className={`${chart.chart} ${styles.chart}`} width={12} height={12} aria-hidden>
              <rect {...SWATCHES[mark]} width={12} data-mark={mark} />
            </svg>
            {t(texts[mark])}
          </span>
        ))}
        {(['day', 'night'] as const).map((part) => (
          <span key={part}>
            <svg className={`${chart.chart} ${styles.chart}`} width={12} height={12} aria-hidden>
              <rect className={styles[part]} x={0.5} y={0.5} width={11} height={11} />
            </svg>
            {t(texts[part])}
          </span>
        ))}
        {hasTides && (
          <>
            <span>▲ {t(texts.highTide)}</span>
            <span>▼ {t(texts.lowTide)}</span>
          </>
        )}
      </div>
      <p className={kit.note}>
        {t(texts.strongest)} {marks.has('unsure') && t(texts.unsureHint)}
      </p>
    </>
  );
}

/** The chart's bars, scaled down for the legend. */
const SWATCHES: Record<ComfortMark, { y: number; height: number }> = {
  good: { y: 8, height: 4 },
  unsure: { y: 8, height: 4 },
  moderate: { y: 4, height: 8 },
  rough: { y: 0, height: 12 },
  unknown: { y: 0, height: 12 },
};
