import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useNow } from '../../core/kit/useNow';
import { positionNow, useBoat } from '../../core/session/useBoat';

const MINUTE_MS = 60_000;
/** Rounds to about half a mile, so that a list by distance isn't sorted again at each fix. */
const roundedToHundredths = (degrees: number) => Math.round(degrees * 100) / 100;

/** The boat's position to about half a mile; null while it is unknown or stale. */
export function useCoarseBoatPosition(): LatLng | null {
  useNow(MINUTE_MS); // a position becomes stale without any change in the store
  const boat = useBoat((s) => positionNow(s, Date.now()));
  const lat = boat && roundedToHundredths(boat.lat);
  const lng = boat && roundedToHundredths(boat.lng);
  return useMemo(() => (lat === null || lng === null ? null : { lat, lng }), [lat, lng]);
}
