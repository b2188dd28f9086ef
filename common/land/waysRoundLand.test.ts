import { beforeAll, describe, expect, test } from 'vitest';
import { haversineNm, type LatLng, offLegNm, placeOnLeg } from '../sphere';
import { clearanceNm } from './clearance';
import { closedStretches } from './closedStretches';
import { GAVE_UP, REFUGE_PLACES } from './gaveUp';
import { pointsAfloat } from './inlandEnds';
import { keepOut, legTouches } from './keepOut';
import { isLand, landAndDangers, landMask, segmentCrossesLand } from './landTest';
import { readLand } from './readLand';
import { wayByCanal } from './wayByCanal';
import { type Way, waysRoundLand } from './waysRoundLand';

beforeAll(readLand);

const position = (lat: number, lng: number): LatLng => ({ lat, lng });

/** Indexes of the legs that cross land, except those from or into a harbour. */
function legsAshore({ points, inlandNm: [startInlandNm, endInlandNm] }: Way): number[] {
  const legs = points.slice(1).map((to, i) => [points[i] as LatLng, to] as const);
  return legs.flatMap(([from, to], i) => {
    const harbour = (i === 0 && startInlandNm > 0) || (i === legs.length - 1 && endInlandNm > 0);
    return !harbour && segmentCrossesLand(from.lat, from.lng, to.lat, to.lng) ? [i] : [];
  });
}

// Expected lengths: shortest ways that keep a mile off land, searched on a dense grid with 80 directions from each point.
test.each([
  {
    passage: 'Lisbon to Málaga, through the Strait of Gibraltar',
    leg: [38.68, -9.2, 36.71, -4.41],
    nm: 353.7,
  },
  { passage: 'St-Malo to La Rochelle, round Brittany', leg: [48.65, -2.03, 46.15, -1.16], nm: 340 },
  { passage: 'Ibiza to Mahón, between the Balearics', leg: [38.9, 1.45, 39.88, 4.3], nm: 151 },
  { passage: 'Malta to Corfu', leg: [35.9, 14.52, 39.62, 19.92], nm: 359.5 },
  { passage: 'Heraklion to Paleochora, round Crete', leg: [35.35, 25.13, 35.23, 23.68], nm: 117.6 },
  { passage: 'Singapore to Tioman', leg: [1.27, 103.83, 2.8, 104.15], nm: 120.3 },
  {
    passage: 'Darwin to Port Moresby, through Torres Strait',
    leg: [-12.47, 130.85, -9.48, 147.13],
    nm: 1016,
  },
  { passage: 'Apia to Levuka, across 180°', leg: [-13.83, -171.76, -17.68, 178.84], nm: 594.5 },
  { passage: 'Las Palmas to Martinique', leg: [28.15, -15.417, 14.45, -60.875], nm: 2670 },
] as const)('$passage is $nm miles', ({ leg: [lat1, lng1, lat2, lng2], nm }) => {
  const [way] = waysRoundLand(position(lat1, lng1), position(lat2, lng2));
  expect(way).toBeDefined();
  if (!way) return;
  expect(legsAshore(way)).toEqual([]);
  expect(way.distanceNm / nm).toBeGreaterThan(0.98);
  expect(way.distanceNm / nm).toBeLessThan(1.03);
  expect(way.points[0]).toEqual(position(lat1, lng1));
  expect(way.points.at(-1)).toEqual(position(lat2, lng2));
});

