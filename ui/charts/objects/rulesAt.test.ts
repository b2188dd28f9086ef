import { expect, test } from 'vitest';
import type { LatLngPair } from '../../../common/sphere';
import { shapeOf } from '../../core/map/places/outline';
import { type RegulatedPlace, rulesAt } from './rulesAt';

const square = (from: number, to: number): LatLngPair[] => [
  [from, from],
  [from, to],
  [to, to],
  [to, from],
  [from, from],
];

function area(s57: string, rings: LatLngPair[][], more: Partial<RegulatedPlace> = {}): RegulatedPlace {
  const position = { lat: 0, lng: 0 };
  const record = { id: s57, cell: 'XX5HARBR', lon: 0, s57, labelEn: s57, labelFr: s57, name: '', kind: s57 };
  return {
    ...record,
    ...position,
    geom: 'polygon',
    coords: [],
    shape: shapeOf({ ...position, area: rings }),
    ...more,
  } as RegulatedPlace;
}

test('the finest cell gives the rules at a place: bans first, then restrictions, cautions and nature reserves', () => {
  const aroundPlace = [square(0, 10)];
  const areas = [
    area('RESARE', aroundPlace, { category: ['nature reserve', 'réserve naturelle'] }), // restricted area
    area('CTNARE', aroundPlace), // caution area
    area('ACHARE', aroundPlace, { restrictions: [['fishing restricted', 'pêche réglementée']] }), // anchorage
    area('CBLARE', aroundPlace, { restrictions: [['anchoring prohibited', 'mouillage interdit']] }), // cable area
    area('CBLARE', aroundPlace, { restrictions: [['anchoring prohibited', 'mouillage interdit']] }), // another part of the same area
    // Left out: an area of a coarser cell, one with a hole at the place, and one elsewhere.
    area('FAIRWY', aroundPlace, { cell: 'XX3COAST' }),
    area('MIPARE', [square(0, 10), square(4, 6)]),
    area('DMPGRD', [square(20, 30)]),
  ];
  const cell = (name: string, scale: number) => {
    const coverage: [number, number][][][] = [[square(-40, 40)]];
    return { name, scale, date: '', agency: 'XX', coverage };
  };
  const cells = [cell('XX3COAST', 180_000), cell('XX5HARBR', 12_000)];
  expect(rulesAt(areas, cells, { lat: 5, lng: 5 }).map(({ s57 }) => s57)).toEqual([
    'CBLARE',
    'ACHARE',
    'CTNARE',
    'RESARE',
  ]);
});
