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
  /** Everything that can be reached, as it stands on the canvas now. */
  marks: () => readonly Mark<T>[];
  nameOf: (of: T) => string;
  choose: (mark: Mark<T>, at: LatLng) => void;
}

const EDGE_PX = 60;

/**
 * A layer's one stop for the keyboard, at the mark nearest to the middle of the chart. Arrow keys lead from there to its
 * neighbours, Enter chooses.
 */
export function useKeyboardStop<T>(canvas: RefObject<ChartCanvas | null>, stop: KeyboardStop<T>) {
  const marks = useEffectEvent(stop.marks);
  const nameOf = useEffectEvent(stop.nameOf);
  const choose = useEffectEvent(stop.choose);
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const on = canvas.current;
      if (!on) return () => {};
      const ring = marker([0, 0], { keyboard: true, interactive: false, autoPanOnFocus: false });
      let at: Mark<T> | null = null;

      const stand = (mark: Mark<T> | null) => {
        at = mark;
        const size = 2 * (mark?.radius ?? 0);
        const place = mark && on.latLngAt(mark.x, mark.y);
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
      const settle = () => {
        const size = map.getSize();
        const middle = on.pointAt(map.containerPointToLayerPoint(size.divideBy(2)));
        const isHere = document.activeElement === ring.getElement();
        const same = isHere && marks().find(({ of }) => of === at?.of);
        stand(same || nearestMark(marks(), middle));
      };
      on.on('painted', settle);
      map.on('moveend', settle);
      return () => {
        on.off('painted', settle);
        map.off('moveend', settle);
      };
    },
    [canvas],
  );
  useLayerGroup(draw);
}
