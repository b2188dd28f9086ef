import { useEffect, useMemo, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { useChartCanvas } from '../../core/map/canvas/ChartCanvas';
import type { Frame } from '../../core/map/canvas/mercator';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useOverlays } from '../../core/session/overlays';
import { cellObjects as texts } from '../objects/texts';
import { useChartObjects } from '../objects/useChartObjects';
import { type Charts, indexCell } from './chartedAt';
import { hatchingPainter, surveyView, tilesIn } from './paintHatching';
import { showsObjects } from './showsObjects';
import { useCharts } from './useCharts';
import { NO_CHARTS_IN_VIEW, useChartsInView } from './useChartsInView';

/** Lowest zoom with hatching. At lower zooms, charts of single harbours would only be tiny holes in it. */
const MIN_ZOOM = 8;

/**
 * Returns the charts that count as covering the sea: waters without any of them are hatched. While the layer "ENC Charts" is
 * off, ENC cells count only if another layer draws marks, wrecks, rules or harbours from them. That includes cells of hidden
 * charts.
 */
function useChartsToCheck(): Charts {
  const shownCharts = useCharts('shown');
  const showsCells = useOverlays((s) => s.showENC);
  const drawsObjects = useOverlays(showsObjects);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  return useMemo(() => {
    if (showsCells) return shownCharts;
    const cells = [...cellsOf].flatMap(([id, chartCells]) => chartCells.map((cell) => indexCell(id, cell)));
    return { ...shownCharts, cells: drawsObjects ? cells : [] };
  }, [shownCharts, showsCells, drawsObjects, cellsOf]);
}

/**
 * Hatches waters whose chart is far too coarse and, while a layer draws objects from ENC cells, those without any chart: they
 * would look free of dangers. Also keeps `useChartsInView` up to date.
 */
export function UnknownWaters() {
  const charts = useChartsToCheck();
  const showsCells = useOverlays((s) => s.showENC);
  const drawsObjects = useOverlays(showsObjects);
  const hasCells = useChartObjects((s) => s.cellsOf.size > 0 || s.unread.length > 0);
  const [lookUpCount, setLookUpCount] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: paints again each time more tiles were looked up
  const painter = useMemo(() => {
    const hatchesUncharted = drawsObjects && hasCells;
    const paintHatching = hatchingPainter(charts, { hatchesUncharted, showsCells });
    const updateChartsInView = (frame: Frame) => {
      const { hasUncharted, mostEnlarged } = surveyView(charts, frame);
      const isDrawn = showsCells || !mostEnlarged?.scale; // raster charts have no scale, and are always drawn
      useChartsInView.setState({
        isHatched: hasUncharted && hatchesUncharted,
        mostEnlarged: isDrawn ? mostEnlarged : null,
      });
    };
    return {
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        if (frame.zoom < MIN_ZOOM) {
          useChartsInView.setState(NO_CHARTS_IN_VIEW);
          return false;
        }
        const tiles = tilesIn(frame).map(({ tile }) => tile);
        const lookUps = charts.rasterCharts
          .map((rasterChart) => rasterChart.lookUp(tiles))
          .filter((lookUp) => lookUp !== null);
        if (lookUps.length === 0) updateChartsInView(frame);
        else void Promise.all(lookUps).then(() => setLookUpCount((count) => count + 1));
        paintHatching(context, frame);
        return true;
      },
    };
  }, [charts, showsCells, drawsObjects, hasCells, lookUpCount]);
  useChartCanvas(painter, 'overlayPane');
  useEffect(() => () => useChartsInView.setState(NO_CHARTS_IN_VIEW), []);
  useReportMissingCharts(drawsObjects, hasCells);
  return null;
}

/** Adds a note at the edge of the map if there are no ENC cells at all, or none for the hatched waters. */
function useReportMissingCharts(drawsObjects: boolean, hasCells: boolean) {
  const t = useText();
  const isListed = useChartObjects((s) => s.objects.cells !== undefined);
  const isHatched = useChartsInView((s) => s.isHatched);
  const state = useMemo((): AnswerState | null => {
    if (isListed && !hasCells && drawsObjects) return { phase: 'nothing', reason: t(texts.noCharts) };
    return isHatched ? { phase: 'nothing', reason: t(texts.hatched) } : null;
  }, [isListed, hasCells, drawsObjects, isHatched, t]);
  useReportState(state);
}
