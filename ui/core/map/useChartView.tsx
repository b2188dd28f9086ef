import type { LatLngBounds, Map as LeafletMap } from 'leaflet';
import { useEffect, useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import type { Box } from '../../../common/sphere';

const BAND_DEG = 30;

/** About where the chart looks. Everything is drawn on that side of the world, also across 180°. */
export function useCentreLongitude(): number {
  const band = () => Math.round(map.getCenter().lng / BAND_DEG) * BAND_DEG;
  const map = useMapEvents({ move: () => setLng(band()) });
  const [lng, setLng] = useState(band);
  return lng;
}

export function useZoom(): number {
  const map = useMapEvents({ zoomend: () => setZoom(map.getZoom()) });
  const [zoom, setZoom] = useState(() => map.getZoom());
  return zoom;
}

/** What the chart shows, and from how near. */
export interface View extends Box {
  zoom: number;
}

const viewOf = (map: LeafletMap): View => ({ ...boxOfBounds(map.getBounds()), zoom: map.getZoom() });

/** What the chart shows, told when it has come to rest: never what lies below a flight. */
export function useRestingView(restMs: number): View {
  const map = useMap();
  const [view, setView] = useState(() => viewOf(map));
  useEffect(() => {
    let rest: ReturnType<typeof setTimeout> | undefined;
    const onStart = () => clearTimeout(rest);
    const onMoved = () => {
      clearTimeout(rest);
      rest = setTimeout(() => setView(viewOf(map)), restMs);
    };
    map.on({ movestart: onStart, moveend: onMoved });
    return () => {
      clearTimeout(rest);
      map.off({ movestart: onStart, moveend: onMoved });
    };
  }, [map, restMs]);
  return view;
}

export const boxOfBounds = (bounds: LatLngBounds): Box => ({
  south: bounds.getSouth(),
  west: bounds.getWest(),
  north: bounds.getNorth(),
  east: bounds.getEast(),
});
