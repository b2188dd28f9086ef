import * as v from 'valibot';
import { expect, test } from 'vitest';
import { faoAreaAt } from './faoAreas';
import {
  Checklist,
  joinSpecies,
  monthsOfOccurrences,
  Occurrences,
  taxonGroup,
  widenAtlasBox,
} from './species';

test.each([
  [70, 0, '18'],
  [-30, -170, '81'],
  [45, -8, '27'],
  [50, 100, undefined],
])('%s %s lies in FAO area %s', (lat, lng, code) => expect(faoAreaAt(lat, lng)?.code).toBe(code));

test.each([
  [{ class: 'Actinopteri' }, 'fish'],
  [{ class: 'Mammalia', phylum: 'Chordata' }, 'mammal'],
  [{ class: 'Insecta', phylum: 'Arthropoda' }, 'crustacean'],
  [{}, 'other'],
])('%o is a %s', (taxon, kind) => expect(taxonGroup(taxon)).toBe(kind));

test('only species count as species, and what was asked in two parts is one list', () => {
  const parse = (records: number) =>
    v.parse(Checklist, {
      results: [
        { scientificName: 'Scombridae', taxonID: 1, taxonRank: 'Family', records: 900 },
        { scientificName: 'Scomber scombrus', taxonID: 127023, taxonRank: 'Species', records },
        { scientificName: 'Delphinus delphis', taxonID: 137094, taxonRank: 'Species', records: 5 },
      ],
    }).species;
  expect(joinSpecies([parse(2), parse(9)]).map((one) => [one.scientificName, one.occurrenceCount])).toEqual([
    ['Scomber scombrus', 11],
    ['Delphinus delphis', 10],
  ]);
});

test('months come from dates that can be read, of spans the beginning', () => {
  const at = { decimalLatitude: 48, decimalLongitude: -5 };
  const { occurrences } = v.parse(Occurrences, {
    results: [
      { ...at, eventDate: '2019-07-14/2019-08-02' },
      { ...at, eventDate: 'summer' },
      { eventDate: '2019-01-01' },
    ],
  });
  expect(occurrences).toHaveLength(2);
  expect(monthsOfOccurrences(occurrences)?.[6]).toBe(1);
  expect(monthsOfOccurrences([])).toBeNull();
});

test('a wider area ends at the pole', () =>
  expect(widenAtlasBox({ south: 81, north: 85, west: 0, east: 4 }, 3)).toEqual({
    ...{ south: 77, north: 89, west: -4, east: 8 },
  }));
