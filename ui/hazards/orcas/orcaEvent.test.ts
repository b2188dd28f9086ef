import * as v from 'valibot';
import { expect, test } from 'vitest';
import { mergeOrcaEvents, OrcaIncidents, OrcaNotices, timeInTitle, withKind } from './orcaEvent';

// Titles of Portuguese warnings to mariners. "Interação" is an encounter with a boat, "avistamento" a sighting.
test.each([
  ['ORCAS - INTERACAO EM 05AGO26 1410 UTC', Date.UTC(2026, 7, 5, 14, 10)],
  ['ORCAS - AVISTAMENTO EM 10SET26 AHS 2303 UTC', Date.UTC(2026, 8, 10, 23, 3)],
  ['ORCAS EM 31DEZ25', Date.UTC(2025, 11, 31)],
  ['ORCAS AVISTADAS', null],
])('the time in "%s"', (title, timeMs) => expect(timeInTitle(title)).toBe(timeMs));

const notice = (title: string, properties = {}, lng = -9.3) => ({
  id: 12,
  geometry: { type: 'Point', coordinates: [lng, 38.6] },
  properties: { title, subcategory: 'Animais Marinhos', ...properties },
});
const read = (...features: object[]) => v.parse(OrcaNotices, { features }).events;
const JULY = Date.UTC(2026, 6, 10);

test.each([
  {
    why: 'an interaction in its title, five days ago',
    title: 'ORCAS - INTERACAO EM 05JUL26 1410 UTC',
    kind: 'interactionNew',
  },
  {
    why: 'an interaction in its subcategory, eight days ago',
    title: 'ORCAS EM 02JUL26',
    properties: { subcategory: 'Animais Marinhos - Interação' },
    kind: 'interactionPast',
  },
  {
    why: 'a sighting six days ago',
    title: 'ORCAS - AVISTAMENTO EM 04JUL26 0000 UTC',
    kind: 'sightingNew',
  },
  { why: 'a sighting without a date', title: 'ORCAS', kind: 'sightingPast' },
  {
    why: 'a sighting in January that is valid until August',
    title: 'ORCAS EM 01JAN26',
    properties: { end_date: '2026-08-01T00:00:00Z' },
    kind: 'sightingNew',
  },
])('on 10 July, the kind of a notice of $why is $kind', ({ title, properties, kind }) => {
  expect(read(notice(title, properties)).map((event) => withKind(event, JULY).kind)).toEqual([kind]);
});

test('only the query of a link to the next page is used, not its host', () => {
  const links = [{ rel: 'next', href: 'http://elsewhere.test/items?f=json&offset=500' }];
  expect(v.parse(OrcaNotices, { features: [], links }).next).toBe('?f=json&offset=500');
});

test('an event in the warnings and in the list of the orca working group (GTOA) is shown once, unless the times differ by over an hour or one is missing', () => {
  const incidents = (datetime: string) =>
    v.parse(OrcaIncidents, { events: [{ type: 'Intera', lat: 38.607, lng: -9.3, datetime }, { lat: null }] })
      .events;
  const notices = read(notice('ORCAS EM 05JUL26 1410 UTC'));
  expect(mergeOrcaEvents(incidents('2026-07-05T14:50:00Z'), notices)).toMatchObject([
    { source: 'GTOA', isInteraction: true },
  ]);
  expect(mergeOrcaEvents(incidents('2026-07-05T16:10:00Z'), notices)).toHaveLength(2);
  expect(mergeOrcaEvents(incidents('2026-07-05T14:50:00Z'), read(notice('ORCAS')))).toHaveLength(2);
});