test.each([
  { passage: 'Auckland to Opua, round Rangitoto', leg: [-36.83, 174.8, -35.31, 174.12], nm: 129 },
  { passage: 'Lavrio to Kea, round Makronisos', leg: [37.71, 24.06, 37.66, 24.32], nm: 18 },
  { passage: 'Bergen to Haugesund', leg: [60.39, 5.3, 59.41, 5.27], nm: 73 },
  { passage: 'Nassau to Exuma', leg: [25.08, -77.35, 23.51, -75.77], nm: 145 },
  { passage: 'Tromsø to Harstad, inside Senja', leg: [69.65, 18.96, 68.8, 16.54], nm: 85 },
  { passage: 'Enkhuizen to Stavoren, on the IJsselmeer', leg: [52.7, 5.3, 52.88, 5.36], nm: 12 },
  { passage: 'Copenhagen to Femø, under Storstrøm Bridge', leg: [55.69, 12.6, 54.97, 11.55], nm: 90 },
  { passage: 'Port Sudan to Suakin, through its entrance', leg: [19.5903, 37.1902, 19.11, 37.337], nm: 36 },
  { passage: 'Mackinac Island to De Tour', leg: [45.849, -84.615, 45.997, -83.9], nm: 34 },
  { passage: 'east of Mackinac Island to its harbour', leg: [45.95, -84.3, 45.849, -84.615], nm: 15.5 },
  { passage: 'Squally to Grenville Channel', leg: [53.4, -129.434, 53.424, -129.408], nm: 3 },
  { passage: 'Tobata to Kanda, along the Kanmon fairway', leg: [33.88, 130.83, 33.796, 131.005], nm: 31.3 },
  { passage: 'Parry Sound to Tobermory', leg: [45.339, -80.037, 45.262, -81.665], nm: 73 },
  { passage: 'Stockholm to Södertälje, on Lake Mälaren', leg: [59.3293, 18.0686, 59.2, 17.62], nm: 25 },
  { passage: 'Södertälje to Visby, not on Lake Mälaren', leg: [59.2, 17.62, 57.64, 18.28], nm: 99 },
] as const)('$passage is $nm miles at most', ({ leg: [lat1, lng1, lat2, lng2], nm }) => {
  const [way] = waysRoundLand(position(lat1, lng1), position(lat2, lng2));
  expect(way?.distanceNm).toBeLessThan(nm);
  expect(way && legsAshore(way)).toEqual([]);
});

test('a way keeps off the island that the straight line from Alghero to Carloforte passes by 100 m', () => {
  const { points = [] } = waysRoundLand(position(40.56, 8.32), position(39.141, 8.304))[0] ?? {};
  const island = keepOut([
    position(39.975, 8.29),
    position(40.001, 8.29),
    position(40.001, 8.317),
    position(39.975, 8.317),
  ]);
  expect(points.length).toBeGreaterThan(2);
  expect(points.slice(1).some((to, i) => legTouches(island, points[i] as LatLng, to))).toBe(false);
});

test.each([
  { passage: 'Calvi to Girolata, round the capes', leg: [42.57, 8.76, 42.345, 8.6117] },
  { passage: 'Oban to Crinan, between the islets', leg: [56.412, -5.472, 56.09, -5.5567] },
] as const)('$passage stays 60 m off all rocks, also on the leg into the harbour', ({ leg }) => {
  const [start, end] = [position(leg[0], leg[1]), position(leg[2], leg[3])];
  const { points = [] } = waysRoundLand(start, end)[0] ?? {};
  const line = points
    .slice(1)
    .flatMap((to, i) =>
      Array.from({ length: 100 }, (_, part) => placeOnLeg(points[i] as LatLng, to, part / 100)),
    );
  const isAtSea = ({ lat, lng }: LatLng) =>
    [start, end].every((harbour) => haversineNm(harbour.lat, harbour.lng, lat, lng) > 0.6);
  const offNm = line.slice(1).flatMap((to, i) => {
    const from = line[i] as LatLng;
    return isAtSea(from) ? clearanceNm(landMask(), from.lat, from.lng, to.lat, to.lng, 0.1) : [];
  });
  expect(Math.min(...offNm) * 1852).toBeGreaterThan(60);
});

