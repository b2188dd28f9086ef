import { useMapEvents } from 'react-leaflet';
import { offsetBesidePlace } from '../kit/placeNotes';

/** Shifts tooltips so that they aren't cut off at the chart's edge or covered by panels and buttons. */
export function TooltipsInside() {
  const map = useMapEvents({
    tooltipopen({ tooltip }) {
      const element = tooltip.getElement();
      const position = tooltip.getLatLng();
      if (!element || !position || tooltip.options.permanent) return;
      element.style.translate = ''; // removes the previous shift
      const { x, y } = offsetBesidePlace(map.getContainer(), element, map.latLngToContainerPoint(position));
      element.style.translate = `${x}px ${y}px`;
    },
  });
  return null;
}
