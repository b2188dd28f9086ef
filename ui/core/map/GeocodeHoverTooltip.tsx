import { type LatLng, type LeafletMouseEvent, Tooltip } from 'leaflet';
import { useEffect } from 'react';
import { useMap } from 'react-leaflet';
import { lazyCalls } from '../lazyCalls';
import { service } from '../net/services';
import { escapeHtml } from './markup';
import { useToolWithPointer } from './useChartTool';

const { placeName } = lazyCalls(() => import('../net/geocoder'));

const REST_MS = 500;

const keyOf = ({ lat, lng }: LatLng) => `${lat.toFixed(3)},${lng.toFixed(3)}`;

/**
 * A tooltip with the name of a place on land: where the pointer rests if the geocoder's terms allow that, else where the
 * sailor clicks.
 */
export function GeocodeHoverTooltip() {
  const map = useMap();
  const toolHasPointer = useToolWithPointer() !== null;
  useEffect(() => {
    if (toolHasPointer) return;
    const tooltip = new Tooltip({ direction: 'right', offset: [12, 0], className: 'place-name' });
    let restTimer: ReturnType<typeof setTimeout> | undefined;
    /** Key of the position whose name is shown or being looked up. */
    let currentKey = '';
    const hide = () => {
      clearTimeout(restTimer);
      tooltip.remove();
      currentKey = '';
    };
    const showName = async (position: LatLng) => {
      const key = keyOf(position);
      if (key === currentKey) return;
      currentKey = key;
      const name = await placeName(position.lat, position.lng).catch(() => null);
      if (currentKey !== key) return; // the pointer has moved on
      const hasPopup = map.getPane('popupPane')?.hasChildNodes(); // the click has opened one, which would cover the name
      if (!name || hasPopup) {
        tooltip.remove();
        return;
      }
      const label = `${escapeHtml(name)}<small>© OpenStreetMap</small>`;
      tooltip.setLatLng(position).setContent(label).addTo(map);
    };
    const handlers = service('nominatim').lookUpOnHover
      ? {
          mousemove({ latlng }: LeafletMouseEvent) {
            clearTimeout(restTimer);
            if (keyOf(latlng) !== currentKey) restTimer = setTimeout(showName, REST_MS, latlng);
          },
          mouseout: hide,
        }
      : { click: ({ latlng }: LeafletMouseEvent) => void showName(latlng), mouseout: hide };
    map.on(handlers);
    map.on('popupopen', hide);
    return () => {
      map.off(handlers);
      map.off('popupopen', hide);
      hide();
    };
  }, [map, toolHasPointer]);
  return null;
}