test.each([
  { headland: 'Point Loma Light', at: [32.6651, -117.2427], leg: [32.71, -117.17, 33.5935, -117.88] },
  { headland: 'Point Loma Light', at: [32.6651, -117.2427], leg: [32.71, -117.17, 33.461, -117.694] },
  {
    headland: 'the point off Reedville',
    at: [37.8115, -76.281],
    leg: [37.8383, -76.2767, 36.8354, -76.2983],
  },
  { headland: 'Roman Rock', at: [-34.1813, 18.4601], leg: [-34.19, 18.44, -34.163, 18.859] },
  { headland: 'Angus Rock', at: [54.331, -5.5247], leg: [54.372, -5.55, 54.664, -5.67] },
] as const)('a way keeps off $headland, in and out of the harbour', ({ at, leg }) => {
  const [harbour, next] = [position(leg[0], leg[1]), position(leg[2], leg[3])];
  for (const ends of [
    [harbour, next],
    [next, harbour],
  ] as const) {
    const { points = [] } = waysRoundLand(...ends, { isDrawn: true })[0] ?? {};
    const offs = points
      .slice(1)
      .map((to, i) => Math.abs(offLegNm(position(at[0], at[1]), points[i] as LatLng, to)));
    expect(Math.min(...offs)).toBeGreaterThan(0.2);
  }
});

// Expected: no more turns than a navigator would draw on a chart.
test.each([
  { passage: 'Newport to Bermuda', leg: [41.485, -71.325, 32.38, -64.68], turns: 10 },
  { passage: 'Lorient to La Coruña', leg: [47.73, -3.35, 43.37, -8.39], turns: 7 },
  { passage: 'Brest to Camaret', leg: [48.38, -4.49, 48.28, -4.595], turns: 5 },
  { passage: 'Vigo to Cascais', leg: [42.24, -8.72, 38.69, -9.415], turns: 7 },
  { passage: 'Palma to Ajaccio', leg: [39.565, 2.635, 41.92, 8.74], turns: 8 },
  { passage: 'Falmouth to Brest', leg: [50.155, -5.06, 48.38, -4.49], turns: 7 },
] as const)(
  'a drawn route from $passage has $turns turns at most',
  ({ leg: [lat1, lng1, lat2, lng2], turns }) => {
    const [way] = waysRoundLand(position(lat1, lng1), position(lat2, lng2), { isDrawn: true });
    const points = way?.points ?? [];
    expect(points.length - 2).toBeLessThanOrEqual(turns);
    expect(points.slice(1).flatMap((to, i) => closedStretches(points[i] as LatLng, to))).toEqual([]);
  },
);

test.each([
  { place: 'the harbour of Brest, by its town’s position', leg: [48.35, -4.46, 48.4, -4.48], isOver: false },
  {
    place: 'Makronisos, from the side of the nearest water',
    leg: [37.7, 24.05, 37.7, 24.115],
    isOver: false,
  },
  { place: 'Makronisos, across the island', leg: [37.7, 24.2, 37.7, 24.115], isOver: true },
  { place: 'the inland town of Kéa', leg: [37.7, 24.2, 37.633, 24.35], isOver: true },
  { place: 'Marseille, by its town’s position', leg: [43.296, 5.34, 43.3, 5.4], isOver: false },
] as const)('a leg to $place crosses land: $isOver', ({ leg: [lat1, lng1, lat2, lng2], isOver }) => {
  expect(closedStretches(position(lat1, lng1), position(lat2, lng2)).length > 0).toBe(isOver);
  expect(closedStretches(position(lat2, lng2), position(lat1, lng1)).length > 0).toBe(isOver);
});

test('the line to a place inland ends at the nearest water', () => {
  const [way] = waysRoundLand(position(37.71, 24.06), position(37.633, 24.35), { isDrawn: true });
  const points = way ? pointsAfloat(way) : [];
  expect(way?.inlandNm[1]).toBeCloseTo(2.3, 1);
  expect(points.slice(1).flatMap((to, i) => closedStretches(points[i] as LatLng, to))).toEqual([]);
  expect(isLand(points.at(-1)?.lat ?? 0, points.at(-1)?.lng ?? 0)).toBe(false);
});

