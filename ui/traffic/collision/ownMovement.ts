import type { Text } from '../../core/i18n/texts';
import { type Boat, finePosition } from '../../core/session/useBoat';
import { STEERING_MAX_AGE_MS } from '../../onboard/signalk/readingAge';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { useAisVessels } from '../ais/useAisVessels';
import { collision } from '../texts';
import type { Moving } from './collision';
import { mayBeInHarbour } from './lyingStill';
import { OWN_MIN_KN } from './ownMinKn';
import { type SmoothedMovement, smoothMovement } from './smoothMovement';

/** The boat's last known position, with its smoothed course and speed. */
export interface OwnMovement extends Moving {
  timestamp: number;
  smoothed: SmoothedMovement;
  /** When the position last changed. */
  movedAt: number;
}

/**
 * A receiver that has lost its satellites can repeat the last position for half a minute, with a speed of 0, before the fix counts
 * as lost. Else the boat would seem to have stopped, and to let a ship pass that she is about to meet.
 */
const FROZEN_MS = STEERING_MAX_AGE_MS + 15_000;
const FROZEN_KN = 0.1;

/** The true heading; null when there is only a magnetic one without variation. */
function trueHeading({ heading }: Boat): number | null {
  const { headingTrue, magneticVariation } = useInstruments.getState().data?.navigation ?? {};
  return headingTrue != null || magneticVariation != null ? heading : null;
}

/** Updates the movement from the instruments. The heading replaces a missing course; other missing values stay as they were. */
export function nextOwnMovement(before: OwnMovement | null, boat: Boat, now: number): OwnMovement | null {
  const position = finePosition(boat, now);
  const speed = boat.speed ?? before?.sog;
  // Many receivers report no course for a boat that lies still. It doesn't matter then.
  const courseAtRest = speed !== undefined && speed < OWN_MIN_KN ? 0 : undefined;
  const course = boat.course ?? trueHeading(boat) ?? before?.cog ?? courseAtRest;
  if (!position || course === undefined || speed === undefined) return before;
  const isSamePlace = before !== null && position.lat === before.lat && position.lng === before.lng;
  const movedAt = isSamePlace ? before.movedAt : now;
  if (isSamePlace && speed < FROZEN_KN && before.sog >= OWN_MIN_KN && now - movedAt <= FROZEN_MS)
    return before;
  const smoothed = smoothMovement(before?.smoothed ?? null, { cog: course, sog: speed }, now);
  const { cog, sog } = smoothed;
  return { lat: position.lat, lng: position.lng, cog, sog, timestamp: now, smoothed, movedAt };
}

/** Why the collision watch can't use the boat's movement, or needn't watch; null while it does. */
export function unusableMovementReason(
  ownShip: OwnMovement | null,
  boat: Boat,
  isAnchored: boolean,
  now: number,
): Text | null {
  const position = finePosition(boat, now);
  if (!position) return collision.noPosition;
  if (boat.speed === null) return collision.noSpeed;
  if (isAnchored) return collision.atAnchor;
  // Uses the smoothed speed: otherwise the watch of a boat that drifts at about half a knot would switch on and off.
  if ((ownShip?.smoothed.speed ?? boat.speed) < OWN_MIN_KN)
    return mayBeInHarbour(position, useAisVessels.getState().targets) ? collision.tooSlow : null;
  return boat.course === null && trueHeading(boat) === null ? collision.noCourse : null;
}
