import { CHART_FONT, writeOnChart } from '../../core/map/canvas/chartText';

/** Draws "?" where the forecast has no value, since no mark would mean good conditions. */
export function drawUnknown(context: CanvasRenderingContext2D) {
  context.globalAlpha = 0.7;
  context.font = CHART_FONT;
  context.textAlign = 'center';
  writeOnChart(context, '?', 0, 4);
  context.globalAlpha = 1;
}
