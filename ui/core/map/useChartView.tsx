import type { LatLngBounds, Map as LeafletMap } from 'leaflet';
import { useEffect, useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import type { Box } from '../../../common/sphere';

const STEP_DEG = 30;

/**
 * The longitude of the chart's centre in steps of 30°, so that it seldom changes. Layers shift their objects by
 * multiples of 360° to be near it, so that they are also visible on a chart across 180°.
 */
export function useCentreLongitude(): number {
  const roundedLng = () => Math.round(map.getCenter().lng / STEP_DEG) * STEP_DEG;
  const map = useMapEvents({ move: () => setLng(roundedLng()) });
  const [lng, setLng] = useState(roundedLng);
  return lng;
}

/** The chart's zoom. */
export function useZoom(): number {
  const map = useMapEvents({ zoomend: () => setZoom(map.getZoom()) });
  const [zoom, setZoom] = useState(() => map.getZoom());
  return zoom;
}

/** The visible area of the chart, and its zoom. */
export interface View extends Box {
  zoom: number;
}

const viewOf = (map: LeafletMap): View => ({ ...boxOfBounds(map.getBounds()), zoom: map.getZoom() });

/** The visible area of the chart, debounced: it changes when the chart hasn't moved for `restMs`. Use it to load data. */
export function useRestingView(restMs: number): View {
  const map = useMap();
  const [view, setView] = useState(() => viewOf(map));
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const onStart = () => clearTimeout(timer);
    const onEnd = () => {
      clearTimeout(timer);
      timer = setTimeout(() => setView(viewOf(map)), restMs);
    };
    map.on({ movestart: onStart, moveend: onEnd });
    return () => {
      clearTimeout(timer);
      map.off({ movestart: onStart, moveend: onEnd });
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
