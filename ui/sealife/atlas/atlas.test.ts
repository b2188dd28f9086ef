/*
 * Checks the pure parts of the atlas without any network: finding a fishing area, sorting species
 * into kinds, parsing replies, joining lists and building the request for photos. Replies are
 * written by hand and run through the same valibot schemas that the program exports, so filtering
 * and renaming of fields are tested along with the parsing.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { faoAreaAt } from './faoAreas';
import { Photos, photosPath } from './photos';
import {
  Checklist,
  joinSpecies,
  monthsOfOccurrences,
  Occurrences,
  taxonGroup,
  widenAtlasBox,
} from './species';

// The two rows for Fiji lie on either side of 180° and must give the same area. The last point is
// inland and has none.
test.each([
  [70, 0, '18'],
  [-30, -170, '81'],
  [45, -8, '27'],
  [-18, 178, '71'], // Fiji
  [-18, -178, '71'],
  [50, 100, undefined],
])('%s %s lies in the FAO fishing area %s', (lat, lng, code) => expect(faoAreaAt(lat, lng)?.code).toBe(code));

// The class alone can decide, as for the fish. A class that has no kind of its own falls back on
// the phylum, and an empty taxon is "other".
test.each([
  [{ class: 'Actinopteri' }, 'fish'],
  [{ class: 'Mammalia', phylum: 'Chordata' }, 'mammal'],
  [{ class: 'Insecta', phylum: 'Arthropoda' }, 'crustacean'], // as all arthropods
  [{}, 'other'],
])('%o is a %s', (taxon, kind) => expect(taxonGroup(taxon)).toBe(kind));

// The family is dropped despite its 900 records. The others add up to 2 + 9 = 11 and 5 + 5 = 10.
test('only the species of a checklist are kept, and joining the lists of two areas adds up their records', () => {
  const parse = (records: number) =>
    v.parse(Checklist, {
      results: [
        { scientificName: 'Scombridae', taxonID: 1, taxonRank: 'Family', records: 900 },
        { scientificName: 'Scomber scombrus', taxonID: 127023, taxonRank: 'Species', records },
        { scientificName: 'Delphinus delphis', taxonID: 137094, taxonRank: 'Species', records: 5 },
      ],
    }).species;
  expect(
    joinSpecies([parse(2), parse(9)]).map((species) => [species.scientificName, species.occurrenceCount]),
  ).toEqual([
    ['Scomber scombrus', 11],
    ['Delphinus delphis', 10],
  ]);
});

// Five results give four occurrences, because the one without coordinates is dropped. Three of the
// four have no usable month but stay in the list, which leaves a single count at index 6, July.
test('records count for the month in which they begin, unless their date is too vague', () => {
  const place = { decimalLatitude: 48, decimalLongitude: -5 };
  const { occurrences } = v.parse(Occurrences, {
    results: [
      { ...place, eventDate: '2019-07-14/2019-08-02' },
      { ...place, eventDate: 'summer' },
      { ...place, eventDate: '2018' },
      { ...place, eventDate: '2018-01-01/2018-12-31' },
      { eventDate: '2019-01-01' },
    ],
  });
  expect(occurrences).toHaveLength(4);
  expect(monthsOfOccurrences(occurrences)).toEqual([0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0]);
  expect(monthsOfOccurrences([])).toBeNull();
});

// Each side is 4 degrees long and becomes 12, so the edges lie 6 degrees from the centre: 83 ± 6
// and 2 ± 6.
test('an area widened by a factor of 3 keeps its centre', () =>
  expect(widenAtlasBox({ south: 81, north: 85, west: 0, east: 4 }, 3)).toEqual({
    south: 77,
    north: 89,
    west: -4,
    east: 8,
  }));

// An eastern edge of 190 wraps to -170, but exactly 180 must stay, or the full circle from -180 to
// 180 would shrink to nothing. A box wider than 360 degrees is reduced to that full circle.
test.each([
  ['up to 180°', 140, 180, 140, 180],
  ['across 180°', 175, 190, 175, -170],
  ['all round the pole', -180, 180, -180, 180],
  ['a chart wider than the Earth', -250, 250, -180, 180],
])('the longitudes of a request for photos: %s', (_, west, east, from, to) => {
  const query = new URLSearchParams(
    photosPath('Orcinus orca', { south: 0, north: 9, west, east }).split('?')[1],
  );
  expect([query.get('swlng'), query.get('nelng')].map(Number)).toEqual([from, to]);
});

// Of three photos one survives: the relay address and the photo without a licence are dropped. The
// size in the address changes from square to large, and a missing uri becomes a null page.
test('photos have a licence, and none has the address of a device on board', () => {
  const photo = { url: 'https://photos.example.org/1/square.jpg', attribution: 'Ann', license_code: 'cc-by' };
  const relay = { ...photo, url: 'http://192.168.1.20/relay/1?turn=on' };
  const results = [{ uri: null, photos: [photo, relay, { ...photo, license_code: null }] }];
  expect(v.parse(Photos, { results }).photos).toEqual([
    { url: 'https://photos.example.org/1/large.jpg', credit: 'Ann', page: null },
  ]);
});
