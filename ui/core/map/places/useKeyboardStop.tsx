import { divIcon, type LayerGroup, type Map as LeafletMap, marker } from 'leaflet';
import { useCallback, useEffectEvent, useRef } from 'react';
import type { LatLng } from '../../../../common/sphere';
import type { ChartCanvas } from '../canvas/ChartCanvas';
import type { Mark } from '../canvas/mark';
import { escapeHtml } from '../markup';
import { useLayerGroup } from '../useLayerGroup';
import { nearestMark, nextMark } from './nextMark';
import styles from './places.module.css';

interface KeyboardStop<T> {
  /** Everything that can be reached, as it stands on the canvas now. */
  marks: () => readonly Mark<T>[];
  canvas: () => ChartCanvas | null;
  nameOf: (of: T) => string;
  choose: (mark: Mark<T>, at: LatLng) => void;
}

const EDGE_PX = 60;

/**
 * A layer's one stop for the keyboard, at the mark nearest to the middle of the chart. Arrow keys lead from there to its
 * neighbours, Enter chooses. Answers what to call when the marks have been painted anew.
 */
export function useKeyboardStop<T>(stop: KeyboardStop<T>): () => void {
  const marks = useEffectEvent(stop.marks);
  const canvas = useEffectEvent(stop.canvas);
  const nameOf = useEffectEvent(stop.nameOf);
  const choose = useEffectEvent(stop.choose);
  const settle = useRef(() => {});
  const draw = useCallback((group: LayerGroup, map: LeafletMap) => {
    const ring = marker([0, 0], { keyboard: true, interactive: false, autoPanOnFocus: false });
    let at: Mark<T> | null = null;

    const stand = (mark: Mark<T> | null) => {
      at = mark;
      const size = 2 * (mark?.radius ?? 0);
      const place = mark && canvas()?.latLngAt(mark.x, mark.y);
      ring.setIcon(divIcon({ className: styles.stop, iconSize: [size, size] }));
      const element = ring.getElement();
      if (element) element.style.display = place ? '' : 'none';
      if (!mark || !place) return;
      ring.setLatLng(place).setTooltipContent(escapeHtml(nameOf(mark.of)));
      element?.setAttribute('aria-label', nameOf(mark.of));
    };
    const press = (event: KeyboardEvent) => {
      if (!at) return;
      if (event.key === 'Enter' || event.key === ' ') choose(at, ring.getLatLng());
      const next = nextMark(marks(), at, event.key);
      if (next) {
        stand(next);
        // A screen reader tells the new name only when the keyboard comes to it.
        ring.getElement()?.blur();
        ring.getElement()?.focus({ preventScroll: true });
        map.panInside(ring.getLatLng(), { padding: [EDGE_PX, EDGE_PX] });
      }
      if (next || event.key === ' ') event.preventDefault();
    };

    ring.setIcon(divIcon({ className: styles.stop, iconSize: [0, 0] }));
    ring.bindTooltip('', { direction: 'top' }).addTo(group);
    ring.getElement()?.addEventListener('keydown', press);
    settle.current = () => {
      const size = map.getSize();
      const middle = canvas()?.pointAt(map.containerPointToLayerPoint(size.divideBy(2)));
      const isHere = document.activeElement === ring.getElement();
      const same = isHere && marks().find(({ of }) => of === at?.of);
      stand(same || (middle ? nearestMark(marks(), middle) : null));
    };
    return () => {
      settle.current = () => {};
    };
  }, []);
  useLayerGroup(draw);
  return useCallback(() => settle.current(), []);
}
