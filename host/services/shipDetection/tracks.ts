import { normalizeAngle360, RAD } from '../../../common/angles';
import { type Box, FRESH_MS, type SeenShip } from '../../../common/shipDetection';
import { METRES_PER_NM } from '../../../common/sphere';
import type { FoundShip } from './nanodet';
import { tilted } from './view';

/** The boat's attitude when an image was taken, by its instruments and the horizon. */
export interface Pose {
  timeMs: number;
  headingDeg: number | null;
  /** 0 when it is unknown. */
  heelDeg: number;
}

/** A ship that is tracked from image to image. */
export interface Track extends SeenShip {
  path: TrackPoint[];
}

export interface TrackPoint {
  /** Horizontal position, as the column in an image 2560 pixels wide, whatever the width of the camera's images. */
  x: number;
  /** Epoch milliseconds. */
  at: number;
  bearing: number | null;
}

export interface Tracks {
  tracks: Track[];
  lastId: number;
  /** The total number of ships so far. */
  count: number;
}

export const NO_TRACKS: Tracks = { tracks: [], lastId: 0, count: 0 };

/** The longest time between two searches, on a slow computer. Ships aren't followed across a longer gap. */
export const SLOWEST_MS = 10_000;
/** The number of images that a ship must be seen in: a single detection may be a wave. */
export const SURE_AFTER = 2;
/** Age at which the points of a track are dropped. */
const PATH_MS = 2 * 60_000;
/** Maximum movement of a ship from one image to the next because the boat yaws, as a share of the image's width. */
const MAX_STEP = 0.1;

export const isSure = ({ framesSeen }: Track) => framesSeen >= SURE_AFTER;

/** The ships at the time of an image, including those that were only hidden for a moment. */
export const shipsAt = ({ tracks }: Tracks, timeMs: number): Track[] =>
  tracks.filter((track) => isSure(track) && timeMs - track.seenAt < FRESH_MS);

/** The angle, in degrees to the right, of a point that is `x` pixels from the image's middle. */
export function angleInView(x: number, imageWidth: number, viewAngleDeg: number): number {
  const half = (viewAngleDeg / 2) * RAD;
  return Math.atan((x / (imageWidth / 2)) * Math.tan(half)) / RAD;
}

/** The camera's movable lens (PTZ) turns to another ship by itself only if that looks this many times larger. */
const CLEARLY_LARGER = 1.5;

const sizeOf = ({ box }: SeenShip) => box.width * box.height;

/**
 * The ship that the movable lens should watch: the one that the sailor has selected, else the one that looks largest, because
 * the distances are unknown.
 */
export function shipToWatch<T extends SeenShip>(
  ships: readonly T[],
  selectedId: string | null,
  watchedId: string | null,
): T | null {
  const selected = ships.find(({ id }) => id === selectedId);
  if (selected) return selected;
  const [largest = null] = ships.toSorted((a, b) => sizeOf(b) - sizeOf(a));
  const watched = ships.find(({ id }) => id === watchedId);
  return watched && largest && CLEARLY_LARGER * sizeOf(watched) > sizeOf(largest) ? watched : largest;
}

/** Size of the largest ships, with a margin for inexact boxes. */
const LONGEST_M = 500;
const TALLEST_M = 120;

/** Maximum distance of a ship: from farther away, even one of the largest ships would look smaller in the image. */
function farthestNm({ x, width, height }: FoundShip, imageWidth: number, viewAngleDeg: number): number {
  const focalLengthPx = imageWidth / 2 / Math.tan((viewAngleDeg / 2) * RAD);
  const stretch = 1 + (x / focalLengthPx) ** 2; // objects look larger towards the image's sides
  return (stretch * focalLengthPx * Math.min(LONGEST_M / width, TALLEST_M / height)) / METRES_PER_NM;
}

/** A detection that reaches the image's lower edge is the boat's own bow: no ship is that close. */
const isOwnBow = ({ box }: Sighting) => box.top + box.height > 0.95;

