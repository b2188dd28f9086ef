import { useMapEvents } from 'react-leaflet';

const GAP_PX = 4;

/** How far to move so that both ends lie inside; the start wins where there isn't room for both. */
const inwards = (start: number, end: number, from: number, to: number) =>
  Math.max(from + GAP_PX - start, Math.min(0, to - GAP_PX - end));

/** What is told at the pointer stays within the chart: at its edges the figures would be cut off. */
export function TooltipsInside() {
  const map = useMapEvents({
    tooltipopen({ tooltip }) {
      const element = tooltip.getElement();
      if (!element || tooltip.options.permanent) return;
      element.style.translate = ''; // of an earlier opening
      const box = element.getBoundingClientRect();
      const chart = map.getContainer().getBoundingClientRect();
      const right = inwards(box.left, box.right, chart.left, chart.right);
      const down = inwards(box.top, box.bottom, chart.top, chart.bottom);
      element.style.translate = `${right}px ${down}px`;
    },
  });
  return null;
}