test('a leg along a canal doesn’t cross land, unlike one beside it', () => {
  expect(closedStretches(position(37.96, 22.93), position(37.9, 23.03))).toEqual([]);
  expect(closedStretches(position(31.32, 32.33), position(29.88, 32.56))).toEqual([]);
  expect(closedStretches(position(38.2, 22.3), position(37.5, 23))).not.toEqual([]);
  // Over Friedrichsort, beside the mouth of the Kiel Canal.
  expect(closedStretches(position(54.385, 10.195), position(54.425, 10.185))).not.toEqual([]);
});

test('a leg through a canal stays as it is, also from well off its mouths, but not through an area to keep out of', () => {
  const [from, to] = [position(37.97, 22.93), position(37.895, 23.04)];
  expect(waysRoundLand(from, to)).toMatchObject([{ points: [from, to] }]);
  const bridge = [position(37.92, 22.97), position(37.95, 22.97), position(37.94, 23)];
  expect(waysRoundLand(from, to, { keepOut: [bridge] })[0]?.distanceNm).toBeGreaterThan(200);
});

test.each([
  { passage: 'Piraeus to Patras', leg: [37.94, 23.63, 38.25, 21.73], canal: 'corinth', nm: 104 },
  {
    passage: 'Colón to Balboa, which no other way connects',
    leg: [9.35, -79.87, 8.96, -79.56],
    canal: 'panama',
    nm: 41,
  },
  { passage: 'Brest to Lorient', leg: [48.38, -4.49, 47.7, -3.35], canal: null, nm: 0 },
] as const)('the canal that shortens $passage: $canal', ({ leg: [lat1, lng1, lat2, lng2], canal, nm }) => {
  const [from, to] = [position(lat1, lng1), position(lat2, lng2)];
  const roundNm = waysRoundLand(from, to)[0]?.distanceNm ?? Number.POSITIVE_INFINITY;
  expect(wayByCanal(from, to, roundNm)).toEqual(canal && { canal, distanceNm: expect.closeTo(nm, -1) });
});

test('a leg that doesn’t cross land is returned as it is, also across 180°', () => {
  const ends = [position(-20, 179), position(-20, -178)];
  expect(waysRoundLand(position(-20, 179), position(-20, -178))).toMatchObject([
    { points: ends, inlandNm: [0, 0], ashoreNm: [0, 0] },
  ]);
});

test('a way doesn’t depend on what was searched before', () => {
  const [unused, used] = [0, 1].map(() => ({ mask: landAndDangers(), watersByCell: new Map(), pieces: 0 }));
  const [otranto, gallipoli] = [position(40.147, 18.497), position(40.056, 17.976)];
  waysRoundLand(position(40.65, 17.97), position(40.47, 17.2), {}, used);
  expect(waysRoundLand(otranto, gallipoli, {}, used)).toEqual(waysRoundLand(otranto, gallipoli, {}, unused));
});

test('a start at sea is not taken for a harbour when it lies on the border of two cells', () => {
  expect(waysRoundLand(position(48.2, -5), position(38.53, -28.63))[0]?.inlandNm[0]).toBe(0);
});

test('a search that exceeds its budget throws, instead of answering that there is no way', () => {
  const search = () =>
    waysRoundLand(position(37.94, 23.63), position(46.48, 30.75), { maxPlacesVisited: 1000 });
  expect(search).toThrow(GAVE_UP);
});

test.each([
  { passage: 'Sandhamn to Stockholm', leg: [59.25, 19, 59.3293, 18.0686] },
  { passage: 'Utö to Turku', leg: [59.75, 21.4, 60.4518, 22.2666] },
] as const)(
  '$passage is found among the islets as the way to a refuge',
  ({ leg: [lat1, lng1, lat2, lng2] }) => {
    const options = { maxPlacesVisited: REFUGE_PLACES, isDrawn: true };
    expect(waysRoundLand(position(lat1, lng1), position(lat2, lng2), options)).toHaveLength(1);
  },
);

test('the narrowest straits are open: Athens to Odessa goes through the Bosphorus', () => {
  const [way] = waysRoundLand(position(37.94, 23.63), position(46.48, 30.75));
  expect(way?.distanceNm).toBeLessThan(720);
  expect(way && legsAshore(way)).toEqual([]);
});

