import type { GridLayer } from 'leaflet';
import { useEffect } from 'react';
import { useMap } from 'react-leaflet';

/** Keeps a chart's tiles on the map. Of all tiles those with the highest `zIndex` lie on top. */
export function useChartTiles(layer: GridLayer, opacity: number, zIndex: number) {
  const map = useMap();
  useEffect(() => {
    layer.addTo(map);
    return () => {
      layer.remove();
    };
  }, [map, layer]);
  useEffect(() => {
    layer.setOpacity(opacity).setZIndex(zIndex);
  }, [layer, opacity, zIndex]);
}
