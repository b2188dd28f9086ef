import { known, msToKnots } from '../signalk/units';
import type { DeviceFix } from './boatNow';

const OPTIONS = { enableHighAccuracy: true, maximumAge: 5000 };
const ASK_AGAIN_MS = 15_000;

/** Tells where this computer is, as far as it knows, until the answer is called. */
export function watchDevice(onFix: (fix: DeviceFix) => void): () => void {
  const { geolocation } = navigator;
  if (!geolocation) return () => {};
  const tell = ({ coords, timestamp }: GeolocationPosition) =>
    onFix({
      lat: coords.latitude,
      lng: coords.longitude,
      at: timestamp,
      accuracyM: coords.accuracy,
      course: Number.isNaN(coords.heading) ? null : coords.heading, // not a number while it lies still
      speed: known(coords.speed, msToKnots),
    });
  const ignore = () => {}; // a computer without a position is no boat without one
  const watch = geolocation.watchPosition(tell, ignore, OPTIONS);
  // A watch is silent while the computer lies still: without asking, its position would seem to grow old.
  const timer = setInterval(() => geolocation.getCurrentPosition(tell, ignore, OPTIONS), ASK_AGAIN_MS);
  return () => {
    geolocation.clearWatch(watch);
    clearInterval(timer);
  };
}
