import { CHART_FONT, TakenRoom } from './chartText';
import type { Mark } from './mark';
import type { Frame } from './mercator';

const HEIGHT_PX = 18;
const GAP_PX = 6;

/** Dark on bright, so that at night, too, nothing else on the chart is as bright. */
const GROUND = '#ffe4e1';
const TEXT = '#3d0805';

/** Beside the marks, where no other warning stands. */
export function writeWarnings<T>(
  context: CanvasRenderingContext2D,
  { width, height }: Frame,
  marks: readonly Mark<T>[],
  warning: (of: T) => string | null,
) {
  const room = new TakenRoom(width, height);
  context.font = `bold ${CHART_FONT}`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  for (const { of, x, y, radius } of marks) {
    const text = warning(of);
    if (!text) continue;
    const width = context.measureText(text).width + 12;
    const box = (left: number, top: number) => ({ left, top, width, height: HEIGHT_PX });
    const away = radius + GAP_PX;
    const free = [
      box(x - width / 2, y + away),
      box(x - width / 2, y - away - HEIGHT_PX),
      box(x + away, y - HEIGHT_PX / 2),
      box(x - away - width, y - HEIGHT_PX / 2),
    ].find((place) => room.isFree(place));
    if (!free) continue;
    room.take(free);
    context.beginPath();
    context.roundRect(free.left, free.top, free.width, free.height, 3);
    context.fillStyle = GROUND;
    context.fill();
    context.fillStyle = TEXT;
    context.fillText(text, free.left + free.width / 2, free.top + free.height / 2 + 1);
  }
  context.textAlign = 'start';
  context.textBaseline = 'alphabetic';
}
