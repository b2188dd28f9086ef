import { lastingCanvas } from '../core/map/canvas/lastingCanvas';

/** Width and height of the pattern's repeating tile. */
export const HATCH_PX = 12;

/** Slanting lines mark waters without any data. Upright lines mark waters whose chart is far too coarse for the zoom. */
export type HatchLines = 'slanting' | 'upright';

/** Cache of the repeating tiles. */
const tiles = new Map<HatchLines, OffscreenCanvas>();

/** Returns a fill pattern of thin lines. Each is a dark line beside a pale one, so that it is visible on any chart. */
export function hatchPattern(
  context: CanvasRenderingContext2D,
  lines: HatchLines = 'slanting',
): CanvasPattern | null {
  const tile = tiles.get(lines) ?? drawTile(lines);
  tiles.set(lines, tile);
  return context.createPattern(tile, 'repeat');
}

function drawTile(lines: HatchLines): OffscreenCanvas {
  const context = lastingCanvas(HATCH_PX, HATCH_PX);
  const slantPx = lines === 'slanting' ? HATCH_PX : 0;
  for (const { colour, offsetPx } of [
    { colour: '#0a162866', offsetPx: 0 },
    { colour: '#ffffff55', offsetPx: 1.5 },
  ]) {
    context.strokeStyle = colour;
    context.beginPath();
    for (const left of [-HATCH_PX, 0, HATCH_PX]) {
      context.moveTo(left + offsetPx, HATCH_PX);
      context.lineTo(left + offsetPx + slantPx, 0);
    }
    context.stroke();
  }
  return context.canvas;
}
