import { isPossiblePlace } from '../../../common/possible';
import { ifKnown, msToKnots } from '../signalk/units';
import type { DeviceFix } from './boatNow';

/** Positions are at most 5 s old, so they count as measured now. Their own timestamps aren't reliable. */
const OPTIONS = { enableHighAccuracy: true, maximumAge: 5000 };
const POLL_MS = 15_000;

/** Subscribes to the position of this computer. Returns the unsubscribe function. */
export function watchDevice(onFix: (fix: DeviceFix) => void): () => void {
  const { geolocation } = navigator;
  if (!geolocation) return () => {};
  const report = ({ coords }: GeolocationPosition) => {
    const position = { lat: coords.latitude, lng: coords.longitude };
    if (!isPossiblePlace(position)) return;
    onFix({
      ...position,
      timeMs: Date.now(),
      accuracyM: coords.accuracy,
      course: Number.isNaN(coords.heading) ? null : coords.heading, // NaN while the computer doesn't move
      speed: ifKnown(coords.speed, msToKnots),
    });
  };
  const ignore = () => {}; // a computer without a position is no problem: the instruments may have one
  const watchId = geolocation.watchPosition(report, ignore, OPTIONS);
  // `watchPosition` reports nothing while the computer doesn't move. Polling shows that the position is still valid.
  const timer = setInterval(() => geolocation.getCurrentPosition(report, ignore, OPTIONS), POLL_MS);
  return () => {
    geolocation.clearWatch(watchId);
    clearInterval(timer);
  };
}
