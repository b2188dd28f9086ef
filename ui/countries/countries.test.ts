/*
 * Checks the country table, its texts and the pre-arrival checklist on the real data rather than
 * on samples, so an edit of the table can break a test although no code changed. One fixed moment
 * serves as the present wherever time counts. The tests on ticks go through the one checklist
 * store, and nothing here empties it between them. They use different countries, Fiji and Tonga,
 * so that the ticks of one can't upset the other.
 */
import { expect, test } from 'vitest';
import { countries as english } from '../../content/countries/en';
import { countries as french } from '../../content/countries/fr';
import { undoLast } from '../core/kit/undo';
import { buildClearanceChecklist, CLEARANCE_COUNTRIES } from './clearance';
import { countryName, countryOf, DESTINATIONS, guideFor, isStormMonth, utcOffsetsOf } from './destinations';
import { isFromEarlierVisit, resetChecklist, toggleChecklistItem, useClearances } from './useClearances';

/**
 * Months count from 0, so 11 is December. The expected offsets are those of the northern winter,
 * such as UTC+2 for Bulgaria and UTC-4 for Bermuda; a date in July would give others.
 */
const NOW = Date.UTC(2026, 11, 24);

test.each([
  { id: 'cape-verde-islands', name: 'Cap-Vert', buoyage: 'IALA A', time: 'UTC-1', currency: 'CVE' },
  { id: 'bermuda', name: 'Bermudes', buoyage: 'IALA B', time: 'UTC-4', currency: 'BMD' },
  { id: 'greenland', name: 'Groenland', buoyage: '', time: 'UTC-2', currency: 'DKK' },
  { id: 'samoa', name: 'Samoa', buoyage: 'IALA A', time: 'UTC+13', currency: 'WST' },
  { id: 'american-samoa', name: 'Samoa américaines', buoyage: '', time: 'UTC-11', currency: 'USD' },
  { id: 'french-polynesia', name: 'Polynésie française', buoyage: 'IALA A', time: 'UTC-10, UTC-9:30, UTC-9' },
  { id: 'galapagos-islands', name: 'Galápagos', buoyage: 'IALA B', time: 'UTC-6', currency: 'USD' },
  { id: 'bulgaria', name: 'Bulgarie', buoyage: 'IALA A', time: 'UTC+2', currency: 'EUR' },
])('facts, French name and local time of $id', ({ id, name, time, ...facts }) => {
  const country = countryOf(id);
  // Compares just the fields in the row: French Polynesia's has no currency, so none is checked.
  // An unknown id gives null and fails here.
  expect(country).toMatchObject(facts);
  expect(country && [countryName(country, 'fr'), utcOffsetsOf(country, NOW)]).toEqual([name, time]);
});

test('a storm season can run across the new year or last all year', () => {
  const months = (id: string) => {
    // Without a known season `storms` is null and passes through the `&&`, so Greece yields null
    // and not an empty list.
    const storms = countryOf(id)?.storms;
    return storms && [1, 6, 8, 10, 12].filter((month) => isStormMonth(storms, month));
  };
  expect(['fiji', 'bermuda', 'india', 'philippines', 'greece'].map(months)).toEqual([
    [1, 12],
    [6, 8, 10],
    [6, 10, 12],
    [1, 6, 8, 10, 12],
    null,
  ]);
});

test('every guide text belongs to a country, and exists in both languages', () => {
  for (const chapter of ['introduction', 'formalities'] as const) {
    const ids = Object.keys(english[chapter]);
    expect(ids.filter((id) => !countryOf(id))).toEqual([]);
    expect(Object.keys(french[chapter]).sort()).toEqual(ids.sort());
  }
  const withoutFormalities = Object.keys(english.introduction).filter((id) => !english.formalities[id]);
  expect(withoutFormalities).toEqual([]);
});

