import type { GridLayer } from 'leaflet';
import { useEffect } from 'react';
import { useMap } from 'react-leaflet';

/** Keeps a tile layer on the map, with this opacity and z-index, until the component unmounts. */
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
