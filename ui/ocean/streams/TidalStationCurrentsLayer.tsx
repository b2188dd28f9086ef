/*
 * Draws an arrow for the tidal stream at each station that has a noticeable one at the time shown.
 * The resting view and the time go to `useTidalSeries`, which returns the stations' series for
 * drawing and an answer that describes the load. From each series the prediction nearest to the
 * time becomes a mark for `GridLayer`. Separately, `stateOf` turns the answer into the state that
 * is reported with `retry`, so that an empty chart comes with a reason.
 */
import { memo, useCallback, useMemo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { drawArrow } from '../../core/map/canvas/shapes';
import { GridLayer } from '../../core/map/GridLayer';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView } from '../../core/map/useChartView';
import type { Answer, AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { stations as texts } from '../oceanTexts';
import { useTideTime } from '../tides/useTideHeights';
import { nearestPrediction, type StreamPrediction, type TidalStationSeries } from './tidalStation';
import { useTidalSeries } from './useTidalSeries';

const REST_MS = 400;
/** Minimum speed of a stream that gets an arrow. */
const MIN_ARROW_KN = 0.1;

/**
 * A station's own fields with the one prediction for the time shown, so that drawing and tooltip
 * need nothing but the mark.
 */
type StationMark = TidalStationSeries['station'] & { stream: StreamPrediction };

/**
 * The bounds are exclusive: exactly 2 knots is still amber and exactly 1 knot still green.
 */
const colourOf = (knots: number) => (knots > 2 ? '#f87171' : knots > 1 ? '#fbbf24' : '#4ade80');

const LOOK: MarkLook<StationMark> = {
  // The length grows by 7.5 px per knot from 20 px and stops at 4 knots: 1 knot gives 27.5 px, and
  // 4 knots or more give 50 px.
  draw: (context, { stream: { speed, direction } }) =>
    drawArrow(context, {
      towards: direction,
      lengthPx: 20 + Math.min(2, speed / 2) * 15,
      colour: colourOf(speed),
    }),
  radiusPx: 16,
};

/** Map layer: arrows for the tidal streams at the stations around the centre of the chart, at the time shown. */
export const TidalStationCurrentsLayer = memo(() => {
  const t = useText();
  const language = useContentLanguage();
  const timeMs = useTideTime();
  const { series, answer, retry } = useTidalSeries(useRestingView(REST_MS), timeMs);
  // The state is memoised so that the same object is reported until the answer, the time or the
  // language lookup changes.
  useReportState(
    useMemo(() => stateOf(answer, timeMs, t), [answer, timeMs, t]),
    retry,
  );
  const marks = useMemo(
    () =>
      series.flatMap((stationSeries): StationMark[] => {
        // There may be no prediction for this time. The station then gets no arrow, and `stateOf`
        // makes the same lookup to tell whether that holds for all of them.
        const stream = nearestPrediction(stationSeries, timeMs);
        // A stream of exactly 0.1 knots is still drawn. A weaker one gets no arrow but counts as
        // known in `stateOf`, so slack water isn't reported as missing data.
        return stream && stream.speed >= MIN_ARROW_KN ? [{ ...stationSeries.station, stream }] : [];
      }),
    [series, timeMs],
  );
  // The tooltip is a string of HTML, so the station's name has to be escaped. The time in it is
  // that of the chart.
  const tooltipHtml = useCallback(
    ({ name, stream: { speed, direction } }: StationMark) =>
      `<b>${escapeHtml(name)}</b><br>${t(texts.current, {
        speed: formatNumber(speed, 1),
        direction: Math.round(direction),
      })}<br>${dayAndClockText(timeMs, language)}`,
    [t, timeMs, language],
  );
  return <GridLayer symbols={marks} look={LOOK} tooltipHtml={tooltipHtml} />;
});

/**
 * The load state to report. Missing stations or hours are reported too, as without arrows they would read as slack
 * water.
 */
function stateOf(answer: Answer<TidalStationSeries[]>, timeMs: number, t: TextLookup): AnswerState {
  // This phase is handled first to give it a reason in the sailor's language. Other phases without
  // a value pass through unchanged, and only after that can `answer.value` be read.
  if (answer.phase === 'nothing') return { phase: 'nothing', reason: t(texts.none) };
  if (answer.phase !== 'ready') return answer;
  // An answer can be ready although single stations failed. One failure is enough to report the
  // whole layer as failed, with the names of the stations concerned; `marks` doesn't depend on
  // this state, so arrows are still drawn from `series`.
  const failed = answer.value.filter(({ hasFailed }) => hasFailed);
  if (failed.length > 0) {
    const names = failed.map(({ station }) => station.name).join(', ');
    return { phase: 'failed', reason: t(texts.missing, { names }) };
  }
  // One station with a prediction for this time is enough. An empty list counts as unknown, since
  // `some` is false for it.
  const isKnown = answer.value.some((series) => nearestPrediction(series, timeMs));
  return isKnown ? answer : { phase: 'nothing', reason: t(texts.noneNow) };
}
