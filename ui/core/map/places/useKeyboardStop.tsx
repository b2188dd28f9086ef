import { divIcon, type LayerGroup, type Map as LeafletMap, marker } from 'leaflet';
import { type RefObject, useCallback, useEffectEvent } from 'react';
import type { LatLng } from '../../../../common/sphere';
import type { ChartCanvas } from '../canvas/ChartCanvas';
import type { Mark } from '../canvas/mark';
import { escapeHtml } from '../markup';
import { useLayerGroup } from '../useLayerGroup';
import { nearestMark, nextMark } from './nextMark';
import styles from './places.module.css';

interface KeyboardStop<T> {
  /** All marks that are currently on the canvas. */
  marks: () => readonly Mark<T>[];
  nameOf: (item: T) => string;
  choose: (mark: Mark<T>, position: LatLng) => void;
}

/** The chart pans if a focused mark is nearer to its edge than this. */
const EDGE_PX = 60;

/**
 * Makes the marks of a canvas usable with the keyboard. The layer has a single tab stop: an invisible marker at the mark
 * nearest to the chart's middle. Arrow keys move it to the next mark, and Enter chooses.
 */
export function useKeyboardStop<T>(canvas: RefObject<ChartCanvas | null>, stop: KeyboardStop<T>) {
  const marks = useEffectEvent(stop.marks);
  const nameOf = useEffectEvent(stop.nameOf);
  const choose = useEffectEvent(stop.choose);
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const layer = canvas.current;
      if (!layer) return () => {};
      const ring = marker([0, 0], { keyboard: true, interactive: false, autoPanOnFocus: false });
      let currentMark: Mark<T> | null = null;

      const moveTo = (mark: Mark<T> | null) => {
        currentMark = mark;
        const size = 2 * (mark?.radius ?? 0);
        const position = mark && layer.latLngAt(mark.x, mark.y);
        ring.setIcon(divIcon({ className: styles.stop, iconSize: [size, size] }));
        const element = ring.getElement();
        if (element) element.style.display = position ? '' : 'none';
        if (!mark || !position) return;
        ring.setLatLng(position).setTooltipContent(escapeHtml(nameOf(mark.item)));
        element?.setAttribute('aria-label', nameOf(mark.item));
      };
      const onKeyDown = (event: KeyboardEvent) => {
        if (!currentMark) return;
        if (event.key === 'Enter' || event.key === ' ') choose(currentMark, ring.getLatLng());
        const next = nextMark(marks(), currentMark, event.key);
        if (next) {
          moveTo(next);
          // A screen reader announces the new name only when the element gets the focus.
          ring.getElement()?.blur();
          ring.getElement()?.focus({ preventScroll: true });
          map.panInside(ring.getLatLng(), { padding: [EDGE_PX, EDGE_PX] });
        }
        if (next || event.key === ' ') event.preventDefault();
      };

      ring.setIcon(divIcon({ className: styles.stop, iconSize: [0, 0] }));
      ring.bindTooltip('', { direction: 'top' }).addTo(group);
      ring.getElement()?.addEventListener('keydown', onKeyDown);
      // The focused mark stays the same while it is on the canvas.
      const update = () => {
        const middle = layer.pointAt(map.containerPointToLayerPoint(map.getSize().divideBy(2)));
        const hasFocus = document.activeElement === ring.getElement();
        const focusedMark = hasFocus && marks().find(({ item }) => item === currentMark?.item);
        moveTo(focusedMark || nearestMark(marks(), middle));
      };
      layer.on('painted', update);
      map.on('moveend', update);
      return () => {
        layer.off('painted', update);
        map.off('moveend', update);
      };
    },
    [canvas],
  );
  useLayerGroup(draw);
}
