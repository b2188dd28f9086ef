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
/** Class of all its words. */
const WORDS = 'measured';

interface MeasureLayerProps {
  active: boolean;
  points: readonly LatLng[];
  onAddPoint: (point: LatLng) => void;
}

/** Each click adds a point; every piece of the line says where it leads and how long it is. */
export const MeasureLayer = memo(({ active, points, onAddPoint }: MeasureLayerProps) => {
  const handlers = useMemo(
    () => ({
      click({ latlng }: LeafletMouseEvent) {
        onAddPoint({ lat: latlng.lat, lng: latlng.lng });
        // Once it is drawn, and the panel has grown.
        requestAnimationFrame(() => requestAnimationFrame(() => foldPanelOver(`.${WORDS}`)));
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
            className: WORDS,
          })
          .addTo(group);
        const before = line[index - 1];
        if (!before) return;
        const middle = { lat: (before.lat + point.lat) / 2, lng: (before.lng + point.lng) / 2 };
        tooltip({ permanent: true, direction: 'top', offset: [0, -4], className: WORDS })
          .setLatLng(middle)
          .setContent(measuredText(before, point))
          .addTo(group);
      });
    },
    [active, points],
  );
  useLayerGroup(draw);
  return null;
});
