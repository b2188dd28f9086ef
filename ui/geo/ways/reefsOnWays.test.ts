/*
 * Runs a search for a way to Uturoa past one reef that OpenStreetMap could draw in four manners:
 * as lines, as an area, as a closed ring, or as an area with a hole. The same coordinates are
 * shaped into map elements, serialised as an answer, read back as dangers and added before the
 * search. The length of the way found, its contact with the reef pieces and the names of its
 * dangers then show whether the pass was used.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { keepOut, legTouches } from '../../../common/land/keepOut';
import type { LatLng } from '../../../common/sphere';

type Place = [lat: number, lng: number];
type Line = Place[];

// A reef around Raiatea and Taha’a, roughly where theirs is, in pieces that end some 40 m from the islets between them. Its only pass is
// off Uturoa, between the first piece and the last.
const SOUTH: Line = [
  [-16.748, -151.4205],
  [-16.79, -151.376],
  [-16.86, -151.345],
  [-16.9, -151.36],
  [-16.922, -151.4],
  [-16.91, -151.455],
  [-16.86, -151.488],
  [-16.8, -151.505],
  [-16.64, -151.565],
  [-16.5968, -151.562],
];
const WEST: Line = [
  [-16.5945, -151.5616],
  [-16.582, -151.5544],
];
const NORTH: Line = [
  [-16.5804, -151.554],
  [-16.56, -151.535],
];
const EAST: Line = [
  [-16.5546, -151.5312],
  [-16.551, -151.5],
  [-16.562, -151.445],
  [-16.603, -151.409],
  [-16.66, -151.408],
  [-16.7395, -151.4205],
];
const PIECES = [SOUTH, WEST, NORTH, EAST];
/**
 * The pieces follow one another along the reef, so joining them gives one outline of 20 points. It
 * stays open at the pass, between the last point of `EAST` and the first of `SOUTH`.
 */
const RING = PIECES.flat();

/**
 * Repeats the first point at the end, so 20 points become 21. For an outline of the reef this adds
 * the edge across the pass.
 */
const closed = (line: Line): Line => [...line, ...line.slice(0, 1)];
/** The same line nearer to the middle of the lagoon. */
const inside = (line: Line): Line =>
  line.map(([lat, lng]) => [-16.73 + (lat + 16.73) * 0.97, -151.46 + (lng + 151.46) * 0.97]);

const geometry = (line: Line) => line.map(([lat, lon]) => ({ lat, lon }));
const tags = { natural: 'reef', name: 'Reef' };
const way = (line: Line) => ({ type: 'way', geometry: geometry(line), tags });
const relation = (lines: { outer: Line[]; inner: Line[] }) => ({
  type: 'relation',
  tags,
  members: Object.entries(lines).flatMap(([role, members]) =>
    members.map((line) => ({ type: 'way', role, geometry: geometry(line) })),
  ),
});

const [BORA_BORA, UTUROA, TAHAA] = [
  { lat: -16.5, lng: -151.75 },
  { lat: -16.73, lng: -151.44 },
  { lat: -16.66, lng: -151.425 },
];

/**
 * Tests the edges of the pieces one by one, so the gaps between pieces and the pass don't count as
 * reef. `slice(1)` shifts the index: at `i`, the line's own point is the start of the edge.
 */
const crossesReef = (points: readonly LatLng[]) =>
  PIECES.some((line) =>
    line.slice(1).some(([lat, lng], i) => {
      const [fromLat, fromLng] = line[i] as Place;
      const piece = keepOut([
        { lat: fromLat, lng: fromLng },
        { lat, lng },
      ]);
      return points.slice(1).some((to, k) => legTouches(piece, points[k] as LatLng, to));
    }),
  );

beforeEach(() => vi.resetModules()); // a thread never forgets a danger

// The area runs out along the ring and back along its smaller copy, which leaves the pass open.
// The ring without a pass can't be avoided, so there the way must cross the reef and name it.
test.each([
  { drawnAs: 'lines from islet to islet', elements: PIECES.map(way), nm: 43 },
  { drawnAs: 'an area', elements: [way(closed([...RING, ...inside(RING).reverse()]))], nm: 42 },
  { drawnAs: 'a ring without a pass', elements: [way(closed(RING))], nm: 29, isNamed: true },
  {
    drawnAs: 'an area around the lagoon, in which the way stays',
    elements: [relation({ outer: [closed(RING)], inner: [closed(inside(RING))] })],
    from: TAHAA,
    nm: 4,
  },
])(
  'a way to Uturoa, whose reef is drawn as $drawnAs, has some $nm miles',
  async ({ elements, from, nm, isNamed = false }) => {
    const { readLand } = await import('../../../common/land/readLand');
    const { addOsmDangers } = await import('../../../common/land/osmDangers');
    const { waysRoundDangers } = await import('../../../common/land/waysRoundDangers');
    const { readOsmDangers } = await import('./readOsmDangers');
    readLand();
    addOsmDangers(readOsmDangers(JSON.stringify({ elements })));
    const [found] = waysRoundDangers(from ?? BORA_BORA, UTUROA);
    // A missing way counts as 0 miles and fails here, since even the shortest case expects 4 and
    // the tolerance is under 2.
    expect(Math.abs((found?.distanceNm ?? 0) - nm)).toBeLessThan(2);
    expect(crossesReef(found?.points ?? [])).toBe(isNamed);
    expect(found?.dangers.map(({ name }) => name)).toEqual(isNamed ? ['Reef'] : []);
  },
);
