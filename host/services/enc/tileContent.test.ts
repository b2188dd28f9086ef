import { expect, test } from 'vitest';
import { type Place, placesAt, type TileFeature, whatFits } from './tileContent';

test('a crowded tile keeps all land and depths, then the dangers; soundings go first', () => {
  const many = (count: number, one: (i: number) => TileFeature) =>
    Array.from({ length: count }, (_, i) => one(i));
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
  const kept = whatFits(
    [
      ...many(3000, (i) => point('SOUNDG', i)),
      ...many(3000, (i) => area({ _layer: 'DEPARE', DRVAL1: i % 7, FIDN: i }, i)),
      ...many(900, (i) => area({ _layer: 'LNDARE', FIDN: i }, i)),
      ...many(500, (i) => point('WRECKS', i)),
    ],
    9,
  );
  const parts = (layer: string) =>
    kept.filter(({ tags }) => tags._layer === layer).reduce((sum, { geometry }) => sum + geometry.length, 0);
  expect([parts('DEPARE'), parts('LNDARE'), parts('WRECKS')]).toEqual([3000, 900, 500]);
  expect(kept).toHaveLength(2000);
});

test('of depths and dangers that would cover one another the shallowest shows; closest in they all do', () => {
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
    place('SOUNDG', 40, 5),
    place('SOUNDG', 60, 4),
  ];
  expect(placesAt(12, places, 16).map(({ depth }) => depth)).toEqual([3, 4]);
  expect(placesAt(16, places, 16)).toHaveLength(4);
});
