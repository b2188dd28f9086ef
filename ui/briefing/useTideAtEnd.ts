/*
 * Chooses the first or last point of a passage with the time the boat is there, requests the tide
 * around that time, and derives a summary for the boat's draught.
 */
import { useMemo } from 'react';
import { useText } from '../core/i18n/texts';
import { useDraught } from '../core/settings/draught';
import { useTidePrediction } from '../ocean/tides/useTidePrediction';
import type { RoutePoint } from '../planning/routes/alongRoute';
import type { Passage } from '../routing/passage/simulatePassage';
import { tideTexts as texts } from './briefingTexts';
import { AROUND_MS, type PassageEnd, tideAtEnd } from './tideAtEnd';

/** The tide at the start or the end of the passage, for twelve hours before and after the boat is there. */
export function useTideAtEnd(points: readonly RoutePoint[], passage: Passage, isArrival: boolean) {
  const t = useText();
  // Needs at least one point. The cast turns off the check for an empty list, where `place` would
  // be undefined and reading `place.lat` would throw.
  const place = (isArrival ? points.at(-1) : points[0]) as RoutePoint;
  const timeMs = isArrival ? passage.arrivalMs : passage.departureMs;
  const draught = useDraught();
  const { tide, retry } = useTidePrediction(place, timeMs - AROUND_MS, timeMs + AROUND_MS);
  const end: PassageEnd = {
    lat: place.lat,
    lng: place.lng,
    isArrival,
    timeMs,
    name: place.name || t(isArrival ? texts.arrivalEnd : texts.departureEnd),
  };
  // Null while the prediction is waiting, absent or without entries, so read `tide` to tell these
  // cases apart.
  const summary = useMemo(
    () =>
      tide && tide !== 'waiting' && tide.predictions.length > 0
        ? tideAtEnd(tide, timeMs, draught.draughtM)
        : null,
    [tide, timeMs, draught.draughtM],
  );
  return { end, tide, summary, draught, retry };
}
export type EndTide = ReturnType<typeof useTideAtEnd>;
