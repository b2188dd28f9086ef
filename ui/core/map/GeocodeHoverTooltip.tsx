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
 * The name of a place on the chart: where the pointer rests, when the geocoder allows that, else where the
 * sailor clicks. Shows nothing at sea.
 */
export function GeocodeHoverTooltip() {
  const map = useMap();
  const toolHasPointer = useToolWithPointer() !== null;
  useEffect(() => {
    if (toolHasPointer) return;
    const tooltip = new Tooltip({ direction: 'right', offset: [12, 0], className: 'place-name' });
    let rest: ReturnType<typeof setTimeout> | undefined;
    let asked = '';
    const forget = () => {
      clearTimeout(rest);
      tooltip.remove();
      asked = '';
    };
    const name = async (at: LatLng) => {
      const key = keyOf(at);
      if (key === asked) return;
      asked = key;
      const place = await placeName(at.lat, at.lng).catch(() => null);
      if (asked !== key) return; // another place was asked for, or the pointer has left
      const hasPopup = map.getPane('popupPane')?.hasChildNodes(); // it answers the press, and would lie over the name
      if (!place || hasPopup) return void tooltip.remove();
      const label = `${escapeHtml(place)}<small>© OpenStreetMap</small>`;
      tooltip.setLatLng(at).setContent(label).addTo(map);
    };
    const handlers = service('nominatim').lookUpOnHover
      ? {
          mousemove({ latlng }: LeafletMouseEvent) {
            clearTimeout(rest);
            if (keyOf(latlng) !== asked) rest = setTimeout(name, REST_MS, latlng);
          },
          mouseout: forget,
        }
      : { click: ({ latlng }: LeafletMouseEvent) => void name(latlng), mouseout: forget };
    map.on(handlers);
    map.on('popupopen', forget);
    return () => {
      map.off(handlers);
      map.off('popupopen', forget);
      forget();
    };
  }, [map, toolHasPointer]);
  return null;
}
