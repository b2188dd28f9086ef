/*
 * Checks how ships are followed from image to image and which one the lens watches, using made-up
 * detections. `followed` passes each image to `follow` together with the tracks that the previous
 * call returned, and the tests read ids, counts and bearings from the last result. The other tests
 * call `follow` once, or give bare boxes to `shipToWatch`.
 */
import { expect, test } from 'vitest';
import type { FoundShip } from './nanodet';
import { angleInView, follow, NO_TRACKS, shipsAt, shipToWatch, type Tracks } from './tracks';

const IMAGE = { width: 1280, height: 720, viewAngleDeg: 60 };
/**
 * A width of 80 in 1280 pixels is a share of 0.0625, so a ship matches its track when it moved
 * less than 0.1 + 0.0625 = 0.1625 of the image, or 208 pixels. The steps of 150 pixels below stay
 * within that.
 */
const ship = (x: number): FoundShip => ({ x, y: 0, width: 80, height: 60, confidence: 0.6 });

/**
 * Tracks ships through several images. Each image is a list of the ships' horizontal distances from its middle, in pixels.
 */
const followed = (images: number[][], everyS = 1): Tracks =>
  images.reduce(
    (tracks, positions, i) =>
      follow(tracks, positions.map(ship), IMAGE, {
        timeMs: 1000 * everyS * i,
        headingDeg: 350,
        heelDeg: 0,
      }),
    NO_TRACKS,
  );

// The hidden ship is last seen at 1 s and returns at 4 s, a gap below `SLOWEST_MS`, so it keeps
// its id. The ship that has gone still counts, because `count` doesn't go down.
test.each([
  { why: 'stands still', images: [[0], [0], [0]], ids: ['1'], count: 1 },
  { why: 'moves, because the boat yaws', images: [[0], [150], [300]], ids: ['1'], count: 1 },
  { why: 'is in one image only, like a wave', images: [[], [0]], ids: [], count: 0 },
  { why: 'is hidden for a moment', images: [[0], [0], [], [], [0]], ids: ['1'], count: 1 },
  { why: 'is searched for only every 8 s', everyS: 8, images: [[0], [50]], ids: ['1'], count: 1 },
  { why: 'has gone', images: [[0], [0], [], [], [], [], []], ids: [], count: 1 },
  {
    why: 'passes another',
    images: [
      [-400, 400],
      [-300, 300],
      [-280, 290],
    ],
    ids: ['1', '2'],
    count: 2,
  },
])('a ship that $why: tracks $ids, ships so far $count', ({ images, everyS = 1, ids, count }) => {
  const tracks = followed(images, everyS);
  expect(shipsAt(tracks, 1000 * everyS * (images.length - 1)).map(({ id }) => id)).toEqual(ids);
  expect(tracks.count).toBe(count);
});

test('the size of a ship in the image limits its distance, and the boat’s own bow is no ship', () => {
  const pose = { timeMs: 0, headingDeg: 350, heelDeg: 0 };
  // The focal length is 640 / tan 30° = 1108 pixels, 20 times the ship's height: the tallest ship (120 m) is 2400 m away.
  const near = { ...ship(0), width: 10, height: 55.4 };
  // The top is at 0.5 + (200 - 160) / 720 = 0.556 and the height is 0.444, so the box ends at 1.0,
  // beyond the limit of 0.95, and is dropped.
  const bow = { ...ship(0), y: 200, width: 430, height: 320 };
  const { tracks } = follow(NO_TRACKS, [near, bow], IMAGE, pose);
  expect(tracks).toHaveLength(1);
  expect(tracks[0]?.farthestNm).toBeCloseTo(2400 / 1852, 2);
});

test('a bearing can pass north, and needs the heading and the angle of view', () => {
  expect(angleInView(640, 1280, 60)).toBeCloseTo(30);
  // The image's right edge is 30° to the right, and 350 + 30 = 380 becomes 20.
  expect(followed([[640]]).tracks[0]?.bearing).toBeCloseTo(20);
  const pose = { timeMs: 0, headingDeg: 350, heelDeg: 0 };
  const [unknown] = follow(NO_TRACKS, [ship(0)], { ...IMAGE, viewAngleDeg: null }, pose).tracks;
  expect(unknown).toMatchObject({ relativeBearing: null, bearing: null });
  const [noHeading] = follow(NO_TRACKS, [ship(0)], IMAGE, { ...pose, headingDeg: null }).tracks;
  expect(noHeading).toMatchObject({ relativeBearing: 0, bearing: null });
});

test.each([
  { why: 'looks largest', selected: null, watched: null, id: 'large' },
  {
    why: 'is watched already and looks hardly smaller than the largest',
    selected: null,
    watched: 'second',
    id: 'second',
  },
  { why: 'looks much larger than the watched one', selected: null, watched: 'small', id: 'large' },
  { why: 'is selected', selected: 'small', watched: 'large', id: 'small' },
  { why: 'looks largest, if the selected one has gone', selected: 'gone', watched: null, id: 'large' },
])('the camera’s movable lens turns to the ship that $why', ({ selected, watched, id }) => {
  const shipOfWidth = (name: string, width: number) => ({
    id: name,
    box: { left: 0, top: 0, width, height: 0.1 },
  });
  // The areas are 0.01, 0.04 and 0.03. A watched `second` stays, as 1.5 × 0.03 = 0.045 exceeds
  // 0.04, but a watched `small` reaches only 0.015 and loses to `large`.
  const ships = [
    shipOfWidth('small', 0.1),
    shipOfWidth('large', 0.4),
    shipOfWidth('second', 0.3),
  ] as Tracks['tracks'];
  expect(shipToWatch(ships, selected, watched)?.id).toBe(id);
  expect(shipToWatch([], selected, watched)).toBeNull();
});
