import { DomUtil, type LayerGroup, type Map as LeafletMap, latLngBounds, rectangle } from 'leaflet';
import { useCallback, useEffect } from 'react';
import { useMap } from 'react-leaflet';
import type { Box } from '../../../common/sphere';
import { boxBetween, boxNear, movedBox } from './areaBox';
import { followPointer, swallowClick } from './followPointer';
import { useChartTool, useToolWithPointer } from './useChartTool';
import { useCentreLongitude } from './useChartView';
import { useLayerGroup } from './useLayerGroup';

/** Filled only in the hand: inside it stand the colours of a forecast. */
const AREA_SELECT_STYLE = {
  color: '#34d399',
  weight: 2,
  dashArray: '6 4',
  fillOpacity: 0,
  interactive: false,
};

/** How wide the outline is to the pointer. */
const GRIP_PX = 20;

interface AreaSelectLayerProps {
  /** The next press on the chart begins a box. */
  active: boolean;
  bounds: Box | null;
  onBoundsChange: (bounds: Box | null) => void;
  onDrawEnd: () => void;
  /** Whether the box is shown, and can be moved by its outline. */
  interactive?: boolean;
  /** Each kind of area is a chart tool of its own. */
  tool?: string;
  /** A box that is smaller in both directions was only a click. */
  smallestDeg?: number;
}

const NO_HANDLERS = {};

/** The area that forecasts are fetched for: drawn with the pointer, and dragged to another place by its outline. */
export function AreaSelectLayer(props: AreaSelectLayerProps) {
  const { active, bounds, onBoundsChange, onDrawEnd, interactive = true } = props;
  const { tool = 'area', smallestDeg = 0.5 } = props;
  const map = useMap();
  const centreLng = useCentreLongitude();
  useChartTool(tool, active, NO_HANDLERS);
  const drawing = useToolWithPointer() === tool;

  useEffect(() => {
    if (!drawing) return;
    return letDraw(map, smallestDeg, (drawn) => {
      onBoundsChange(drawn);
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

/** Disables panning while a box is drawn on the chart. Returns the clean-up. */
function letDraw(map: LeafletMap, smallestDeg: number, onDrawn: (box: Box | null) => void): () => void {
  const chart = map.getContainer();
  const { touchAction } = chart.style;
  const ended = new AbortController();
  const shown = rectangle([[0, 0]], { ...AREA_SELECT_STYLE, fillOpacity: 0.15 });

  const press = (event: PointerEvent) => {
    const onControl = (event.target as Element).closest('.zoom-control, .leaflet-control');
    if (event.button !== 0 || !event.isPrimary || onControl) return;
    const start = map.mouseEventToLatLng(event);
    shown.setBounds(latLngBounds(start, start)).addTo(map);
    followPointer(chart, event, ended.signal, {
      onMove: (at) => shown.setBounds(latLngBounds(start, map.mouseEventToLatLng(at))),
      onEnd(at) {
        shown.remove();
        if (!at) return;
        const box = boxBetween(start, map.mouseEventToLatLng(at));
        const isClick = box.north - box.south < smallestDeg && box.east - box.west < smallestDeg;
        if (!isClick) swallowClick(chart);
        onDrawn(isClick ? null : box);
      },
    });
  };

  map.dragging.disable();
  DomUtil.disableTextSelection();
  chart.style.touchAction = 'none';
  chart.addEventListener('pointerdown', press, { signal: ended.signal });
  return () => {
    ended.abort();
    chart.style.touchAction = touchAction;
    map.dragging.enable();
    DomUtil.enableTextSelection();
  };
}

/** Only the outline takes the pointer, so that the chart inside the box stays open to everything else. */
function drawMovableBox(group: LayerGroup, map: LeafletMap, box: Box, onMoved: (box: Box) => void) {
  const bounds = ({ south, west, north, east }: Box) => latLngBounds([south, west], [north, east]);
  const shown = rectangle(bounds(box), AREA_SELECT_STYLE).addTo(group);
  const outline = {
    fill: false,
    opacity: 0,
    weight: GRIP_PX,
    className: 'area-grip',
    bubblingMouseEvents: false,
  };
  const grip = rectangle(bounds(box), outline).addTo(group);
  const element = grip.getElement() as SVGElement;
  const gone = new AbortController();
  const { signal } = gone;

  const press = (event: PointerEvent) => {
    if (event.button !== 0 || !event.isPrimary) return;
    const start = map.mouseEventToLatLng(event);
    const boxAt = (at: PointerEvent) => {
      const { lat, lng } = map.mouseEventToLatLng(at);
      return movedBox(box, lat - start.lat, lng - start.lng);
    };
    shown.setStyle({ fillOpacity: 0.2, weight: 3 });
    followPointer(element, event, signal, {
      onMove: (at) => shown.setBounds(bounds(boxAt(at))),
      onEnd(at) {
        if (at) onMoved(boxAt(at));
        else if (!signal.aborted) shown.setBounds(bounds(box)).setStyle(AREA_SELECT_STYLE);
      },
    });
  };
  element.addEventListener('pointerdown', press, { signal });
  // The chart would take these for the start of a drag of its own.
  for (const type of ['mousedown', 'touchstart']) {
    element.addEventListener(type, (event) => event.stopPropagation(), { signal });
  }
  return () => gone.abort();
}
