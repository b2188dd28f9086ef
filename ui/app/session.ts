/*
 * Opens a session: it resets the app's state, then runs the start steps in order, those listed
 * here before `sessionSteps`. What each step returns is kept as its clean-up for the returned
 * function.
 */
import { keepSoundAllowed } from '../core/alarm/soundOutput';
import { guardDoubleClicks } from '../core/kit/doubleClick';
import { widenForFingers } from '../core/kit/fingerReach';
import { keepKeyboardPlace } from '../core/kit/keepKeyboardPlace';
import { watchPointer } from '../core/kit/pointerRest';
import { preventPageZoom } from '../core/kit/preventPageZoom';
import { attempt } from '../core/kit/reportFaults';
import { keepTextSize } from '../core/kit/textSize';
import { keepVitalInReach } from '../core/kit/vital';
import { keepOverlays } from '../core/session/overlays';
import { keepChartPlace } from '../core/session/useChartPlace';
import { watchTheDate } from '../core/session/watchTheDate';
import { sessionSteps } from './features';
import { initialState, useApp } from './state';

/** Restores the state of the last session and starts all background work. Returns the clean-up. */
export function openSession(): () => void {
  // `true` replaces the whole state instead of merging into it, so no value of an earlier session
  // survives.
  useApp.setState(initialState(), true);
  const steps = [
    keepOverlays,
    keepChartPlace,
    watchTheDate,
    keepVitalInReach,
    guardDoubleClicks,
    preventPageZoom,
    keepTextSize,
    keepKeyboardPlace,
    widenForFingers,
    watchPointer,
    keepSoundAllowed,
  ];
  const cleanUps = [...steps, ...sessionSteps].map(attempt);
  return () => {
    // Last started, first cleaned up, so that a step ends before those it may build on.
    for (const cleanUp of cleanUps.reverse()) if (cleanUp) attempt(cleanUp);
  };
}
