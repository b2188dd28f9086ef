import type { Map as LeafletMap } from 'leaflet';
import { useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import type { Box } from '../../../common/sphere';

interface VisibleWorld extends Box {
  zoom: number;
}

const STEP_DEG = 30;

/** The map's bounds with a margin, rounded outwards to multiples of 30°, so that small moves don't change them. */
function visibleWorld(map: LeafletMap): VisibleWorld {
  const bounds = map.getBounds().pad(0.1);
  const down = (degrees: number) => STEP_DEG * Math.floor(degrees / STEP_DEG);
  const up = (degrees: number) => STEP_DEG * Math.ceil(degrees / STEP_DEG);
  return {
    south: down(bounds.getSouth()),
    west: down(bounds.getWest()),
    north: up(bounds.getNorth()),
    east: up(bounds.getEast()),
    zoom: map.getZoom(),
  };
}

/** The part of the world that the chart shows, updated after each move. Longitudes continue beyond 180° where the map repeats. */
export function useVisibleWorld(): VisibleWorld {
  const map = useMap();
  const [view, setView] = useState(() => visibleWorld(map));
  useMapEvents({
    moveend() {
      const next = visibleWorld(map);
      setView((previous) => (JSON.stringify(previous) === JSON.stringify(next) ? previous : next));
    },
  });
  return view;
}
