import { popup } from 'leaflet';
import { type ReactNode, useEffectEvent, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { useMap } from 'react-leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { notifyMove, POPUP, useChartRoom } from '../kit/chartRoom';
import { offsetToFreePlace } from '../kit/placeNotes';
import { useEscape } from '../kit/useEscape';

const WIDTH_PX = 320;

interface ChartPopupProps {
  /** The same record as long as it stays at its place. */
  at: LatLng;
  /** Half the height of the mark there, which stays in sight. */
  above?: number;
  /** Its name for a screen reader. */
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/**
 * A popup whose content React draws. It belongs to a place and not to a mark: what is drawn anew below leaves it open.
 * The chart moves until all of it lies free of panels and buttons, also while answers make it grow, but not once the sailor has moved it.
 */
export function ChartPopup({ at, above = 0, title, onClose, children }: ChartPopupProps) {
  const map = useMap();
  const [content] = useState(() => document.createElement('div'));
  const closed = useEffectEvent(onClose);
  useEscape(true, onClose); // also when the keyboard has gone elsewhere
  useLayoutEffect(() => {
    content.role = 'dialog';
    content.ariaLabel = title;
  }, [content, title]);
  useLayoutEffect(() => {
    const cameFrom = document.activeElement;
    const box = popup({
      minWidth: WIDTH_PX,
      maxWidth: WIDTH_PX,
      offset: [0, 6 - above],
      autoPan: false,
      className: 'chart-popup',
    });
    box.setLatLng(at).setContent(content).on('remove', closed).openOn(map);
    const element = box.getElement();
    const tip = element?.querySelector('.leaflet-popup-tip-container'); // hangs out of its box
    for (const part of [element, tip]) part?.setAttribute(POPUP, '');

    let isFlying = false;
    let isLetGo = false;
    const bringIn = () => {
      const element = box.getElement();
      if (!element || isFlying || isLetGo) return;
      const place = box.getLatLng() ?? at;
      if (!map.getBounds().pad(1).contains(place)) return; // the sailor has gone elsewhere
      box.setLatLng(place); // after a jump it still hangs where it was, and would be sought there without end
      const room = useChartRoom.getState().room ?? map.getContainer();
      const { x, y } = offsetToFreePlace(room, element, above);
      if (Math.abs(x) >= 1 || Math.abs(y) >= 1) map.panBy([-x, -y]);
    };
    // What opens a popup often flies there too.
    const takeOff = () => {
      isFlying = true;
    };
    const settle = () => {
      bringIn();
      notifyMove();
    };
    const land = () => {
      isFlying = false;
      settle();
    };
    // The keyboard comes along, leaves with Escape, and goes on where it was.
    content.tabIndex = -1;
    content.focus({ preventScroll: true });
    const press = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      event.preventDefault();
      box.remove();
    };
    content.addEventListener('keydown', press);
    // A click that removes its own button would count as one on the chart, which closes the popup.
    const keep = (event: Event) => {
      event.stopPropagation();
      if (!content.contains(event.target as Node)) content.focus({ preventScroll: true });
    };
    content.addEventListener('click', keep);
    const growth = new ResizeObserver(settle);
    growth.observe(content);
    const letGo = () => {
      isLetGo = true;
    };
    // The chart jumps by a whole world when it is dragged across 180°.
    const stayInWorld = () => {
      const { lat, lng } = box.getLatLng() ?? at;
      const near = unwrapLongitude(lng, map.getCenter().lng);
      if (near !== lng) box.setLatLng([lat, near]);
    };
    const chart = map.getContainer();
    chart.addEventListener('wheel', letGo, { passive: true });
    map.on({ dragstart: letGo, zoomstart: takeOff, moveend: land, move: stayInWorld });
    return () => {
      growth.disconnect();
      content.removeEventListener('keydown', press);
      content.removeEventListener('click', keep);
      chart.removeEventListener('wheel', letGo);
      map.off({ dragstart: letGo, zoomstart: takeOff, moveend: land, move: stayInWorld });
      const hadKeyboard = box.getElement()?.contains(document.activeElement);
      box.off('remove', closed).remove();
      notifyMove();
      // React gives the keyboard back to where it was before this change, so its turn comes first.
      if (hadKeyboard && cameFrom instanceof HTMLElement)
        queueMicrotask(() => cameFrom.focus({ preventScroll: true }));
    };
  }, [map, content, at, above]);
  return createPortal(children, content);
}
