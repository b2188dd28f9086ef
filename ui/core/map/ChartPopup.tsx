import { type Map as LeafletMap, type Popup, popup } from 'leaflet';
import { type ReactNode, useEffectEvent, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { useMap } from 'react-leaflet';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { notifyMove, POPUP, useChartRoom } from '../kit/chartRoom';
import { offsetToFreePlace } from '../kit/placeNotes';
import { useEscape } from '../kit/useEscape';

const WIDTH_PX = 320;
/** Distance of a popup below its position, without the mark. */
const BELOW_PX = 24;

interface ChartPopupProps {
  /** The popup points at it. Pass the same object until it changes: a new object reopens the popup. */
  position: LatLng;
  /** Half the height of the mark at this position, which the popup must not cover. */
  markHalfHeightPx?: number;
  /** Accessible name. */
  title: string;
  onClose: () => void;
  children: ReactNode;
}

/**
 * A popup with React content. It belongs to a position, not to a mark, so that it stays open when the marks are redrawn. The
 * chart pans until no panel or button covers the popup, and again while its content grows. It opens above the position, or below
 * where there is more room.
 */
export function ChartPopup({ position, markHalfHeightPx = 0, title, onClose, children }: ChartPopupProps) {
  const map = useMap();
  const [content] = useState(() => document.createElement('div'));
  const onRemove = useEffectEvent(onClose);
  useEscape(true, onClose); // for when the keyboard focus is outside the popup
  useLayoutEffect(() => {
    content.role = 'dialog';
    content.ariaLabel = title;
  }, [content, title]);
  useLayoutEffect(() => {
    const focusedBefore = document.activeElement;
    const box = popup({
      minWidth: WIDTH_PX,
      maxWidth: WIDTH_PX,
      offset: [0, 6 - markHalfHeightPx],
      autoPan: false,
      className: 'chart-popup',
    });
    box.setLatLng(position).setContent(content).on('remove', onRemove).openOn(map);
    markAsPopup(box);
    const releaseFocus = takeFocus(content, box);
    const stopFollowing = keepUncovered(map, box, content, { position, markHalfHeightPx });
    return () => {
      stopFollowing();
      releaseFocus();
      const hadFocus = box.getElement()?.contains(document.activeElement);
      box.off('remove', onRemove).remove();
      notifyMove();
      // Deferred, because React itself restores the earlier focus at the end of this update.
      if (hadFocus && focusedBefore instanceof HTMLElement)
        queueMicrotask(() => focusedBefore.focus({ preventScroll: true }));
    };
  }, [map, content, position, markHalfHeightPx]);
  return createPortal(children, content);
}

/** Makes notes on the chart avoid the popup, and its tip, which is outside the popup's own box. */
function markAsPopup(box: Popup) {
  const element = box.getElement();
  const tip = element?.querySelector('.leaflet-popup-tip-container');
  for (const part of [element, tip]) part?.setAttribute(POPUP, '');
}

/** Moves the keyboard focus into the popup, and closes it on Escape. Returns the clean-up. */
function takeFocus(content: HTMLElement, box: Popup): () => void {
  content.tabIndex = -1;
  content.focus({ preventScroll: true });
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    box.remove();
  };
  // If a click removes the clicked button, Leaflet would take it for a click on the chart and close the popup.
  const onClick = (event: Event) => {
    event.stopPropagation();
    if (!content.contains(event.target as Node)) content.focus({ preventScroll: true });
  };
  content.addEventListener('keydown', onKeyDown);
  content.addEventListener('click', onClick);
  return () => {
    content.removeEventListener('keydown', onKeyDown);
    content.removeEventListener('click', onClick);
  };
}

/**
 * Pans the chart whenever the popup grows or the chart has moved, so that nothing covers the popup. Ends once the sailor
 * drags the chart or turns the wheel. Returns the clean-up.
 */
function keepUncovered(
  map: LeafletMap,
  box: Popup,
  content: HTMLElement,
  { position, markHalfHeightPx }: { position: LatLng; markHalfHeightPx: number },
): () => void {
  const chart = map.getContainer();
  let isZooming = false; // popups often open while the chart still zooms to their place
  let isMovedBySailor = false;

  const panToFreePlace = () => {
    const element = box.getElement();
    if (!element || isZooming || isMovedBySailor) return;
    const currentPosition = box.getLatLng() ?? position;
    if (!map.getBounds().pad(1).contains(currentPosition)) return; // the chart now shows another area
    box.setLatLng(currentPosition); // after a jump of the chart, Leaflet hasn't moved the popup yet
    const room = useChartRoom.getState().room ?? chart;
    const offsetFrom = (side: 'above' | 'below') => {
      element.dataset.side = side;
      element.style.translate =
        side === 'below' ? `0 ${element.offsetHeight + 2 * markHalfHeightPx + BELOW_PX}px` : '';
      return offsetToFreePlace(room, element, side === 'above' ? markHalfHeightPx : 0);
    };
    // Near the chart's upper edge it opens below its position, unless it needs less panning above.
    const below = offsetFrom('below');
    const above = offsetFrom('above');
    const isBelow = Math.hypot(below.x, below.y) < Math.hypot(above.x, above.y);
    const { x, y } = isBelow ? offsetFrom('below') : above;
    if (Math.abs(x) >= 1 || Math.abs(y) >= 1) map.panBy([-x, -y]);
  };
  const onResize = () => {
    panToFreePlace();
    notifyMove();
  };
  const onZoomStart = () => {
    isZooming = true;
  };
  const onMoveEnd = () => {
    isZooming = false;
    onResize();
  };
  const onMovedBySailor = () => {
    isMovedBySailor = true;
  };
  // Dragged across 180°, the chart jumps by a whole world. The popup follows.
  const onMove = () => {
    const { lat, lng } = box.getLatLng() ?? position;
    const nearestLng = unwrapLongitude(lng, map.getCenter().lng);
    if (nearestLng !== lng) box.setLatLng([lat, nearestLng]);
  };

  const observer = new ResizeObserver(onResize);
  observer.observe(content);
  const handlers = { dragstart: onMovedBySailor, zoomstart: onZoomStart, moveend: onMoveEnd, move: onMove };
  chart.addEventListener('wheel', onMovedBySailor, { passive: true });
  map.on(handlers);
  return () => {
    observer.disconnect();
    chart.removeEventListener('wheel', onMovedBySailor);
    map.off(handlers);
  };
}
