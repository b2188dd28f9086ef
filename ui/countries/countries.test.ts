import { expect, test } from 'vitest';
import { countries as english } from '../../content/countries/en';
import { countries as french } from '../../content/countries/fr';
import { undoLast } from '../core/kit/undo';
import { buildClearanceChecklist, CLEARANCE_COUNTRIES } from './clearance';
import { countryName, countryOf, DESTINATIONS, guideFor, isStormMonth, localTimeOf } from './destinations';
import { isFromEarlierVisit, resetChecklist, toggleChecklistItem, useClearances } from './useClearances';

const WINTER = Date.UTC(2026, 11, 24);

test.each([
  { id: 'cape-verde-islands', name: 'Cap-Vert', buoyage: 'IALA A', time: 'UTC-1', currency: 'CVE' },
  { id: 'bermuda', name: 'Bermudes', buoyage: 'IALA B', time: 'UTC-4', currency: 'BMD' },
  { id: 'greenland', name: 'Groenland', buoyage: '', time: 'UTC-2', currency: 'DKK' },
  { id: 'samoa', name: 'Samoa', buoyage: 'IALA A', time: 'UTC+13', currency: 'WST' },
  { id: 'american-samoa', name: 'Samoa américaines', buoyage: '', time: 'UTC-11', currency: 'USD' },
  { id: 'french-polynesia', name: 'Polynésie française', buoyage: 'IALA A', time: 'UTC-10, UTC-9:30, UTC-9' },
  { id: 'galapagos-islands', name: 'Galápagos', buoyage: 'IALA B', time: 'UTC-6', currency: 'USD' },
  { id: 'bulgaria', name: 'Bulgarie', buoyage: 'IALA A', time: 'UTC+2', currency: 'EUR' },
])('the facts of $id', ({ id, name, time, ...facts }) => {
  const country = countryOf(id);
  expect(country).toMatchObject(facts);
  expect(country && [countryName(country, 'fr'), localTimeOf(country, WINTER)]).toEqual([name, time]);
});

test('storm seasons run across the new year, or through all of it', () => {
  const months = (id: string) => {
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

test('every guide text belongs to a country, and stands in both languages', () => {
  for (const chapter of ['introduction', 'formalities'] as const) {
    const ids = Object.keys(english[chapter]);
    expect(ids.filter((id) => !countryOf(id))).toEqual([]);
    expect(Object.keys(french[chapter]).sort()).toEqual(ids.sort());
  }
  const withoutFormalities = Object.keys(english.introduction).filter((id) => !english.formalities[id]);
  expect(withoutFormalities).toEqual([]);
});

test('the checklist asks for a permit where one is needed, and each tick has a key of its own', () => {
  const itemsOf = (id: string) => {
    const country = CLEARANCE_COUNTRIES.find((one) => one.id === id);
    return country ? buildClearanceChecklist(country).map((item) => item.id) : [];
  };
  expect(itemsOf('cape-verde-islands')).toHaveLength(13);
  expect(itemsOf('bahamas')).toHaveLength(14);
  expect(itemsOf('bahamas')).toContain('cust-permit');
  expect(new Set(itemsOf('bahamas')).size).toBe(14);
});

test('ticks of last year belong to an earlier visit', () => {
  expect(isFromEarlierVisit('2025-12-01T10:00:00.000Z', WINTER)).toBe(true);
  expect(isFromEarlierVisit('2026-12-20T10:00:00.000Z', WINTER)).toBe(false);
});

test('one more tick does not make the list of an earlier visit pass for a new one', () => {
  const today = Date.UTC(2026, 11, 24);
  const list = () => useClearances.getState().checklists.fiji;
  toggleChecklistItem('fiji', 'proc-vhf', today - 300 * 86_400_000);
  toggleChecklistItem('fiji', 'proc-q-flag', today);
  expect(list()).toEqual({ ticked: ['proc-vhf', 'proc-q-flag'], lastModified: '2026-02-27T00:00:00.000Z' });
  toggleChecklistItem('fiji', 'proc-vhf', today);
  toggleChecklistItem('fiji', 'proc-q-flag', today);
  toggleChecklistItem('fiji', 'proc-vhf', today);
  expect(list()).toEqual({ ticked: ['proc-vhf'], lastModified: '2026-12-24T00:00:00.000Z' });
});

test('ticks that come back after a reset leave those set since', () => {
  const now = Date.UTC(2026, 11, 24);
  toggleChecklistItem('tonga', 'proc-vhf', now);
  resetChecklist('tonga', ['', ''], now);
  toggleChecklistItem('tonga', 'proc-q-flag', now + 1);
  undoLast();
  expect(useClearances.getState().checklists.tonga?.ticked).toEqual(['proc-vhf', 'proc-q-flag']);
});

test('no country lists a port twice', () => {
  for (const { id, portsOfEntry } of DESTINATIONS)
    expect(new Set(portsOfEntry.map(({ name }) => name)).size, id).toBe(portsOfEntry.length);
});

test.each([
  { harbour: 'Horta', code: 'PT', lat: 38.53, lng: -28.62, guide: 'azores' },
  { harbour: 'Lisbon', code: 'PT', lat: 38.7, lng: -9.16, guide: 'portugal' },
  { harbour: 'Wreck Bay', code: 'EC', lat: -0.9, lng: -89.61, guide: 'galapagos-islands' },
  { harbour: 'Honolulu', code: 'US', lat: 21.3, lng: -157.87, guide: 'hawaii' },
  { harbour: 'Dubai', code: 'AE', lat: 25.25, lng: 55.27, guide: undefined },
])('$harbour leads to the guide $guide', ({ code, guide, ...at }) => {
  expect(guideFor(code, at)?.country.id).toBe(guide);
});

test('a harbour leads to the nearest port of entry of its country', () => {
  expect(guideFor('GR', { lat: 37.11, lng: 25.37 })).toMatchObject({
    port: { name: 'Mykonos' },
    isPortOfEntry: false,
  });
  expect(guideFor('IO', { lat: -5.3, lng: 72.2 })).toMatchObject({ port: null, isPortOfEntry: false });
});
