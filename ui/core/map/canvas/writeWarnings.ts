import { CHART_FONT, type OccupiedSpace } from './chartText';
import type { Mark } from './mark';

const HEIGHT_PX = 18;
const GAP_PX = 6;

/** Dark text on a bright background: also at night, nothing else on the chart is as bright. */
const BACKGROUND = '#ffe4e1';
const TEXT = '#3d0805';

/** Writes the warnings of marks beside them, unless something is in the way on all four sides. */
export function writeWarnings<T>(
  context: CanvasRenderingContext2D,
  room: OccupiedSpace,
  marks: readonly Mark<T>[],
  warning: (item: T) => string | null,
) {
  context.font = `bold ${CHART_FONT}`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  for (const { item, x, y, radius } of marks) {
    const text = warning(item);
    if (!text) continue;
    const textWidth = context.measureText(text).width + 12;
    const boxAt = (left: number, top: number) => ({ left, top, width: textWidth, height: HEIGHT_PX });
    const distance = radius + GAP_PX;
    const free = [
      boxAt(x - textWidth / 2, y + distance),
      boxAt(x - textWidth / 2, y - distance - HEIGHT_PX),
      boxAt(x + distance, y - HEIGHT_PX / 2),
      boxAt(x - distance - textWidth, y - HEIGHT_PX / 2),
    ].find((box) => room.isFree(box));
    if (!free) continue;
    room.take(free);
    context.beginPath();
    context.roundRect(free.left, free.top, free.width, free.height, 3);
    context.fillStyle = BACKGROUND;
    context.fill();
    context.fillStyle = TEXT;
    context.fillText(text, free.left + free.width / 2, free.top + free.height / 2 + 1);
  }
  context.textAlign = 'start';
  context.textBaseline = 'alphabetic';
}