test('a way into Oranjestad keeps to the middle of its narrow entrance', () => {
  const [way] = waysRoundLand(position(11.65, -70.22), position(12.5092, -70.0086));
  const points = way?.points.slice(1, -1) ?? [];
  const offNm = points.slice(1).map((to, i) => {
    const from = points[i] as LatLng;
    return clearanceNm(landMask(), from.lat, from.lng, to.lat, to.lng, 0.1);
  });
  expect(Math.min(...offNm)).toBeGreaterThan(0.01);
});

test('with bothSides, the ways south and north of Mallorca are both returned', () => {
  const [south, ...otherWays] = waysRoundLand(position(38.9, 1.45), position(39.88, 4.3), {
    bothSides: true,
  });
  const north = otherWays.find(({ points }) => points.some(({ lat, lng }) => lat > 39.9 && lng < 3.3));
  expect(south?.points.every(({ lat, lng }) => lat < 39.9 || lng > 4)).toBe(true);
  expect(north && legsAshore(north)).toEqual([]);
});

test('a route enters polar seas only when it begins or ends there', () => {
  const latsTo = (from: LatLng, to: LatLng) =>
    waysRoundLand(from, to)[0]?.points.map(({ lat }) => Math.abs(lat)) ?? [];
  expect(Math.max(...latsTo(position(70, 20), position(74, 25)))).toBe(74);
  expect(Math.max(...latsTo(position(-54.9, -64), position(-38.5, 144)))).toBeLessThan(63);
});

test('Lisbon to Yokohama leads round the Cape of Good Hope, not into the ice of the Northwest Passage', () => {
  const [way] = waysRoundLand(position(38.68, -9.2), position(35.3, 139.7), { maxPlacesVisited: 200_000 });
  expect(way?.distanceNm).toBeGreaterThan(13_000);
  expect(way?.distanceNm).toBeLessThan(14_500);
});

test.each([
  {
    why: 'between the ends of a canal, as it would lead round a continent',
    from: position(9.4, -79.92),
    to: position(8.9, -79.52),
  },
  { why: 'from far inland', from: position(45, 3), to: position(43, -30) },
  { why: 'from a lake to the sea', from: position(47.6, 9.4), to: position(57.64, 18.28) },
  { why: 'from the Caspian Sea', from: position(42, 50.5), to: position(43, 31) },
])('no way is returned $why', ({ from, to }) => {
  expect(waysRoundLand(from, to)).toEqual([]);
});

describe('areas to keep out of', () => {
  const square = (south: number, west: number, north: number, east: number) => [
    position(south, west),
    position(north, west),
    position(north, east),
    position(south, east),
  ];
  test.each([
    {
      where: 'on the open sea',
      from: position(45, -20),
      to: position(45, -10),
      area: square(43, -17, 46, -14),
      nm: 443,
    },
    {
      where: 'across 180°',
      from: position(-25, 178),
      to: position(-25, -178),
      area: square(-27, 179.5, -24.5, 180.5),
      nm: 228.8,
    },
    { where: 'across the Strait of Messina', from: position(40.6, 14.2), to: position(37.4, 15.35), area: square(38.1, 15.4, 38.4, 15.9), nm: 387 }, // biome-ignore format: a row of the table
  ])('a route goes round an area $where', ({ from, to, area, nm }) => {
    const [way] = waysRoundLand(from, to, { keepOut: [area] });
    expect(way?.distanceNm).toBeGreaterThan(nm * 0.98);
    expect(way?.distanceNm).toBeLessThan(nm * 1.03);
    expect(way?.points.slice(1).some((end, i) => legTouches(area, way.points[i] as LatLng, end))).toBe(false);
  });

  test('there is no way from a start inside an area to keep out of', () => {
    expect(
      waysRoundLand(position(45, -15), position(45, -10), { keepOut: [square(43, -17, 46, -14)] }),
    ).toEqual([]);
  });
});
