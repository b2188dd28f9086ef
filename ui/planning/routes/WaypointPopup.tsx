import { Button } from '@mantine/core';
import { Trash2 } from 'lucide-react';
import { useMemo } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { ChartPopup } from '../../core/map/ChartPopup';
import { PlaceCard } from '../../core/map/places/PlaceCard';
import { entriesAt } from '../../core/map/places/sharedChart';
import { useSafeLegs } from '../passage/useSafeLegs';
import { routeList } from './routeTexts';
import type { UserRoute } from './userRoute';
import { useUserRoutes } from './useUserRoutes';
import { waypointTooltip } from './waypointTooltip';

/** Height of the popup's tip above the waypoint's position. */
const MARK_PX = 12;

interface WaypointPopupProps {
  route: UserRoute;
  index: number;
  onClose: () => void;
}

/** The popup of a waypoint: its details, a button that removes it, and the card of a harbour at the same place. */
export function WaypointPopup({ route, index, onClose }: WaypointPopupProps) {
  const t = useText();
  const map = useMap();
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  const { id = '', lat = 0, lng = 0 } = route.waypoints[index] ?? {};
  const position = useMemo(() => ({ lat, lng }), [lat, lng]);
  const places = useMemo(
    // Without the button "add to route", since the place is already a waypoint.
    () => entriesAt(map, position).map((place) => ({ ...place, addToRoute: undefined })),
    [map, position],
  );
  return (
    <ChartPopup position={position} markHalfHeightPx={MARK_PX} title={`WPT ${index + 1}`} onClose={onClose}>
      <div className={kit.stack}>
        {/* biome-ignore lint/security/noDangerouslySetInnerHtml: names in it are escaped, and Leaflet shows the same */}
        <p dangerouslySetInnerHTML={{ __html: waypointTooltip({ route, safeLegs }, index, t) }} />
        <Button
          fullWidth
          leftSection={<Trash2 size={16} aria-hidden />}
          onClick={() => {
            onClose();
            useUserRoutes.getState().removeWaypoint(route.id, id);
          }}
        >
          {t(routeList.removeWaypoint)}
        </Button>
        {places.length > 0 && <PlaceCard places={places} onClose={onClose} />}
      </div>
    </ChartPopup>
  );
}
