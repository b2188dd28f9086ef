/*
 * Puts the zones of the `useBarriers` store and the outline in progress on the Leaflet map, and
 * turns chart clicks into corners meanwhile. A click changes the store, the new state gives a new
 * `draw` callback, and `useLayerGroup` receives it; the component itself renders no elements.
 */
import { circleMarker, type LayerGroup, type LeafletMouseEvent, polygon, polyline } from 'leaflet';
import { useCallback, useEffect, useMemo } from 'react';
import { useMap } from 'react-leaflet';
import { type LatLng, unwrapLongitude, unwrapPath } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { useEscape } from '../../core/kit/useEscape';
import { useChartTool } from '../../core/map/useChartTool';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { barriers as texts } from './texts';
import { useBarriers } from './useBarriers';

const ENABLED_COLOUR = '#f87171';
const DISABLED_COLOUR = '#94a3b8';

/** Shows the forbidden zones on the chart, and lets the sailor draw a new one. */
export function BarriersLayer() {
  const t = useText();
  const map = useMap();
  const centreLng = useCentreLongitude();
  const barriers = useBarriers((s) => s.barriers);
  const drawn = useBarriers((s) => s.drawn);
  const drawing = drawn !== null;
  // The store's actions stay the same objects, so one set of handlers serves for good. The clicks
  // of a double click arrive before `dblclick`, so its corner is already stored when
  // `finishDrawing` runs.
  const handlers = useMemo(() => {
    const { addCorner, finishDrawing } = useBarriers.getState();
    return { click: ({ latlng }: LeafletMouseEvent) => addCorner(latlng), dblclick: finishDrawing };
  }, []);
  useChartTool('barrier', drawing, handlers);

  useEffect(() => {
    if (!drawing) return;
    map.doubleClickZoom.disable(); // a double click closes the zone instead
    return () => void map.doubleClickZoom.enable();
  }, [map, drawing]);
  useEscape(drawing, useBarriers.getState().cancelDrawing);
  // The effect only returns `cancelDrawing` as its cleanup. Without it, an unfinished outline
  // would stay in the store and drawing would resume at the next mount.
  useEffect(() => useBarriers.getState().cancelDrawing, []);

  const draw = useCallback(
    (group: LayerGroup) => {
      // Shifts the whole path by one amount, so that its first corner lies near the chart's centre
      // and the shape stays intact. With a first corner at -179 and the centre at 179, `turn` is
      // 360.
      const toChartPath = (points: readonly LatLng[]): [number, number][] => {
        const path = unwrapPath(points);
        const turn = unwrapLongitude(path[0]?.lng ?? 0, centreLng) - (path[0]?.lng ?? 0);
        return path.map(({ lat, lng }) => [lat, lng + turn]);
      };
      for (const [i, { enabled, points }] of barriers.entries()) {
        const color = enabled ? ENABLED_COLOUR : DISABLED_COLOUR;
        const look = {
          color,
          weight: 2,
          fillOpacity: enabled ? 0.18 : 0.06,
          dashArray: enabled ? undefined : '6 4',
        };
        polygon(toChartPath(points), look)
          .bindTooltip(t(texts.zone, { number: i + 1 }))
          .addTo(group);
      }
      if (!drawn) return;
      const corners = toChartPath(drawn);
      polyline(corners, { color: ENABLED_COLOUR, weight: 2, dashArray: '6 4', interactive: false }).addTo(
        group,
      );
      for (const corner of corners) {
        circleMarker(corner, { radius: 4, color: ENABLED_COLOUR, fillOpacity: 1, interactive: false }).addTo(
          group,
        );
      }
    },
    [barriers, drawn, centreLng, t],
  );
  useLayerGroup(draw);
  return null;
}
