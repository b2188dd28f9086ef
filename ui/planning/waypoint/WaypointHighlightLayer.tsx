import { divIcon, type LayerGroup, type Map as LeafletMap, marker } from 'leaflet';
import { useCallback } from 'react';
import { unwrapLongitude } from '../../../common/sphere';
import { escapeHtml } from '../../core/map/markup';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { nameOfWaypoint } from '../routes/alongRoute';
import { activeRoute, useUserRoutes } from '../routes/useUserRoutes';
import { useHighlightedWaypoint } from './useHighlightedWaypoint';
import styles from './waypointPulse.module.css';

/** A dot in a pulsing ring, with the waypoint's name above. */
const waypointPulseIcon = (label: string) =>
  divIcon({
    className: styles.pulse,
    html: `<i></i><b></b><span>${escapeHtml(label)}</span>`,
    iconSize: [60, 60],
    iconAnchor: [30, 30],
  });

/** Marks the waypoint that the sailor points at or chooses in a panel, and pans the chart to it if it is out of view. */
export function WaypointHighlightLayer() {
  const index = useHighlightedWaypoint((s) => s.index) ?? -1;
  const waypoint = useUserRoutes((s) => activeRoute(s)?.waypoints[index]);
  const name = useUserRoutes((s) => nameOfWaypoint(activeRoute(s)?.waypoints ?? [], index));
  const draw = useCallback(
    (group: LayerGroup, chart: LeafletMap) => {
      if (!waypoint) return;
      const position = { lat: waypoint.lat, lng: unwrapLongitude(waypoint.lng, chart.getCenter().lng) };
      const icon = waypointPulseIcon(name);
      marker(position, { icon, interactive: false, zIndexOffset: 10_000 }).addTo(group);
      if (!chart.getBounds().contains(position)) chart.panTo(position, { animate: true, duration: 0.3 });
    },
    [waypoint, name],
  );
  useLayerGroup(draw);
  return null;
}
