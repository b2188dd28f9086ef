import { isPossiblePlace } from '../../../common/possible';
import { ifKnown, msToKnots } from '../signalk/units';
import type { DeviceFix } from './boatNow';

/** A position that is reported was measured within the last five seconds, whatever its own timestamp says. */
const OPTIONS = { enableHighAccuracy: true, maximumAge: 5000 };
const ASK_AGAIN_MS = 15_000;

/** Subscribes to this computer's own position, as far as it knows it. Returns the unsubscribe function. */
export function watchDevice(onFix: (fix: DeviceFix) => void): () => void {
  const { geolocation } = navigator;
  if (!geolocation) return () => {};
  const tell = ({ coords }: GeolocationPosition) => {
    const place = { lat: coords.latitude, lng: coords.longitude };
    if (!isPossiblePlace(place)) return;
    onFix({
      ...place,
      at: Date.now(),
      accuracyM: coords.accuracy,
      course: Number.isNaN(coords.heading) ? null : coords.heading, // NaN while the computer doesn't move
      speed: ifKnown(coords.speed, msToKnots),
    });
  };
  const ignore = () => {}; // this computer has no position; the instruments may still get one
  const watch = geolocation.watchPosition(tell, ignore, OPTIONS);
  // A watch reports nothing while the computer doesn't move. Asking again shows that the position still holds.
  const timer = setInterval(() => geolocation.getCurrentPosition(tell, ignore, OPTIONS), ASK_AGAIN_MS);
  return () => {
    geolocation.clearWatch(watch);
    clearInterval(timer);
  };
}
