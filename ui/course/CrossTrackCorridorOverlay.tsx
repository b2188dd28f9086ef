import { type LayerGroup, polygon, polyline, tooltip } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { unwrapPath } from '../../common/sphere';
import { formatNumber } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import chartLabel from '../core/map/chartLabel.module.css';
import { useZoom } from '../core/map/useChartView';
import { useLayerGroup } from '../core/map/useLayerGroup';
import { useReportState } from '../core/net/reportState';
import { useSailedWay } from '../routing/passage/useSailedWay';
import { corridorOf } from './corridor';
import { course } from './texts';
import { usePlaceOnChart } from './usePlaceOnChart';

const COASTAL_COLOUR = '#f59e0b';
const OFFSHORE_COLOUR = '#3b82f6';

/** The chart layer "XTD Corridor" (XTD is the cross-track distance): the band in which the boat should stay on the active route. */
export function CrossTrackCorridorOverlay() {
  const t = useText();
  const way = useSailedWay();
  const legs = useMemo(() => corridorOf(way), [way]);
  const zoom = useZoom();
  const place = usePlaceOnChart();
  const hasRoute = legs.length > 0;
  useReportState(
    useMemo(() => (hasRoute ? null : { phase: 'nothing', reason: t(course.noRoute) }), [hasRoute, t]),
  );
  const draw = useCallback(
    (group: LayerGroup) => {
      const fontPx = Math.round(12 * (1 + Math.max(0, zoom - 7) * 0.1));
      for (const [i, leg] of legs.entries()) {
        const { isCoastal, halfWidthNm, from, leftEdge, rightEdge, middle } = leg;
        const color = isCoastal ? COASTAL_COLOUR : OFFSHORE_COLOUR;
        // The first point is moved to the visible copy of the world, and the rest of the band follows it across 180°.
        const [start = middle, ...otherPoints] = leftEdge;
        const band = unwrapPath([place(start), ...otherPoints, ...rightEdge.toReversed(), from]);
        const edges = [band.slice(0, leftEdge.length), band.slice(leftEdge.length, -1)];
        polygon(band, { stroke: false, fillColor: color, fillOpacity: 0.08, interactive: false }).addTo(
          group,
        );
        for (const edge of edges)
          polyline(edge, { color, weight: 1.5, opacity: 0.7, dashArray: '8 4', interactive: false }).addTo(
            group,
          );
        if (i % 2 === 1) continue; // only every second leg has a label
        const label = t(isCoastal ? course.coastalLeg : course.oceanLeg, {
          width: formatNumber(halfWidthNm),
        });
        // Below the leg's distance, which the route shows at the same point.
        tooltip({ permanent: true, direction: 'bottom', offset: [0, 6], className: chartLabel.label })
          .setLatLng(unwrapPath([band[0] ?? middle, middle])[1] ?? middle)
          .setContent(`<span style="font-size: ${fontPx}px">${label}</span>`)
          .addTo(group);
      }
    },
    [legs, zoom, place, t],
  );
  useLayerGroup(draw);
  return null;
}
