import type { Map as LeafletMap } from 'leaflet';
import { useEffect, useState } from 'react';
import { useMap } from 'react-leaflet';
import type { Frame } from '../canvas/mercator';
import { joinChart, type Rank, type SharedLayer } from './sharedChart';

/** Lets a layer share the chart's space with the others: pass the result to `writeAmongOthers`. */
export function useSharedLayer(rank: Rank): SharedLayer {
  const map = useMap();
  const [layer] = useState<SharedLayer>(() => ({ rank, drawing: null, paintAgain: () => {} }));
  useEffect(() => joinChart(map, layer), [map, layer]);
  return layer;
}

/** The visible chart as a frame, for layers that draw without a canvas. */
export function visibleFrame(map: LeafletMap): Frame {
  const zoom = map.getZoom();
  const { x: left, y: top } = map.getPixelBounds().getTopLeft();
  const { x: width, y: height } = map.getSize();
  return { zoom, worldPx: 256 * 2 ** zoom, left, top, width, height };
}
