import { divIcon, type LayerGroup, type Map as LeafletMap, marker } from 'leaflet';
import { useCallback } from 'react';
import { unwrapLongitude } from '../../../common/sphere';
import { escapeHtml } from '../../core/map/markup';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { activeRoute, useUserRoutes } from '../routes/useUserRoutes';
import { useHighlightedWaypoint } from './useHighlightedWaypoint';
import styles from './waypointPulse.module.css';

/** A ring that pulses around a dot, with the waypoint's name above. */
const waypointPulseIcon = (label: string) =>
  divIcon({
    className: styles.pulse,
    html: `<i></i><b></b><span>${escapeHtml(label)}</span>`,
    iconSize: [60, 60],
    iconAnchor: [30, 30],
  });

/** The waypoint that a panel speaks of, brought into view when it is outside. */
export function WaypointHighlightLayer() {
  const index = useHighlightedWaypoint((s) => s.index) ?? -1;
  const waypoint = useUserRoutes((s) => activeRoute(s)?.waypoints[index]);
  const draw = useCallback(
    (group: LayerGroup, chart: LeafletMap) => {
      if (!waypoint) return;
      const at = { lat: waypoint.lat, lng: unwrapLongitude(waypoint.lng, chart.getCenter().lng) };
      const icon = waypointPulseIcon(waypoint.name || `WPT ${index + 1}`);
      marker(at, { icon, interactive: false, zIndexOffset: 10_000 }).addTo(group);
      if (!chart.getBounds().contains(at)) chart.panTo(at, { animate: true, duration: 0.3 });
    },
    [waypoint, index],
  );
  useLayerGroup(draw);
  return null;
}