/** Matches the ships in a new image with the tracks so far, the closest pairs first. Unmatched ships start new tracks. */
export function follow(
  before: Tracks,
  ships: readonly FoundShip[],
  image: { width: number; height: number; viewAngleDeg: number | null },
  pose: Pose,
): Tracks {
  const recentTracks = before.tracks.filter(({ path }) => pose.timeMs - (path.at(-1)?.at ?? 0) < PATH_MS);
  const sightings = ships.map((ship) => sightingOf(ship, image, pose)).filter((ship) => !isOwnBow(ship));
  const matches = matchesOf(recentTracks, sightings, pose.timeMs);
  const tracks = recentTracks.map((track) => {
    const ship = matches.get(track);
    if (!ship) return track;
    const path = [...track.path, pointOf(ship)].filter(({ at }) => pose.timeMs - at < PATH_MS);
    return { ...track, ...ship, framesSeen: track.framesSeen + 1, path };
  });
  const matchedShips = new Set(matches.values());
  const newTracks = sightings
    .filter((ship) => !matchedShips.has(ship))
    .map((ship, i) => {
      const trackId = before.lastId + 1 + i;
      return { ...ship, id: String(trackId), trackId, framesSeen: 1, path: [pointOf(ship)] };
    });
  const newlySure = tracks.filter(
    ({ seenAt, framesSeen }) => seenAt === pose.timeMs && framesSeen === SURE_AFTER,
  );
  return {
    tracks: [...tracks, ...newTracks],
    lastId: before.lastId + newTracks.length,
    count: before.count + newlySure.length,
  };
}

function matchesOf(
  tracks: readonly Track[],
  sightings: readonly Sighting[],
  timeMs: number,
): Map<Track, Sighting> {
  const pairs = sightings
    .flatMap((ship) => tracks.map((track) => ({ ship, track, distance: distance(ship.box, track.box) })))
    .filter(({ ship, track, distance }) => {
      const isRecent = timeMs - track.seenAt < SLOWEST_MS;
      return isRecent && distance < MAX_STEP + Math.max(ship.box.width, track.box.width);
    })
    .sort((a, b) => a.distance - b.distance);
  const matches = new Map<Track, Sighting>();
  const matchedShips = new Set<Sighting>();
  for (const { ship, track } of pairs) {
    if (matches.has(track) || matchedShips.has(ship)) continue;
    matches.set(track, ship);
    matchedShips.add(ship);
  }
  return matches;
}

/** A ship in a single image. */
type Sighting = Omit<SeenShip, 'id' | 'trackId' | 'framesSeen'>;

function sightingOf(
  ship: FoundShip,
  { width, height, viewAngleDeg }: { width: number; height: number; viewAngleDeg: number | null },
  { timeMs, headingDeg, heelDeg }: Pose,
): Sighting {
  const relativeBearing = viewAngleDeg === null ? null : angleInView(ship.x, width, viewAngleDeg);
  const [x, y] = tilted(ship.x, ship.y, heelDeg);
  return {
    confidence: ship.confidence,
    relativeBearing,
    bearing:
      relativeBearing === null || headingDeg === null
        ? null
        : normalizeAngle360(headingDeg + relativeBearing),
    farthestNm: viewAngleDeg === null ? null : farthestNm(ship, width, viewAngleDeg),
    seenAt: timeMs,
    box: {
      left: 0.5 + (x - ship.width / 2) / width,
      top: 0.5 + (y - ship.height / 2) / height,
      width: ship.width / width,
      height: ship.height / height,
    },
  };
}

const middleOf = ({ left, width }: Box) => left + width / 2;

const pointOf = ({ box, seenAt, bearing }: Sighting): TrackPoint => ({
  x: Math.round(2560 * middleOf(box)),
  at: seenAt,
  bearing,
});

/** The distance between the middles of two boxes, in shares of the image. */
const distance = (a: Box, b: Box) =>
  Math.hypot(middleOf(a) - middleOf(b), a.top + a.height / 2 - b.top - b.height / 2);
