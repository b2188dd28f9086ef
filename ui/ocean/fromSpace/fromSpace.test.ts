/*
 * Checks the calculations behind the satellite layers without any network: tile and pixel numbers,
 * the two response schemas, and the scales that turn values into text, colour and class. Small
 * literal inputs stand in for the service's responses, and several values lie exactly on a class
 * bound.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { textsIn } from '../../core/i18n/texts';
import { copernicusTileIndex, FeatureValue, NewestDay } from './copernicus';
import { anomalyText, chlorophyllText, geostrophicCurrent, productivityOf, sshAnomalyColor } from './scales';

test('a place maps to the tile and pixel of a web map, also with a longitude above 180°', () => {
  // At zoom 1 the world is 512 pixels wide, so its centre is pixel 256: tile 256 / 256 = 1, with
  // remainder 0 inside it.
  expect(copernicusTileIndex({ lat: 0, lng: 0 }, 1)).toEqual({ tileCol: 1, tileRow: 1, i: 0, j: 0 });
  // Just west of Greenwich.
  expect(copernicusTileIndex({ lat: 51.48, lng: 359.9 }, 10)).toMatchObject({ tileCol: 511, tileRow: 340 });
});

test('the newest day is read from the dimension "time" alone', () => {
  const dimension = (name: string, value: string) =>
    `<Dimension><ows:Identifier>${name}</ows:Identifier><Default>${value}</Default></Dimension>`;
  // The other dimension comes first and has a default too, so simply taking the first default
  // would fail here.
  const xml = dimension('elevation', '-0.5') + dimension('time', '2026-12-22T00:00:00Z');
  expect(v.parse(NewestDay, xml)).toBe('2026-12-22T00:00:00Z');
  // Without a time dimension the transform yields an empty string, which `Date.parse` cannot read,
  // so the schema's check rejects it.
  expect(v.is(NewestDay, dimension('elevation', '-0.5'))).toBe(false);
});

test('a place without a value gives null, and a response without any place is refused', () => {
  expect(v.parse(FeatureValue, { features: [{ properties: { value: null } }] })).toBeNull();
  expect(v.is(FeatureValue, { features: [] })).toBe(false);
});

test('anomalies, currents and chlorophyll are written with their colour, direction or class', () => {
  // Upper bounds of the height colours are inclusive: 0.05 still gets the middle colour, while
  // -0.05 belongs to the band below.
  expect([0.05, -0.05].map((metres) => [sshAnomalyColor(metres), anomalyText(metres)])).toEqual([
    ['#94a3b8', '+5.0 cm'],
    ['#3b82f6', '-5.0 cm'],
  ]);
  expect(geostrophicCurrent(0.2, -0.2)).toEqual({ speedKn: expect.closeTo(0.55, 2), towards: 135 });
  // Chlorophyll bounds are exclusive instead, so 1 already counts as productive. Values below 0.01
  // switch to exponent notation, as two decimals would show them as zero or nearly so.
  expect(
    [0.004, 0.25, 1, 12].map((value) => [chlorophyllText(value), textsIn('en')(productivityOf(value).label)]),
  ).toEqual([
    ['4.0e-3', 'Oligotrophic'],
    ['0.25', 'Low productivity'],
    ['1.0', 'Productive'],
    ['12.0', 'Bloom'],
  ]);
});
