import { CHART_FONT, writeOnChart } from '../../core/map/canvas/chartText';

/** A mark's number, under the mark at 0, 0. */
export function writeBelow(context: CanvasRenderingContext2D, text: string) {
  context.font = CHART_FONT;
  context.textAlign = 'center';
  writeOnChart(context, text, 0, 26);
}
