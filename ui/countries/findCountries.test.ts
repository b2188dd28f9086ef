import { expect, test } from 'vitest';
import { entryDescription, searchByName } from '../core/searchByName';
import { findPlaces } from '../harbours/findPlaces';
import { loadTowns } from '../harbours/findTowns';
import { useUserPOIs } from '../harbours/own/useUserPOIs';
import { findCountries } from './findCountries';

const BREST = { lat: 48.38, lng: -4.49 };
const noDescription = { descriptionEn: '', descriptionFr: '' };
useUserPOIs
  .getState()
  .createPOI({ name: 'Anse Tranquille', lat: 48.3, lng: -4.5, type: 'anchorage', ...noDescription });
const findTowns = await loadTowns();
const allFinds = () => [...findCountries(), ...findPlaces(), ...findTowns()];

test.each([
  { typed: 'égypte', first: 'Egypt' },
  { typed: 'Açores', first: 'Azores' },
  { typed: 'azores', first: 'Azores' },
  { typed: 'etats unis', first: 'United States' },
  { typed: 'tahiti', first: 'French Polynesia' }, // Tahiti is its main island
  { typed: 'mindelo', first: 'Mindelo' },
  { typed: 'mindlo', first: 'Mindelo' },
  { typed: 'opua', first: 'Opua' },
  { typed: 'antigua', first: 'Antigua & Barbuda' },
  { typed: 'nevis', first: 'Charlestown' }, // the port of that island
  { typed: 'Lisbonne', first: 'Lisbon' },
  { typed: 'le pirée', first: 'Piraeus' },
  { typed: 'bora bora', first: 'Vaitape' }, // the port of that island
  { typed: 'anse tranq', first: 'Anse Tranquille' },
  { typed: 'coruna', first: 'A Coruña' },
  { typed: 'la coruna', first: 'A Coruña' },
  { typed: 'concarneau', first: 'Concarneau' },
  { typed: 'st malo', first: 'Saint-Malo' },
  { typed: 'hambourg', first: 'Hamburg' },
  { typed: 'newcastle', first: 'Newcastle upon Tyne' }, // before Newcastle in Ireland, which is nearer
])('"$typed" finds $first first', ({ typed, first }) => {
  expect(searchByName(allFinds(), typed, 8, BREST)[0]?.name).toBe(first);
});

test.each([
  { typed: 'bora', about: /^Bora Bora · / },
  { typed: 'vaitape', about: /^Port/ },
])('a search for "$typed" finds Vaitape and shows any other name that matched', ({ typed, about }) => {
  const [find] = searchByName(allFinds(), typed, 1, BREST);
  expect(find && entryDescription(find, typed)).toMatch(about);
});

test('a port of entry that is also a built-in harbour is found only once', () => {
  expect(
    searchByName([...findCountries(), ...findPlaces()], 'palmeira', 8, BREST).map((find) => find.about()),
  ).toEqual([expect.stringContaining('Cape Verde')]);
});
