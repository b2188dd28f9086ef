import { expect, test } from 'vitest';
import { limitFeatures, type Place, placesAt, type TileFeature } from './tileContent';

// S-57 classes: SOUNDG is a sounding, DEPARE a depth area, LNDARE land, UWTROC a rock, OBSTRN an obstruction.
test('a crowded tile keeps all land, depth areas and dangers, and drops soundings', () => {
  const many = (count: number, create: (i: number) => TileFeature) =>
    Array.from({ length: count }, (_, i) => create(i));
  const point = (_layer: string, i: number): TileFeature => ({
    type: 1,
    tags: { _layer, FIDN: i },
    geometry: [[i, i]],
  });
  const area = (tags: TileFeature['tags'], i: number): TileFeature => ({
    type: 3,
    tags,
    geometry: [[[i, 0]]],
  });
  const keptFeatures = limitFeatures(
    [
      ...many(3000, (i) => point('SOUNDG', i)),
      ...many(3000, (i) => area({ _layer: 'DEPARE', DRVAL1: i % 7, FIDN: i }, i)),
      ...many(900, (i) => area({ _layer: 'LNDARE', FIDN: i }, i)),
      ...many(500, (i) => point('WRECKS', i)),
    ],
    9,
  );
  const parts = (layer: string) =>
    keptFeatures
      .filter(({ tags }) => tags._layer === layer)
      .reduce((sum, { geometry }) => sum + geometry.length, 0);
  expect([parts('DEPARE'), parts('LNDARE'), parts('WRECKS')]).toEqual([3000, 900, 500]);
  expect(keptFeatures).toHaveLength(2000); // the limit: soundings fill what is left
});

test('of overlapping soundings the shallowest is shown, and soundings never hide a danger', () => {
  const px = 1 / 256 / 2 ** 12;
  const place = (s57: string, x: number, depth: number): Place => ({
    x: 0.5 + x * px,
    y: 0.5,
    tags: { _layer: s57 },
    fromZoom: 8,
    depth,
  });
  const places = [
    place('SOUNDG', 0, 9),
    place('WRECKS', 10, 3),
    place('UWTROC', 13, 2),
    place('OBSTRN', 30, 6),
    place('SOUNDG', 40, 5),
    place('SOUNDG', 60, 4),
  ];
  const depthsAt = (zoom: number) => placesAt(zoom, places, 16).map(({ depth }) => depth);
  // `x` is in pixels at zoom 12. There the rock hides the wreck, and only the sounding of 4 m is far enough from the dangers.
  expect(depthsAt(12)).toEqual([2, 6, 4]);
  expect(depthsAt(13)).toEqual([2, 3, 6, 4, 5]);
  expect(depthsAt(16)).toHaveLength(6);
});

test('at low zooms a light keeps all its sectors', () => {
  const light = (x: number, COLOUR: string): Place => ({
    x,
    y: 0.5,
    tags: { _layer: 'LIGHTS', COLOUR },
    fromZoom: 8,
    depth: null,
  });
  const next = 0.5 + 2 / 256 / 2 ** 9;
  const drawnLights = placesAt(9, [light(0.5, 'red'), light(next, 'another'), light(0.5, 'white')], 16);
  expect(drawnLights.map(({ tags }) => tags.COLOUR)).toEqual(['red', 'white']);
});
