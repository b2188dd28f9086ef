import { CHART_FONT, writeOnChart } from '../../core/map/canvas/chartText';

/** Writes a value, such as a current's speed, below its mark. The mark's centre is the canvas origin. */
export function writeBelowMark(context: CanvasRenderingContext2D, text: string) {
  context.font = CHART_FONT;
  context.textAlign = 'center';
  writeOnChart(context, text, 0, 26);
}
