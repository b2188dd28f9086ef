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
import { useText } from '../../core/i18n/texts';
import { entriesAt } from '../../core/map/places/sharedChart';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useSafeLegs } from '../passage/useSafeLegs';
import styles from './ActiveWaypoints.module.css';
import { freeWaypoints, type NumberedWaypoint } from './freeWaypoints';
import { map as texts } from './routeTexts';
import type { UserRoute } from './userRoute';
import { useUserRoutes } from './useUserRoutes';
import { WaypointPopup } from './WaypointPopup';
import { waypointTooltip } from './waypointTooltip';

/** How far beyond the view there are marks, as a part of it: a short drag needs no new ones. */
const MARGIN = 0.3;
/** A frame has no time for more. */
const NEW_IN_A_FRAME = 25;

/**
 * The marks of the active route's waypoints: dragged they move, clicked they go. A finger or a key can't point at one to
 * read it first, and a harbour below one has no other way to be pressed: there a popup opens.
 */
export function ActiveWaypoints({ route }: { route: UserRoute }) {
  const t = useText();
  const [openId, setOpenId] = useState<string | null>(null);
  const close = useCallback(() => setOpenId(null), []);
  const open = route.waypoints.findIndex(({ id }) => id === openId);
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      const { moveWaypoint, removeWaypoint } = useUserRoutes.getState();
      const markOf = ({ id, lat, lng, index }: NumberedWaypoint): Marker => {
        const html = `<span aria-label="WPT ${index + 1}">${index + 1}</span>`;
        const mark = marker([lat, lng], {
          icon: divIcon({ className: styles.waypoint, html, iconSize: [index < 99 ? 24 : 32, 24] }),
          draggable: true,
          keyboard: true,
        });
        const hasPlace = () => entriesAt(map, mark.getLatLng()).length > 0;
        return mark
          .bindTooltip(
            () => {
              const { safeLegs } = useSafeLegs.getState();
              const hints = [t(texts.dragToMove), ...(hasPlace() ? [] : [t(texts.clickToRemove)])];
              return `${waypointTooltip({ route, safeLegs }, index, t)}<br>${hints.join(' · ')}`;
            },
            { direction: 'top', offset: [0, -12], className: 'wrapped-tooltip' },
          )
          .on('dragend', () => moveWaypoint(route.id, id, mark.getLatLng().lat, mark.getLatLng().lng))
          .on('click', ({ originalEvent }: LeafletMouseEvent) => {
            const isMouse = originalEvent instanceof PointerEvent && originalEvent.pointerType === 'mouse';
            if (isMouse && !hasPlace()) removeWaypoint(route.id, id);
            else setOpenId(id);
          })
          .on('keypress', ({ originalEvent }: LeafletKeyboardEvent) => {
            if (originalEvent.key === 'Enter') setOpenId(id);
          });
      };

      const marks = new Map<number, Marker>();
      let covered: LatLngBounds | null = null;
      let request = 0;
      /** Marks that stay are kept: to make them costs far more than to move them. */
      const settle = () => {
        cancelAnimationFrame(request);
        covered = map.getBounds().pad(MARGIN);
        const near = map.getCenter().lng;
        const wanted = new Map(
          freeWaypoints(route.waypoints, 256 * 2 ** map.getZoom())
            .map((waypoint) => ({ ...waypoint, lng: unwrapLongitude(waypoint.lng, near) }))
            .filter((waypoint) => covered?.contains(waypoint))
            .map((waypoint) => [waypoint.index, waypoint]),
        );
        for (const [index, mark] of marks) {
          const waypoint = wanted.get(index);
          wanted.delete(index);
          if (!waypoint) {
            group.removeLayer(mark);
            marks.delete(index);
          } else if (mark.getLatLng().lng !== waypoint.lng) mark.setLatLng(waypoint);
        }
        add([...wanted.values()]);
      };
      const add = (missing: NumberedWaypoint[]) => {
        for (const waypoint of missing.splice(0, NEW_IN_A_FRAME))
          marks.set(waypoint.index, markOf(waypoint).addTo(group));
        if (missing.length > 0) request = requestAnimationFrame(() => add(missing));
      };
      const follow = () => {
        if (!covered?.contains(map.getBounds())) settle();
      };
      settle();
      map.on('moveend', settle).on('move', follow);
      return () => {
        cancelAnimationFrame(request);
        map.off('moveend', settle).off('move', follow);
      };
    },
    [route, t],
  );
  useLayerGroup(draw);
  return open >= 0 && <WaypointPopup key={openId} route={route} index={open} onClose={close} />;
}
