import { useMapEvents } from 'react-leaflet';
import { useChartRoom } from '../kit/floating';

const GAP_PX = 4;
/** Buttons that stand in this part of the chart's width stand at its side. */
const SIDE = 1 / 3;

/** How far to move so that both ends lie inside; the start wins where there isn't room for both. */
const inwards = (start: number, end: number, from: number, to: number) =>
  Math.max(from + GAP_PX - start, Math.min(0, to - GAP_PX - end));

/** Between the buttons at the chart's sides, which lie above all that it tells. */
function freeWidth(chart: DOMRect, { top, bottom }: { top: number; bottom: number }) {
  const buttons = useChartRoom.getState().room?.querySelectorAll('[data-keep-free]') ?? [];
  let { left, right } = chart;
  for (const button of buttons) {
    const box = button.getBoundingClientRect();
    if (box.bottom < top || box.top > bottom || box.width === 0) continue;
    if (box.right < chart.left + SIDE * chart.width) left = Math.max(left, box.right);
    if (box.left > chart.right - SIDE * chart.width) right = Math.min(right, box.left);
  }
  return { left, right };
}

/** What is told at the pointer stays within the chart: at its edges the figures would be cut off. */
export function TooltipsInside() {
  const map = useMapEvents({
    tooltipopen({ tooltip }) {
      const element = tooltip.getElement();
      if (!element || tooltip.options.permanent) return;
      element.style.translate = ''; // of an earlier opening
      const box = element.getBoundingClientRect();
      const chart = map.getContainer().getBoundingClientRect();
      const down = inwards(box.top, box.bottom, chart.top, chart.bottom);
      const free = freeWidth(chart, { top: box.top + down, bottom: box.bottom + down });
      const fits = (from: number, to: number) => to - from >= box.width + 2 * GAP_PX;
      const left = fits(free.left, free.right) ? free.left : chart.left;
      const right = fits(left, free.right) ? free.right : chart.right;
      element.style.translate = `${inwards(box.left, box.right, left, right)}px ${down}px`;
    },
  });
  return null;
}
