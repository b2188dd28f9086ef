import { type LeafletMouseEvent, tooltip } from 'leaflet';
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { useMap } from 'react-leaflet';
import type { LatLng } from '../../../../common/sphere';
import type { ChartCanvas } from './ChartCanvas';
import type { Mark } from './mark';

interface Pointed<T> {
  find: (x: number, y: number) => Mark<T> | null;
  /** Markup; without one there is no tooltip. */
  tell?: (of: T) => string;
  choose?: (mark: Mark<T>, at: LatLng) => void;
}

/** Takes away the tooltip that stands. Of several canvases below the pointer one alone tells something. */
let hush: (() => void) | null = null;

/** Hit tests the pointer against what stands on a canvas, with a tooltip above the mark and a click. */
export function usePointed<T>(canvas: RefObject<ChartCanvas | null>, { find, tell, choose }: Pointed<T>) {
  const map = useMap();
  const markAt = useEffectEvent((event: LeafletMouseEvent) => {
    const { x, y } = canvas.current?.pointAt(event.layerPoint) ?? { x: 0, y: 0 };
    return find(x, y);
  });
  const textOf = useEffectEvent((of: T) => tell?.(of));
  const press = useEffectEvent((event: LeafletMouseEvent) => {
    const mark = markAt(event);
    const at = mark && canvas.current?.latLngAt(mark.x, mark.y);
    if (at) choose?.(mark, at);
  });
  useEffect(() => {
    const on = canvas.current;
    if (!on) return;
    const told = tooltip({ direction: 'top', className: 'wrapped-tooltip' });
    let pointer: LeafletMouseEvent | null = null;
    /** Also when the pointer rests: what is below it may have moved on, or have something new to say. */
    const tellAgain = () => {
      const mark = pointer && markAt(pointer);
      const text = mark && textOf(mark.of);
      if (!text) return void told.remove();
      const at = on.latLngAt(mark.x, mark.y);
      if (map.hasLayer(told) && told.getContent() === text && told.getLatLng()?.equals(at)) return;
      if (hush !== leave) hush?.();
      hush = leave;
      told.options.offset = [0, -mark.radius];
      told.setLatLng(at).setContent(text);
      if (map.hasLayer(told))
        map.fire('tooltipopen', { tooltip: told }); // it may reach over the edge now
      else told.addTo(map);
    };
    const follow = (event: LeafletMouseEvent) => {
      pointer = event;
      tellAgain();
    };
    const leave = () => {
      pointer = null;
      told.remove();
    };
    const click = (event: LeafletMouseEvent) => {
      leave();
      press(event);
    };
    on.on('mousemove', follow).on('painted', tellAgain).on('mouseout', leave).on('click', click);
    return () => {
      leave();
      on.off('mousemove', follow).off('painted', tellAgain).off('mouseout', leave).off('click', click);
    };
  }, [map, canvas]);
}
