/*
 * Draws the measured path on the chart and takes the clicks that extend it. A click doesn't draw
 * anything itself: it goes out through `onAddPoint`, and the longer path comes back in `points`.
 * That gives `draw` a new identity, and `useLayerGroup` receives the new function. React renders
 * no elements here, since the line, dots and labels are Leaflet layers in the group.
 */
import { circleMarker, type LayerGroup, type LeafletMouseEvent, tooltip } from 'leaflet';
import { memo, useCallback, useMemo } from 'react';
import { type LatLng, unwrapPath } from '../../../common/sphere';
import { foldPanelOver } from '../kit/chartRoom';
import { casedLine } from './casedLine';
import { measuredText } from './measuredText';
import { useChartTool } from './useChartTool';
import { useLayerGroup } from './useLayerGroup';

const AMBER = '#fbbf24';
const DARK = '#0a1628';
/**
 * Shared by the point numbers and the segment labels, and also the selector for `foldPanelOver`,
 * so both kinds count as labels there.
 */
const LABEL_CLASS = 'measured';

interface MeasureLayerProps {
  active: boolean;
  points: readonly LatLng[];
  onAddPoint: (point: LatLng) => void;
}

/** The measuring tool on the chart: each click adds a point, and each segment is labelled with its bearing and length. */
export const MeasureLayer = memo(({ active, points, onAddPoint }: MeasureLayerProps) => {
  const handlers = useMemo(
    () => ({
      click({ latlng }: LeafletMouseEvent) {
        onAddPoint({ lat: latlng.lat, lng: latlng.lng });
        // After the label was drawn and the panel has grown, the panel is folded if it covers the label.
        requestAnimationFrame(() => requestAnimationFrame(() => foldPanelOver(`.${LABEL_CLASS}`)));
      },
    }),
    [onAddPoint],
  );
  useChartTool('measure', active, handlers);
  const draw = useCallback(
    (group: LayerGroup) => {
      if (!active) return;
      const line = unwrapPath(points);
      casedLine(line, { color: AMBER, weight: 2, opacity: 0.95, dashArray: '6 4' }).addTo(group);
      line.forEach((point, index) => {
        circleMarker(point, { radius: 5, color: AMBER, weight: 2, fillColor: DARK, fillOpacity: 1 })
          .bindTooltip(String(index + 1), {
            permanent: true,
            direction: 'right',
            offset: [8, 0],
            className: LABEL_CLASS,
          })
          .addTo(group);
        // The first point has no predecessor, so three points give three numbers but two segment
        // labels.
        const previous = line[index - 1];
        if (!previous) return;
        // Averaging needs the longitudes from `unwrapPath`: 179 and 181 give 180, whereas 179 and
        // -179 would give 0, on the other side of the world.
        const middle = { lat: (previous.lat + point.lat) / 2, lng: (previous.lng + point.lng) / 2 };
        tooltip({ permanent: true, direction: 'top', offset: [0, -4], className: LABEL_CLASS })
          .setLatLng(middle)
          .setContent(measuredText(previous, point))
          .addTo(group);
      });
    },
    [active, points],
  );
  useLayerGroup(draw);
  return null;
});
