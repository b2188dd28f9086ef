import { type LeafletMouseEvent, tooltip } from 'leaflet';
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { useMap } from 'react-leaflet';
import type { LatLng } from '../../../../common/sphere';
import type { ChartCanvas } from './ChartCanvas';
import type { Mark } from './mark';

interface PointerHandlers<T> {
  /** Hit test. */
  find: (x: number, y: number) => Mark<T> | null;
  /** The tooltip, as HTML. */
  tooltipHtml?: (item: T) => string;
  /** Called for a click on a mark, with the mark's position. */
  choose?: (mark: Mark<T>, position: LatLng) => void;
}

/** Hides the tooltip that is shown now. Shared by all canvases, so that only one tooltip is shown at a time. */
let hideTooltip: (() => void) | null = null;

/** Adds tooltips and clicks to the marks on a canvas. */
export function usePointed<T>(
  canvas: RefObject<ChartCanvas | null>,
  { find, tooltipHtml, choose }: PointerHandlers<T>,
) {
  const map = useMap();
  const markAt = useEffectEvent((event: LeafletMouseEvent) => {
    const { x, y } = canvas.current?.pointAt(event.layerPoint) ?? { x: 0, y: 0 };
    return find(x, y);
  });
  const textOf = useEffectEvent((item: T) => tooltipHtml?.(item));
  const hasChoice = useEffectEvent(() => choose !== undefined);
  const press = useEffectEvent((event: LeafletMouseEvent) => {
    const mark = markAt(event);
    const position = mark && canvas.current?.latLngAt(mark.x, mark.y);
    if (position) choose?.(mark, position);
  });
  useEffect(() => {
    const layer = canvas.current;
    if (!layer) return;
    const box = tooltip({ direction: 'top', className: 'wrapped-tooltip' });
    let pointer: LeafletMouseEvent | null = null;
    // Also called after each painting: the mark may have moved away from a resting pointer, or changed its text.
    const updateTooltip = () => {
      const mark = pointer && markAt(pointer);
      const text = mark && textOf(mark.item);
      if (!text) {
        box.remove();
        return;
      }
      const position = layer.latLngAt(mark.x, mark.y);
      const isShown = map.hasLayer(box);
      if (isShown && box.getContent() === text && box.getLatLng()?.equals(position)) return;
      if (hideTooltip !== leave) hideTooltip?.();
      hideTooltip = leave;
      box.options.offset = [0, -mark.radius];
      box.setLatLng(position).setContent(text);
      if (isShown)
        map.fire('tooltipopen', { tooltip: box }); // makes `TooltipsInside` check its new place
      else box.addTo(map);
    };
    const follow = (event: LeafletMouseEvent) => {
      pointer = event;
      updateTooltip();
    };
    const leave = () => {
      pointer = null;
      box.remove();
    };
    const click = (event: LeafletMouseEvent) => {
      // A finger can't hover: a tap on a mark that has nothing else to show opens its tooltip.
      const isTap = (event.originalEvent as PointerEvent).pointerType === 'touch';
      if (isTap && !hasChoice()) follow(event);
      else leave();
      press(event);
    };
    const handlers = { mousemove: follow, painted: updateTooltip, mouseout: leave, click };
    layer.on(handlers);
    return () => {
      leave();
      layer.off(handlers);
    };
  }, [map, canvas]);
}
