import { useMemo } from 'react';
import type { LatLng } from '../../../common/sphere';
import { useNow } from '../../core/kit/useNow';
import { positionNow, useBoat } from '../../core/session/useBoat';

const MINUTE_MS = 60_000;
/** So that a list by distance isn't sorted anew at each fix. */
const hundredths = (degrees: number) => Math.round(degrees * 100) / 100;

/** Where the boat is, to about half a mile; null while nobody knows. */
export function useBoatPlace(): LatLng | null {
  useNow(MINUTE_MS); // an old position stops being the present one without any news
  const boat = useBoat((s) => positionNow(s, Date.now()));
  const lat = boat && hundredths(boat.lat);
  const lng = boat && hundredths(boat.lng);
  return useMemo(() => (lat === null || lng === null ? null : { lat, lng }), [lat, lng]);
}
