import type { LatLngBounds } from 'leaflet';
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

/** What the chart shows, told when it has come to rest. */
export function useRestingView(restMs: number): Box {
  const map = useMap();
  const [view, setView] = useState(() => boxOfBounds(map.getBounds()));
  useEffect(() => {
    let rest: ReturnType<typeof setTimeout> | undefined;
    const onMoved = () => {
      clearTimeout(rest);
      rest = setTimeout(() => setView(boxOfBounds(map.getBounds())), restMs);
    };
    map.on('moveend', onMoved);
    return () => {
      clearTimeout(rest);
      map.off('moveend', onMoved);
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
