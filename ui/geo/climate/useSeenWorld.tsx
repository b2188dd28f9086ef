import type { Map as LeafletMap } from 'leaflet';
import { useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import type { Box } from '../../../common/sphere';

interface SeenWorld extends Box {
  zoom: number;
}

const STEP_DEG = 30;

/** With what reaches in from outside, and widened to whole steps, so that small moves change nothing. */
function seenWorld(map: LeafletMap): SeenWorld {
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

/** What the chart shows while it is at rest. Its longitudes go on beyond 180 degrees. */
export function useSeenWorld(): SeenWorld {
  const map = useMap();
  const [seen, setSeen] = useState(() => seenWorld(map));
  useMapEvents({
    moveend() {
      const now = seenWorld(map);
      setSeen((before) => (JSON.stringify(before) === JSON.stringify(now) ? before : now));
    },
  });
  return seen;
}
