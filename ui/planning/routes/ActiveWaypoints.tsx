import {
  divIcon,
  type LatLngBounds,
  type LayerGroup,
  type LeafletKeyboardEvent,
  type Map as LeafletMap,
  type LeafletMouseEvent,
  type Marker,
  marker,
} from 'leaflet';
import { useCallback, useState } from 'react';
import { unwrapLongitude } from '../../../common/sphere';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { entriesAt } from '../../core/map/places/sharedChart';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useSafeLegs } from '../passage/useSafeLegs';
import styles from './ActiveWaypoints.module.css';
import { map as texts } from './routeTexts';
import { type NumberedWaypoint, spacedWaypoints } from './spacedWaypoints';
import type { UserRoute } from './userRoute';
import { useUserRoutes } from './useUserRoutes';
import { WaypointPopup } from './WaypointPopup';
import { waypointTooltip } from './waypointTooltip';

/** Margin around the view, as a fraction of its size, in which marks are drawn too. A short drag then needs no new marks. */
const MARGIN = 0.3;
/** Marks added in one animation frame. More would delay it. */
const MARKS_PER_FRAME = 25;

interface MarkOptions {
  map: LeafletMap;
  route: UserRoute;
  t: TextLookup;
  /** Opens a waypoint's popup. */
  onOpen(waypointId: string): void;
}

function createMark(
  { id, lat, lng, index }: NumberedWaypoint,
  { map, route, t, onOpen }: MarkOptions,
): Marker {
  const { moveWaypoint, removeWaypoint } = useUserRoutes.getState();
  const html = `<span aria-label="WPT ${index + 1}">${index + 1}</span>`;
  const mark = marker([lat, lng], {
    icon: divIcon({
      className: styles.waypoint,
      html,
      iconSize: [Math.max(24, 8 + 8 * `${index + 1}`.length), 24],
    }),
    draggable: true,
    keyboard: true,
  });
  const coversPlace = () => entriesAt(map, mark.getLatLng()).length > 0;
  const tooltipHtml = () => {
    const { safeLegs } = useSafeLegs.getState();
    const hints = [t(texts.dragToMove), ...(coversPlace() ? [] : [t(texts.clickToRemove)])];
    return `${waypointTooltip({ route, safeLegs }, index, t)}<br>${hints.join(' · ')}`;
  };
  return mark
    .bindTooltip(tooltipHtml, { direction: 'top', offset: [0, -12], className: 'wrapped-tooltip' })
    .on('dragend', () => moveWaypoint(route.id, id, mark.getLatLng().lat, mark.getLatLng().lng))
    .on('click', ({ originalEvent }: LeafletMouseEvent) => {
      const isMouse = originalEvent instanceof PointerEvent && originalEvent.pointerType === 'mouse';
      if (isMouse && !coversPlace()) removeWaypoint(route.id, id);
      else onOpen(id);
    })
    .on('keypress', ({ originalEvent }: LeafletKeyboardEvent) => {
      if (originalEvent.key === 'Enter') onOpen(id);
    });
}

/**
 * Draggable marks for the active route's waypoints. A mouse click removes a waypoint, as its tooltip announces. A tap or the
 * Enter key opens a popup instead, because touch and keyboard show no tooltip. A click on a waypoint that covers a harbour also
 * opens the popup, which includes the harbour's card.
 */
export function ActiveWaypoints({ route }: { route: UserRoute }) {
  const t = useText();
  const [openId, setOpenId] = useState<string | null>(null);
  const close = useCallback(() => setOpenId(null), []);
  const openIndex = route.waypoints.findIndex(({ id }) => id === openId);
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const options = { map, route, t, onOpen: setOpenId };
      const marks = new Map<number, Marker>();
      let coveredBounds: LatLngBounds | null = null;
      let frameRequest = 0;
      /** Adds and removes marks for the current view. Reuses the others: creating a mark costs far more than moving it. */
      const updateMarks = () => {
        cancelAnimationFrame(frameRequest);
        const bounds = map.getBounds().pad(MARGIN);
        coveredBounds = bounds;
        const centreLng = map.getCenter().lng;
        const missing = new Map(
          spacedWaypoints(route.waypoints, 256 * 2 ** map.getZoom())
            .map((waypoint) => ({ ...waypoint, lng: unwrapLongitude(waypoint.lng, centreLng) }))
            .filter((waypoint) => bounds.contains(waypoint))
            .map((waypoint) => [waypoint.index, waypoint]),
        );
        for (const [index, mark] of marks) {
          const waypoint = missing.get(index);
          missing.delete(index);
          if (!waypoint) {
            group.removeLayer(mark);
            marks.delete(index);
          } else if (mark.getLatLng().lng !== waypoint.lng) mark.setLatLng(waypoint);
        }
        addMarks([...missing.values()]);
      };
      const addMarks = (waypoints: NumberedWaypoint[]) => {
        for (const waypoint of waypoints.slice(0, MARKS_PER_FRAME))
          marks.set(waypoint.index, createMark(waypoint, options).addTo(group));
        const remaining = waypoints.slice(MARKS_PER_FRAME);
        if (remaining.length > 0) frameRequest = requestAnimationFrame(() => addMarks(remaining));
      };
      const onMove = () => {
        if (!coveredBounds?.contains(map.getBounds())) updateMarks();
      };
      updateMarks();
      map.on('moveend', updateMarks).on('move', onMove);
      return () => {
        cancelAnimationFrame(frameRequest);
        map.off('moveend', updateMarks).off('move', onMove);
      };
    },
    [route, t],
  );
  useLayerGroup(draw);
  return openIndex >= 0 && <WaypointPopup key={openId} route={route} index={openIndex} onClose={close} />;
}
