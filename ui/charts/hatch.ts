/** The patterns repeat after so many pixels. */
export const HATCH_PX = 12;

/** Waters of which nothing is known have slanting lines, and those of a chart that is far too coarse upright ones. */
export type HatchLines = 'slanting' | 'upright';

/** Thin lines, dark beside pale, so that they show on any chart. */
export function drawHatch(lines: HatchLines = 'slanting'): HTMLCanvasElement {
  const tile = document.createElement('canvas');
  tile.width = HATCH_PX;
  tile.height = HATCH_PX;
  const context = tile.getContext('2d');
  for (const [colour, aside] of [
    ['#0a162866', 0],
    ['#ffffff55', 1.5],
  ] as const) {
    if (!context) break;
    context.strokeStyle = colour;
    context.beginPath();
    for (const left of [-HATCH_PX, 0, HATCH_PX]) {
      context.moveTo(left + aside, HATCH_PX);
      context.lineTo(left + aside + (lines === 'slanting' ? HATCH_PX : 0), 0);
    }
    context.stroke();
  }
  return tile;
}
