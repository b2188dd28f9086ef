/*
 * Marks one waypoint with a pulsing icon and pans the chart if the waypoint is out of view. `draw`
 * depends on the waypoint object and its index, so a new object for the same waypoint also makes a
 * new `draw`.
 */
import { divIcon, type LayerGroup, type Map as LeafletMap, marker } from 'leaflet';
import { memo, useCallback } from 'react';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { escapeHtml } from './markup';
import { useLayerGroup } from './useLayerGroup';
import styles from './waypointPulse.module.css';

interface WaypointHighlightLayerProps {
  waypoints: readonly (LatLng & { name?: string })[];
  highlightedIndex: number;
}

/** A ring that pulses around a dot, with the waypoint's name above. */
const waypointPulseIcon = (label: string) =>
  divIcon({
    className: styles.pulse,
    html: `<i></i><b></b><span>${escapeHtml(label)}</span>`,
    iconSize: [60, 60],
    iconAnchor: [30, 30],
  });

/** The waypoint that a panel speaks of, brought into view when it is outside. */
export const WaypointHighlightLayer = memo(({ waypoints, highlightedIndex }: WaypointHighlightLayerProps) => {
  // An index outside the list, such as -1, gives undefined, and then nothing is drawn.
  const waypoint = waypoints[highlightedIndex];
  const draw = useCallback(
    (group: LayerGroup, chart: LeafletMap) => {
      if (!waypoint) return;
      // The bounds check below compares plain numbers: in a view from 170 to 190, a longitude of
      // -176 would count as outside, but 184 is inside.
      const at = { lat: waypoint.lat, lng: unwrapLongitude(waypoint.lng, chart.getCenter().lng) };
      // An empty name also falls back to the number, counted from 1.
      const icon = waypointPulseIcon(waypoint.name || `WPT ${highlightedIndex + 1}`);
      marker(at, { icon, interactive: false, zIndexOffset: 10_000 }).addTo(group);
      if (!chart.getBounds().contains(at)) chart.panTo(at, { animate: true, duration: 0.3 });
    },
    [waypoint, highlightedIndex],
  );
  useLayerGroup(draw);
  return null;
});
