import { useState } from 'react';
import { useMapEvents } from 'react-leaflet';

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
