import { useMapEvents } from 'react-leaflet';
import { offsetBesidePlace } from '../kit/placeNotes';

/** What is told at the pointer stays on the chart, and beside panels and buttons: they lie above it. */
export function TooltipsInside() {
  const map = useMapEvents({
    tooltipopen({ tooltip }) {
      const element = tooltip.getElement();
      const at = tooltip.getLatLng();
      if (!element || !at || tooltip.options.permanent) return;
      element.style.translate = ''; // of an earlier opening
      const { x, y } = offsetBesidePlace(map.getContainer(), element, map.latLngToContainerPoint(at));
      element.style.translate = `${x}px ${y}px`;
    },
  });
  return null;
}
