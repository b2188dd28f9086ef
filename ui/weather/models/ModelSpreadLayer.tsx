/*
 * Draws circles at up to nine places of the chart, coloured by how far the chosen weather models
 * differ there in wind and pressure. The resting view and the zoom give the places, which together
 * with the selected models form one request path. The parsed answer becomes rows of statistics by
 * place and hour, and the row of the shown hour becomes the mark that both the drawing and the
 * tooltip read. Places, comparisons and spreads are matched by index, so their order must stay the
 * same from request to mark.
 */
import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { CHART_FONT, writeOnChart } from '../../core/map/canvas/chartText';
import { GridLayer } from '../../core/map/GridLayer';
import { useRestingView, useZoom } from '../../core/map/useChartView';
import { useReportState } from '../../core/net/reportState';
import { useAnswer } from '../../core/net/useAnswer';
import { useLayerTime } from '../../core/session/useLayerTime';
import { hourShown } from '../../core/session/useShown';
import { forecast } from '../texts';
import { useComparedModels } from './comparedModels';
import { comparedPlaces } from './comparedPlaces';
import { modelComparison } from './comparisonTexts';
import { comparisonPath, ModelComparisons } from './modelComparison';
import { computeModelSpreads, confidenceSignal, type ModelSpreadRow } from './modelSpread';
import { modelSpread as texts } from './texts';

/** Debounce: each pan and zoom costs part of the service's allowance. */
const REST_MS = 1000;
const COLOURS = {
  good: { fill: '#059669', outline: '#047857' },
  warn: { fill: '#d97706', outline: '#b45309' },
  danger: { fill: '#dc2626', outline: '#b91c1c' },
};

/**
 * `confidence` repeats the row's own value with null ruled out, so drawing and tooltip need no
 * check for it.
 */
type SpreadMark = LatLng & { row: ModelSpreadRow; confidence: number };

const look: MarkLook<SpreadMark> = {
  draw(context, { row, confidence }) {
    const { fill, outline } = COLOURS[confidenceSignal(confidence)];
    context.beginPath();
    context.arc(0, 0, look.radiusPx, 0, 2 * Math.PI);
    context.fillStyle = fill;
    context.globalAlpha = 0.45;
    context.fill();
    context.strokeStyle = outline;
    context.lineWidth = 3;
    context.globalAlpha = 0.9;
    context.stroke();
    // Back to full opacity, or the texts would be as translucent as the circle.
    context.globalAlpha = 1;
    context.textAlign = 'center';
    context.font = `bold ${CHART_FONT}`;
    writeOnChart(context, formatWithUnit(confidence * 100, '%', 0), 0, -2);
    context.font = CHART_FONT;
    // Half the difference between the extreme models: 20 and 24 knots give ±2.
    writeOnChart(context, `±${Math.round((row.wind?.spread ?? 0) / 2)} kts`, 0, 12);
  },
  radiusPx: 32,
};

/** Layer that shows at several places how well the chosen weather models agree. */
export function ModelSpreadLayer() {
  const t = useText();
  const selected = useComparedModels((s) => s.selected);
  const view = useRestingView(REST_MS);
  const zoom = useZoom();
  const places = useMemo(() => comparedPlaces(view, zoom), [view, zoom]);
  const canCompare = selected.length > 1 && places.length > 0;
  const answer = useAnswer(
    'openMeteo',
    canCompare ? comparisonPath(places, selected) : null,
    ModelComparisons,
  );
  const comparisons = answer?.phase === 'ready' ? answer.value : null;
  const spreads = useMemo(() => comparisons?.map(computeModelSpreads) ?? [], [comparisons]);
  const shownHourMs = hourShown(useLayerTime({ hourOnly: forecast.modelSpread }));
  const marks = useMemo(
    () =>
      spreads.flatMap((rows, i): SpreadMark[] => {
        // The times must be equal to the millisecond, so an hour outside the seven forecast days
        // finds no row and the place gets no mark.
        const row = rows.find(({ time }) => time === shownHourMs);
        // Compared with null because 0 is a valid confidence, that of models in full disagreement.
        return row && row.confidence !== null
          ? [{ ...(places[i] as LatLng), row, confidence: row.confidence }]
          : [];
      }),
    [spreads, places, shownHourMs],
  );
  // `comparisons` is null until an answer is ready, so loading isn't reported as a lack of data.
  // An empty list is truthy and does count as one.
  const problem = !canCompare
    ? modelComparison.selectTwo
    : comparisons && marks.length === 0
      ? modelComparison.notThen
      : null;
  useReportState(useMemo(() => (problem ? { phase: 'failed', reason: t(problem) } : null), [problem, t]));
  // Statistics that are null leave out their line of the tooltip.
  const tooltipHtml = ({ row: { wind, pressure, windDir }, confidence }: SpreadMark) =>
    [
      `<b>${t(texts.confidence, { percent: Math.round(confidence * 100) })}</b>`,
      wind && t(texts.wind, { half: formatNumber(wind.spread / 2, 1), mean: Math.round(wind.mean) }),
      pressure && t(texts.pressure, { half: formatNumber(pressure.spread / 2, 1) }),
      windDir && t(texts.direction, { degrees: Math.round(windDir.spread) }),
    ]
      .filter(Boolean)
      .join('<br>');
  return <GridLayer symbols={marks} look={look} tooltipHtml={tooltipHtml} />;
}
