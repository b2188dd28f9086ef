import { DomUtil, type LayerGroup, type Map as LeafletMap, latLngBounds, rectangle } from 'leaflet';
import { useCallback, useEffect } from 'react';
import { useMap } from 'react-leaflet';
import type { Box } from '../../../common/sphere';
import { boxBetween, boxNear, movedBox } from './areaBox';
import { followPointer, swallowClick } from './followPointer';
import { useChartTool, useToolWithPointer } from './useChartTool';
import { useCentreLongitude } from './useChartView';
import { useLayerGroup } from './useLayerGroup';

/** Style of the box. It is only filled while it is drawn or dragged: otherwise the fill would tint the forecast inside. */
const AREA_SELECT_STYLE = {
  color: '#34d399',
  weight: 2,
  dashArray: '6 4',
  fillOpacity: 0,
  interactive: false,
};

/** Width of the invisible line along the outline that can be dragged. */
const GRIP_PX = 20;

interface AreaSelectLayerProps {
  /** Whether the next drag on the chart draws a box. */
  active: boolean;
  bounds: Box | null;
  /** Called with null after a click. */
  onBoundsChange: (bounds: Box | null) => void;
  onDrawEnd: () => void;
  /** Whether the box is shown, and can be dragged by its outline. */
  interactive?: boolean;
  /** Name of the chart tool, see `useChartTool`. Each kind of area needs its own. */
  tool?: string;
  /** A box smaller than this in both directions counts as a click. */
  smallestDeg?: number;
}

const NO_HANDLERS = {};

/** Lets the sailor draw a box on the chart, such as the area of a forecast, and drag it by its outline. */
export function AreaSelectLayer(props: AreaSelectLayerProps) {
  const { active, bounds, onBoundsChange, onDrawEnd, interactive = true } = props;
  const { tool = 'area', smallestDeg = 0.5 } = props;
  const map = useMap();
  const centreLng = useCentreLongitude();
  useChartTool(tool, active, NO_HANDLERS);
  const drawing = useToolWithPointer() === tool;

  useEffect(() => {
    if (!drawing) return;
    return startDrawing(map, smallestDeg, (box) => {
      onBoundsChange(box);
      onDrawEnd();
    });
  }, [map, drawing, smallestDeg, onBoundsChange, onDrawEnd]);

  const draw = useCallback(
    (group: LayerGroup) =>
      bounds && interactive
        ? drawMovableBox(group, map, boxNear(bounds, centreLng), onBoundsChange)
        : () => {},
    [map, bounds, interactive, onBoundsChange, centreLng],
  );
  useLayerGroup(draw);
  return null;
}

/** Makes drags on the chart draw a box instead of panning. Returns the clean-up. */
function startDrawing(map: LeafletMap, smallestDeg: number, onDrawn: (box: Box | null) => void): () => void {
  const chart = map.getContainer();
  const { touchAction } = chart.style;
  const ended = new AbortController();
  const preview = rectangle([[0, 0]], { ...AREA_SELECT_STYLE, fillOpacity: 0.15 });

  const onPointerDown = (event: PointerEvent) => {
    const onControl = (event.target as Element).closest('.zoom-control, .leaflet-control');
    if (event.button !== 0 || !event.isPrimary || onControl) return;
    const start = map.mouseEventToLatLng(event);
    preview.setBounds(latLngBounds(start, start)).addTo(map);
    followPointer(chart, event, ended.signal, {
      onMove: (move) => preview.setBounds(latLngBounds(start, map.mouseEventToLatLng(move))),
      onEnd(release) {
        preview.remove();
        if (!release) return;
        const box = boxBetween(start, map.mouseEventToLatLng(release));
        const isClick = box.north - box.south < smallestDeg && box.east - box.west < smallestDeg;
        if (!isClick) swallowClick(chart);
        onDrawn(isClick ? null : box);
      },
    });
  };

  map.dragging.disable();
  DomUtil.disableTextSelection();
  chart.style.touchAction = 'none';
  chart.addEventListener('pointerdown', onPointerDown, { signal: ended.signal });
  return () => {
    ended.abort();
    chart.style.touchAction = touchAction;
    map.dragging.enable();
    DomUtil.enableTextSelection();
  };
}

/** Draws a box that can be dragged by its outline. Its inside lets the pointer through to the chart. Returns the clean-up. */
function drawMovableBox(group: LayerGroup, map: LeafletMap, box: Box, onMoved: (box: Box) => void) {
  const boundsOf = ({ south, west, north, east }: Box) => latLngBounds([south, west], [north, east]);
  const visible = rectangle(boundsOf(box), AREA_SELECT_STYLE).addTo(group);
  const gripStyle = {
    fill: false,
    opacity: 0,
    weight: GRIP_PX,
    className: 'area-grip',
    bubblingMouseEvents: false,
  };
  const grip = rectangle(boundsOf(box), gripStyle).addTo(group);
  const element = grip.getElement() as SVGElement;
  const removed = new AbortController();
  const { signal } = removed;

  const onPointerDown = (event: PointerEvent) => {
    if (event.button !== 0 || !event.isPrimary) return;
    const start = map.mouseEventToLatLng(event);
    const boxAt = (pointer: PointerEvent) => {
      const { lat, lng } = map.mouseEventToLatLng(pointer);
      return movedBox(box, lat - start.lat, lng - start.lng);
    };
    visible.setStyle({ fillOpacity: 0.2, weight: 3 });
    followPointer(element, event, signal, {
      onMove: (move) => visible.setBounds(boundsOf(boxAt(move))),
      onEnd(release) {
        if (release) onMoved(boxAt(release));
        else if (!signal.aborted) visible.setBounds(boundsOf(box)).setStyle(AREA_SELECT_STYLE);
      },
    });
  };
  element.addEventListener('pointerdown', onPointerDown, { signal });
  // Otherwise Leaflet would start to pan the chart.
  for (const type of ['mousedown', 'touchstart']) {
    element.addEventListener(type, (event) => event.stopPropagation(), { signal });
  }
  return () => removed.abort();
}
