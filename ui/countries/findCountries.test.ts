/*
 * Searches the combined entries of countries, ports of entry, harbours, the user's own places,
 * towns and capes, as seen from a position at Brest. The cases check which entry comes first for a
 * typed name, which text explains the match, and that one place isn't listed twice. The user's
 * place and the loaded towns are set up while the module loads, so both exist before a test
 * gathers the entries.
 */
import { expect, test } from 'vitest';
import { haversineNm } from '../../common/sphere';
import { entryDescription, hasSearchedName, searchByName } from '../core/searchByName';
import { findCapesAndIslands } from '../harbours/findCapesAndIslands';
import { findPlaces } from '../harbours/findPlaces';
import { loadTowns } from '../harbours/findTowns';
import { useUserPOIs } from '../harbours/own/useUserPOIs';
import { findCountries } from './findCountries';

const BREST = { lat: 48.38, lng: -4.49 };
const noDescription = { descriptionEn: '', descriptionFr: '' };
// Stored before the first call of `allFinds`, or the case "anse tranq" would have nothing to find.
useUserPOIs
  .getState()
  .createPOI({ name: 'Anse Tranquille', lat: 48.3, lng: -4.5, type: 'anchorage', ...noDescription });
/**
 * Loading gives a function, which `allFinds` then calls synchronously in each case.
 */
const findTowns = await loadTowns();
const allFinds = () => [...findCountries(), ...findPlaces(), ...findTowns(), ...findCapesAndIslands()];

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
  { typed: 'anvers', first: 'Antwerpen' },
  { typed: 'istamboul', first: 'Istanbul' },
  { typed: 'île d’elbe', first: 'Portoferraio' },
  { typed: 'georgetown bahamas', first: 'Elizabeth Harbour, George Town' },
  { typed: 'sein', first: 'Île de Sein' },
  { typed: 'cap horn', first: 'Cape Horn' },
  { typed: 'newcastle', first: 'Newcastle upon Tyne' }, // before Newcastle in Ireland, which is nearer
])('"$typed" finds $first first', ({ typed, first }) => {
  // An empty result gives undefined here, so the case fails on the comparison instead of throwing.
  expect(searchByName(allFinds(), typed, 8, BREST)[0]?.name).toBe(first);
});

// "bora" matches another name of the port, which must then lead the description. "vaitape" matches
// the shown name itself, so the description starts with the kind of place.
test.each([
  { typed: 'bora', about: /^Bora Bora · / },
  { typed: 'vaitape', about: /^Port/ },
])('a search for "$typed" finds Vaitape and shows any other name that matched', ({ typed, about }) => {
  const [find] = searchByName(allFinds(), typed, 1, BREST);
  expect(find && entryDescription(find, typed)).toMatch(about);
});

test.each([
  { typed: 'newport ri', about: 'Rhode Island' },
  { typed: 'galveston tx', about: 'United States' }, // the only one there, so its state isn't on board
  { typed: 'lavrion', about: 'Greece' }, // "Lávrio" today
  { typed: 'simonstown', about: 'South Africa' },
])('"$typed" is a name on board, of a place in $about', ({ typed, about }) => {
  const [find] = searchByName(allFinds(), typed, 1, BREST);
  expect(find?.about()).toContain(about);
  // The right country alone isn't enough: the typed text must also count as a name of the entry.
  expect(find && hasSearchedName(find, typed)).toBe(true);
});

test.each([
  { typed: 'palmeira', country: 'Cape Verde' }, // a port of entry and a built-in harbour
  { typed: 'palma', country: 'Spain' }, // moreover a marina and a town
  { typed: 'maó', country: 'Spain' },
  { typed: 'port-vendres', country: 'France' },
])('"$typed" is found only once in $country', ({ typed, country }) => {
  const finds = searchByName(allFinds(), typed, 8, BREST).filter(
    (find) => hasSearchedName(find, typed) && find.about().includes(country),
  );
  // Counts the finds within 2 NM of the first one, which is itself at distance 0. So 1 means no
  // duplicate, and an empty list fails with 0. A namesake farther away in the same country is
  // allowed.
  expect(
    finds.filter(({ lat, lng }) => haversineNm(lat, lng, finds[0]?.lat ?? 0, finds[0]?.lng ?? 0) < 2),
  ).toHaveLength(1);
});

test('towns of one name in a country are told apart by their state', () => {
  const places = searchByName(allFinds(), 'falmouth', 8, BREST).map((find) => find.about());
  // Other results and their order don't matter, as long as both states occur.
  expect(places).toEqual(expect.arrayContaining([expect.stringContaining('Massachusetts, United States')]));
  expect(places).toEqual(expect.arrayContaining([expect.stringContaining('Maine, United States')]));
});
