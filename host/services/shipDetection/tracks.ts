import { normalizeAngle360, RAD } from '../../../common/angles';
import { type Box, FRESH_MS, type SeenShip } from '../../../common/shipDetection';
import { METRES_PER_NM } from '../../../common/sphere';
import type { FoundShip } from './nanodet';
import { tilted } from './view';

/** How the boat and its camera stood when a picture was taken. */
export interface Pose {
  at: number;
  headingDeg: number | null;
  /** 0 when nobody can tell it. */
  heelDeg: number;
}

/** A ship, followed from picture to picture. */
export interface Track extends SeenShip {
  path: TrackPoint[];
}

export interface TrackPoint {
  /** The column in a picture 2560 wide. */
  x: number;
  at: number;
  bearing: number | null;
}

export interface Tracks {
  tracks: Track[];
  lastId: number;
  /** How many ships there have been. */
  count: number;
}

export const NO_TRACKS: Tracks = { tracks: [], lastId: 0, count: 0 };

/** A slow computer takes some seconds for a picture. Those further apart tell nothing of the same ship. */
export const SLOWEST_MS = 10_000;
/** What is seen in one picture only may be a wave. */
export const SURE_AFTER = 2;
const PATH_MS = 2 * 60_000;
/** A yawing boat moves its ships by this part of the picture from one picture to the next. */
const STEP = 0.1;

export const isSure = ({ framesSeen }: Track) => framesSeen >= SURE_AFTER;

/** The ships of the picture that was searched last, and those that were hidden for a moment. */
export const shipsAt = ({ tracks }: Tracks, searchedAt: number): Track[] =>
  tracks.filter((track) => isSure(track) && searchedAt - track.seenAt < FRESH_MS);

/** Degrees from the picture's middle, to the right, of what stands `x` pixels from it. */
export function angleInView(x: number, pictureWidth: number, viewAngleDeg: number): number {
  const half = (viewAngleDeg / 2) * RAD;
  return Math.atan((x / (pictureWidth / 2)) * Math.tan(half)) / RAD;
}

/** By how much another ship must look larger before the eye turns from the one that it watches. */
const CLEARLY_LARGER = 1.5;

const sizeOf = ({ box }: SeenShip) => box.width * box.height;

/**
 * The ship that the movable eye is to watch: the one that the sailor has pressed, else the one that looks largest, since
 * nobody knows their distances.
 */
export function shipToWatch<T extends SeenShip>(
  ships: readonly T[],
  pressedId: string | null,
  watchedId: string | null,
): T | null {
  const pressed = ships.find(({ id }) => id === pressedId);
  if (pressed) return pressed;
  const [largest = null] = ships.toSorted((a, b) => sizeOf(b) - sizeOf(a));
  const watched = ships.find(({ id }) => id === watchedId);
  return watched && largest && CLEARLY_LARGER * sizeOf(watched) > sizeOf(largest) ? watched : largest;
}

/** The largest ships, with some room for a loose frame. */
const LONGEST_M = 500;
const TALLEST_M = 120;

/** From how far off a ship can look as large as this one. */
function farthestNm({ x, width, height }: FoundShip, pictureWidth: number, viewAngleDeg: number): number {
  const focus = pictureWidth / 2 / Math.tan((viewAngleDeg / 2) * RAD);
  const stretch = 1 + (x / focus) ** 2; // things look larger towards the picture's sides
  return (stretch * focus * Math.min(LONGEST_M / width, TALLEST_M / height)) / METRES_PER_NM;
}

/** No ship is seen so near: what reaches down to the picture's lower edge is the boat's own bow. */
const isOwnBow = ({ box }: Sighting) => box.top + box.height > 0.95;

/** Adds what a picture shows to the ships that were seen before: the nearest of both are the same ship. */
export function follow(
  before: Tracks,
  ships: readonly FoundShip[],
  picture: { width: number; height: number; viewAngleDeg: number | null },
  pose: Pose,
): Tracks {
  const known = before.tracks.filter(({ path }) => pose.at - (path.at(-1)?.at ?? 0) < PATH_MS);
  const seen = ships.map((ship) => sightingOf(ship, picture, pose)).filter((ship) => !isOwnBow(ship));
  const pairs = seen
    .flatMap((ship) => known.map((track) => ({ ship, track, apart: apart(ship.box, track.box) })))
    .filter(({ ship, track, apart }) => {
      const isRecent = pose.at - track.seenAt < SLOWEST_MS;
      return isRecent && apart < STEP + Math.max(ship.box.width, track.box.width);
    })
    .sort((a, b) => a.apart - b.apart);
  const matches = new Map<Track, (typeof seen)[number]>();
  const taken = new Set<(typeof seen)[number]>();
  for (const { ship, track } of pairs) {
    if (matches.has(track) || taken.has(ship)) continue;
    matches.set(track, ship);
    taken.add(ship);
  }
  const tracks = known.map((track) => {
    const ship = matches.get(track);
    if (!ship) return track;
    const path = [...track.path, pointOf(ship)].filter(({ at }) => pose.at - at < PATH_MS);
    return { ...track, ...ship, framesSeen: track.framesSeen + 1, path };
  });
  const started = seen
    .filter((ship) => !taken.has(ship))
    .map((ship, i) => {
      const trackId = before.lastId + 1 + i;
      return { ...ship, id: String(trackId), trackId, framesSeen: 1, path: [pointOf(ship)] };
    });
  const sureNow = tracks.filter(({ seenAt, framesSeen }) => seenAt === pose.at && framesSeen === SURE_AFTER);
  return {
    tracks: [...tracks, ...started],
    lastId: before.lastId + started.length,
    count: before.count + sureNow.length,
  };
}

type Sighting = Omit<SeenShip, 'id' | 'trackId' | 'framesSeen'>;

function sightingOf(
  ship: FoundShip,
  { width, height, viewAngleDeg }: { width: number; height: number; viewAngleDeg: number | null },
  { at, headingDeg, heelDeg }: Pose,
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
    seenAt: at,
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

const apart = (one: Box, other: Box) =>
  Math.hypot(middleOf(one) - middleOf(other), one.top + one.height / 2 - other.top - other.height / 2);
