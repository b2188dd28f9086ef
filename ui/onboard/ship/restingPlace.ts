import { create } from 'zustand';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { useActiveWatches } from '../../core/session/activeWatches';
import { positionNow, useBoat } from '../../core/session/useBoat';

/** Where the boat lies, and the track that shows it. */
interface Rest {
  /** Null while she is under way. */
  place: LatLng | null;
  /** Her positions of the last minutes, the newest last. */
  track: readonly (LatLng & { atMs: number })[];
}

const UNKNOWN: Rest = { place: null, track: [] };

/** Maximum movement of a boat at anchor: the swing about the anchor and the error of the GPS receiver. */
const SWING_NM = 0.15;
/**
 * Speed made good below which she stays where she is. Her speed over ground doesn't tell: a boat that sheers about at anchor makes
 * two knots, one that ghosts along in light air less.
 */
const MADE_GOOD_KN = 0.7;
const MIN_STAY_MS = 60_000;
/** Until her track is as long as `MIN_STAY_MS`, she lies at a speed over ground below this. */
const AT_START_KN = 0.5;
/** Longer than a boat at anchor takes from one side to the other. */
const TRACK_MS = 10 * 60_000;
const TRACK_STEP_MS = 5000;

/** Updates the rest with the boat's next position. `nowMs` is in monotonic milliseconds, unaffected when the clock is set. */
export function nextRest(
  before: Rest,
  { lat, lng }: LatLng,
  { speed, isAnchorWatched }: { speed: number | null; isAnchorWatched: boolean },
  nowMs: number,
): Rest {
  const milesTo = (place: LatLng) => haversineNm(place.lat, place.lng, lat, lng);
  const earlier = before.track.filter(({ atMs }) => nowMs - atMs <= TRACK_MS);
  const isSamePlace = before.place !== null && milesTo(before.place) <= SWING_NM;
  const isTrackLong = earlier[0] !== undefined && nowMs - earlier[0].atMs >= MIN_STAY_MS;
  const sinceHere = earlier.slice(earlier.findLastIndex((place) => milesTo(place) > SWING_NM) + 1);
  const hasStayed = sinceHere.some((place) => {
    const stayMs = nowMs - place.atMs;
    return stayMs >= MIN_STAY_MS && milesTo(place) < (MADE_GOOD_KN * stayMs) / 3_600_000;
  });
  const seemsToLie = isTrackLong ? hasStayed : isSamePlace || (speed !== null && speed < AT_START_KN);
  const isStepDue = nowMs - (earlier.at(-1)?.atMs ?? Number.NEGATIVE_INFINITY) >= TRACK_STEP_MS;
  return {
    place: isAnchorWatched || seemsToLie ? (isSamePlace ? before.place : { lat, lng }) : null,
    track: isStepDue ? [...earlier, { lat, lng, atMs: nowMs }] : earlier,
  };
}

/**
 * Where the boat lies at anchor or at a berth; null while she is under way. The place stays the same while she swings. This is the
 * answer for every feature that asks whether she lies there. Those that ask something else, such as whether she may be aground,
 * have limits of their own.
 */
export const useRestingPlace = create<Pick<Rest, 'place'>>()(() => ({ place: null }));

/** Whether the anchor watch of the real boat is on. */
export const isAnchorWatched = () => (useActiveWatches.getState().anchor ?? null) !== null;

/**
 * Less accurate positions are ignored: without a receiver, a computer's position is an estimate by its network, often miles
 * off.
 */
export const MAX_ERROR_M = 200;

/** Keeps `useRestingPlace` up to date. Returns the clean-up. */
export function openRestingPlace(): () => void {
  let rest = UNKNOWN;
  const update = () => {
    const boat = useBoat.getState();
    const position = positionNow(boat, Date.now(), MAX_ERROR_M);
    if (!position) return; // instruments that are switched off at night don't mean that she has left
    const movement = { speed: boat.speed, isAnchorWatched: !boat.isSimulated && isAnchorWatched() };
    rest = nextRest(rest, position, movement, performance.now());
    if (rest.place !== useRestingPlace.getState().place) useRestingPlace.setState({ place: rest.place });
  };
  update();
  const unsubscribes = [
    onChangeOf(useBoat, ({ newest, isSimulated }, before) => {
      if (isSimulated !== before.isSimulated) {
        rest = UNKNOWN; // another boat
        useRestingPlace.setState({ place: null });
      }
      if (newest !== before.newest) update();
    }),
    onChangeOf(useActiveWatches, ({ anchor }, before) => {
      if (anchor !== before.anchor) update();
    }),
  ];
  return () => {
    for (const unsubscribe of unsubscribes) unsubscribe();
    useRestingPlace.setState({ place: null });
  };
}