test('the checklist asks for a permit where one is needed, and no two items share an id', () => {
  const itemsOf = (id: string) => {
    const country = CLEARANCE_COUNTRIES.find((candidate) => candidate.id === id);
    return country ? buildClearanceChecklist(country).map((item) => item.id) : [];
  };
  // Six required papers, three procedures, two customs items and two for immigration make 13. The
  // cruising permit makes it 14 for the Bahamas.
  expect(itemsOf('cape-verde-islands')).toHaveLength(13);
  expect(itemsOf('bahamas')).toHaveLength(14);
  expect(itemsOf('bahamas')).toContain('cust-permit');
  expect(new Set(itemsOf('bahamas')).size).toBe(14);
});

test('ticks older than a month belong to an earlier visit', () => {
  expect(isFromEarlierVisit('2025-12-01T10:00:00.000Z', NOW)).toBe(true);
  expect(isFromEarlierVisit('2026-12-20T10:00:00.000Z', NOW)).toBe(false);
});

test('a new tick among those of an earlier visit does not refresh their date', () => {
  const list = () => useClearances.getState().checklists.fiji;
  toggleChecklistItem('fiji', 'proc-vhf', NOW - 300 * 86_400_000);
  toggleChecklistItem('fiji', 'proc-q-flag', NOW);
  expect(list()).toEqual({ ticked: ['proc-vhf', 'proc-q-flag'], lastModified: '2026-02-27T00:00:00.000Z' }); // 300 days ago
  // These two calls clear both ticks. The next one then starts from an empty list, which is why it
  // gets the new date while the second tick above kept the old one.
  toggleChecklistItem('fiji', 'proc-vhf', NOW);
  toggleChecklistItem('fiji', 'proc-q-flag', NOW);
  toggleChecklistItem('fiji', 'proc-vhf', NOW);
  expect(list()).toEqual({ ticked: ['proc-vhf'], lastModified: '2026-12-24T00:00:00.000Z' });
});

test('undoing a reset keeps the ticks set since', () => {
  toggleChecklistItem('tonga', 'proc-vhf', NOW);
  resetChecklist('tonga', ['', ''], NOW);
  toggleChecklistItem('tonga', 'proc-q-flag', NOW + 1);
  // The undo has to merge: putting back the list from before the reset would lose the Q flag
  // ticked since.
  undoLast();
  expect(useClearances.getState().checklists.tonga?.ticked).toEqual(['proc-vhf', 'proc-q-flag']);
});

test('no country lists a port twice', () => {
  // A port's name is part of its waypoint id in `addPortToRoute`, so a repeated name would give
  // two ports the same id. The second argument of `expect` names the country on failure.
  for (const { id, portsOfEntry } of DESTINATIONS)
    expect(new Set(portsOfEntry.map(({ name }) => name)).size, id).toBe(portsOfEntry.length);
});

test.each([
  { harbour: 'Horta', code: 'PT', lat: 38.53, lng: -28.62, guide: 'azores' },
  { harbour: 'Lisbon', code: 'PT', lat: 38.7, lng: -9.16, guide: 'portugal' },
  { harbour: 'Wreck Bay', code: 'EC', lat: -0.9, lng: -89.61, guide: 'galapagos-islands' },
  { harbour: 'Honolulu', code: 'US', lat: 21.3, lng: -157.87, guide: 'hawaii' },
  { harbour: 'Dubai', code: 'AE', lat: 25.25, lng: 55.27, guide: undefined },
])('the guide for $harbour: $guide', ({ code, guide, ...position }) => {
  expect(guideFor(code, position)?.country.id).toBe(guide);
});

test('a harbour leads to the nearest port of entry of its country', () => {
  // The nearest port is returned however far it is; `isPortOfEntry` is false because it lies more
  // than 3 nautical miles away.
  expect(guideFor('GR', { lat: 37.11, lng: 25.37 })).toMatchObject({
    port: { name: 'Mykonos' },
    isPortOfEntry: false,
  });
  expect(guideFor('IO', { lat: -5.3, lng: 72.2 })).toMatchObject({ port: null, isPortOfEntry: false }); // the Chagos Islands have none
});
