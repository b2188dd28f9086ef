/*
 * Checks how the French service's data become areas: first the category derived from a
 * designation, then the parsing of a whole response, including records that are dropped and a
 * response that is rejected.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { ProtectedAreas, protectedAreaCategory } from './protectedArea';

// Upper case and accents must not matter. "DO" counts only as a whole word next to N2000, and
// "Parc naturel régional" matches neither park test, so it falls through to `other`.
test.each([
  ['Parc naturel marin', 'pnm'],
  ['Zone spéciale de conservation (N2000, DHFF)', 'natura2000hab'],
  ['Zone de protection spéciale (N2000, DO)', 'natura2000ois'],
  ['Site Natura 2000, directive Oiseaux', 'natura2000ois'],
  ["Parc national (aire d'adhésion)", 'parcNational'],
  ['RÉSERVE NATURELLE NATIONALE', 'reserve'],
  ['Domaine du Conservatoire du littoral', 'conservatoire'],
  ['Arrêté de protection de biotope', 'biotope'],
  ['Parc naturel régional', 'other'],
])('"%s" has the category %s', (designation, category) => {
  expect(protectedAreaCategory(designation)).toBe(category);
});

/**
 * In GeoJSON order, longitude first. The parser swaps each pair, so the first corner gives lat 48
 * and lng -5.
 */
const ring = [
  [-5, 48],
  [-4, 48],
  [-4, 49],
  [-5, 48],
];
const feature = (properties: object) => ({ properties, geometry: { type: 'Polygon', coordinates: [ring] } });

test('an area is parsed with the newer and with the older field names', () => {
  const areas = v.parse(ProtectedAreas, {
    features: [
      feature({ 'identifiant amp': 7, mpa_oriname: 'Iroise', mpa_name: 'old', mpa_datebegin: '28/09/2007' }),
      feature({ mpa_id: 8, mpa_name: 'Sein', mpa_statusyr: 0, iucn_idiucn: 'Not Reported' }),
      { properties: {}, geometry: null },
    ],
  });
  // The lengths must match too, so this also proves that the record without a geometry is dropped
  // alone.
  expect(areas).toMatchObject([
    { id: '7', name: 'Iroise', year: 2007, lat: 48, lng: -5 },
    { id: '8', name: 'Sein', year: null, iucnCategory: null },
  ]);
});

test('a response without any area is rejected', () => {
  expect(v.is(ProtectedAreas, { features: [] })).toBe(false);
});
