import { useInViewport } from '@mantine/hooks';
import { useMemo } from 'react';
import { useZoneLocalizer } from '../../geo/climate/namedZones';
import { findZoneById, nearestZoneId } from '../../geo/climate/oceanZones';
import { chooseZone } from '../../geo/climate/zoneChoice';
import { useTimeZoneAt } from '../../geo/time/timeZoneAt';
import styles from '../planning.module.css';
import type { UserWaypoint } from '../routes/userRoute';
import { SunTimesBadge, TideBadge, UvIndexBadge } from './WaypointBadges';
import { useWaypointTides, useWaypointUvIndex } from './waypointServices';

/**
 * Today's sun times, UV index and tides at a waypoint, and a button that opens the climate of its waters. Loaded only while its
 * row is visible.
 */
export function WaypointDetails({ waypoint }: { waypoint: UserWaypoint }) {
  const { ref, inViewport } = useInViewport();
  return (
    <div ref={ref} className={styles.details}>
      {inViewport && <Details waypoint={waypoint} />}
    </div>
  );
}

function Details({ waypoint }: { waypoint: UserWaypoint }) {
  const localized = useZoneLocalizer();
  const { id, lat, lng } = waypoint;
  const places = useMemo(() => [{ id, lat, lng }], [id, lat, lng]);
  const uvIndex = useWaypointUvIndex(places)[id];
  const tides = useWaypointTides(places)[id];
  const zone = useMemo(() => findZoneById(nearestZoneId(lat, lng) ?? ''), [lat, lng]);
  const timeZone = useTimeZoneAt(lat, lng);
  return (
    <>
      {timeZone && <SunTimesBadge waypoint={waypoint} timeZone={timeZone} />}
      <UvIndexBadge uvIndex={uvIndex} />
      {timeZone && <TideBadge tides={tides} timeZone={timeZone} />}
      {zone && (
        <button type="button" className={styles.link} onClick={() => chooseZone(zone.id)}>
          {localized(zone).name}
        </button>
      )}
    </>
  );
}
