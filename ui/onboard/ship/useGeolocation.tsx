import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';

export interface Fix extends LatLng {
  accuracyM: number;
}

/** Where this computer is, as far as it knows, while somebody wants to know. */
export function useGeolocation(wanted: boolean): Fix | null {
  const [fix, setFix] = useState<Fix | null>(null);
  useEffect(() => {
    if (!wanted || !navigator.geolocation) return;
    const watch = navigator.geolocation.watchPosition(
      ({ coords: { latitude, longitude, accuracy } }) =>
        setFix({ lat: latitude, lng: longitude, accuracyM: accuracy }),
      () => {}, // a computer without a position is no boat without one
      { enableHighAccuracy: true, maximumAge: 5000 },
    );
    return () => {
      navigator.geolocation.clearWatch(watch);
      setFix(null);
    };
  }, [wanted]);
  return fix;
}
