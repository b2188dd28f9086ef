/*
 * Checks the path of a regulation from a record of the file to a drawn zone: parsing its
 * activities, accepting or refusing the record, and choosing the kind by the filter.
 */
import { expect, test } from 'vitest';
import { parseRegulationActivities, parseRegulationZone, shownZones } from './regulationZone';

test('activities are parsed without duplicates, and unknown ones become OTHER', () => {
  expect(parseRegulationActivities('ANCHORING,FISHING,ANCHORING, KITES')).toEqual([
    'ANCHORING',
    'FISHING',
    'OTHER',
  ]);
  // Splitting an empty text gives one empty name, which is unknown, so the list is never empty.
  expect(parseRegulationActivities('')).toEqual(['OTHER']);
});

/**
 * Latitude first, as in the file, unlike GeoJSON.
 */
const ring = [
  [43, 6],
  [43, 7],
  [44, 7],
];
/**
 * Has no `geom`, which counts as a point.
 */
const record = { id: 'decree', title: 'Mouillage', activities: 'ANCHORING,FISHING', lat: 43, lon: 6 };

test.each([
  { why: 'a point', more: { geom: 'point' }, zone: { lat: 43, lng: 6, seasonalPeriod: '' } },
  { why: 'an area', more: { geom: 'polygon', coords: [ring] }, zone: { area: [ring], sea: 'Corse' } },
  { why: 'an area without its outline', more: { geom: 'polygon' }, zone: null },
  { why: 'a rule without a position', more: { lat: undefined }, zone: null },
])('the record of $why is parsed as $zone', ({ more, zone }) => {
  // The file has "/-/" where there is no period.
  const parsed = parseRegulationZone({ ...record, area: 'Corse', seasonalPeriod: '/-/', ...more }, 0);
  if (zone) expect(parsed).toMatchObject(zone);
  else expect(parsed).toBeNull();
});

test('a zone is drawn as the first of its activities that isn’t filtered out', () => {
  const zone = parseRegulationZone(record, 0);
  const kinds = (...visible: string[]) =>
    shownZones(zone ? [zone] : [], new Set(visible)).map(({ kind }) => kind);
  expect(kinds('FISHING')).toEqual(['FISHING']);
  // The order within the zone decides, not the order in the filter.
  expect(kinds('FISHING', 'ANCHORING')).toEqual(['ANCHORING']);
  expect(kinds('DIVING')).toEqual([]);
});
