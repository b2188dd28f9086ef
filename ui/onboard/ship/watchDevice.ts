import { create } from 'zustand';
import { isPossiblePlace } from '../../../common/possible';
import { ifKnown, msToKnots } from '../signalk/units';
import type { DeviceFix } from './boatNow';

/** Positions are at most 5 s old, so they count as measured now. Their own timestamps aren't reliable. */
const OPTIONS = { enableHighAccuracy: true, maximumAge: 5000 };
const POLL_MS = 15_000;

/** Whether the user or the browser refuses the page this computer's position. */
export const useDeviceRefusal = create<{ isRefused: boolean }>()(() => ({ isRefused: false }));

/** Subscribes to the position of this computer. Returns the unsubscribe function. */
export function watchDevice(onFix: (fix: DeviceFix) => void): () => void {
  const { geolocation } = navigator;
  if (!geolocation) return () => {};
  const report = ({ coords }: GeolocationPosition) => {
    useDeviceRefusal.setState({ isRefused: false });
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
  // A computer without a position is no problem: the instruments may have one.
  const noteRefusal = ({ code, PERMISSION_DENIED }: GeolocationPositionError) =>
    useDeviceRefusal.setState({ isRefused: code === PERMISSION_DENIED });
  const watchId = geolocation.watchPosition(report, noteRefusal, OPTIONS);
  // `watchPosition` reports nothing while the computer doesn't move. Polling shows that the position is still valid.
  const timer = setInterval(() => geolocation.getCurrentPosition(report, noteRefusal, OPTIONS), POLL_MS);
  return () => {
    geolocation.clearWatch(watchId);
    clearInterval(timer);
  };
}
