import { type LayerGroup, polygon, polyline, tooltip } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { unwrapPath } from '../../common/sphere';
import { useText } from '../core/i18n/texts';
import chartLabel from '../core/map/chartLabel.module.css';
import { useZoom } from '../core/map/useChartView';
import { useLayerGroup } from '../core/map/useLayerGroup';
import { useReportState } from '../core/net/reportState';
import { activePassage, useUserRoutes } from '../planning/routes/useUserRoutes';
import { corridorOf } from './corridor';
import { course } from './texts';
import { usePlaceOnChart } from './usePlaceOnChart';

const COASTAL = '#f59e0b';
const OFFSHORE = '#3b82f6';

/** How far the boat may stray from the active route: little near its ends, more offshore. */
export function CrossTrackCorridorOverlay() {
  const t = useText();
  const waypoints = useUserRoutes(activePassage)?.waypoints;
  const legs = useMemo(() => corridorOf(waypoints ?? []), [waypoints]);
  const zoom = useZoom();
  const place = usePlaceOnChart();
  const hasRoute = legs.length > 0;
  useReportState(
    useMemo(() => (hasRoute ? null : { phase: 'nothing', reason: t(course.noRoute) }), [hasRoute, t]),
  );
  const draw = useCallback(
    (group: LayerGroup) => {
      const size = Math.round(12 * (1 + Math.max(0, zoom - 7) * 0.1));
      for (const [i, { isCoastal, halfWidthNm, from, left, right, middle }] of legs.entries()) {
        const color = isCoastal ? COASTAL : OFFSHORE;
        // The first edge decides on which side of 180° the whole leg stands.
        const [start = middle, ...rest] = left;
        const band = unwrapPath([place(start), ...rest, ...right.toReversed(), from]);
        const edges = [band.slice(0, left.length), band.slice(left.length, -1)];
        polygon(band, { stroke: false, fillColor: color, fillOpacity: 0.08, interactive: false }).addTo(
          group,
        );
        for (const edge of edges)
          polyline(edge, { color, weight: 1.5, opacity: 0.7, dashArray: '8 4', interactive: false }).addTo(
            group,
          );
        if (i % 2 === 1) continue;
        const words = `XTD ±${halfWidthNm} NM (${isCoastal ? 'côtier' : 'océan'})`;
        // Below the leg's distance, which stands at its middle.
        tooltip({ permanent: true, direction: 'bottom', offset: [0, 6], className: chartLabel.label })
          .setLatLng(unwrapPath([band[0] ?? middle, middle])[1] ?? middle)
          .setContent(`<span style="font-size: ${size}px">${words}</span>`)
          .addTo(group);
      }
    },
    [legs, zoom, place],
  );
  useLayerGroup(draw);
  return null;
}
