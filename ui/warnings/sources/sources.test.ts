/*
 * Checks the parsers of the warning sources with small handwritten lists. Most tests call a parser
 * directly, with toMatchObject where only some of the fields matter. The tests for incomplete and
 * for very long lists go through the schemas in WARNING_SOURCES instead, because the rejection of
 * a list without warnings or without its end is in the schema and not in the parser.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { navWarningIssueTime } from '../inForce/navWarning';
import { WARNING_SOURCES } from './navWarningSources';
import { parseAdmiraltyHtml, parseKystverketHtml } from './pages';
import { PortugueseWarnings } from './portugal';
import { parseShomNavareaText, parseShomSecomXml } from './shom';

test('each warning of the British page is parsed with its own reference, date and text', () => {
  // The entities must be decoded: the expected description has plain spaces and an ampersand in
  // their place. The position is in degrees and minutes, so 50-12.5N is 50 + 12.5 / 60, about
  // 50.208.
  const wreck = `<tr><td>NAVAREA 1 230/26</td><td>081200 UTC Dec 26</td></tr><tr><td colspan="2">
    <pre class="warning-description">CHANNEL.&nbsp;WRECK 50-12.5N&#32;001-32.0W &amp; buoy</pre></td></tr>`;
  const light = `<tr><td>WZ 1024/26</td><td>071200 UTC Dec 26</td></tr><tr><td colspan="2">
    <pre class="warning-description">Light unlit</pre></td></tr>`;
  const [wreckWarning] = parseAdmiraltyHtml(`<table>${wreck}</table>`);
  // The same rows come second here and must give the same warning as alone. A date or text carried
  // over from the entry before would make the two differ.
  const [, secondWarning, ...others] = parseAdmiraltyHtml(`<table>${light}${wreck}</table>`);
  expect(secondWarning).toEqual(wreckWarning);
  expect(others).toEqual([]);
  // Months count from 0 in Date.UTC, so 11 is December: 081200 is the 8th at 12:00.
  expect(wreckWarning).toMatchObject({
    title: 'NAVAREA 1 230/26',
    description: 'CHANNEL. WRECK 50-12.5N 001-32.0W & buoy',
    severity: 'danger',
    issuedAt: Date.UTC(2026, 11, 8, 12),
    places: [{ lat: 50 + 12.5 / 60, lng: -(1 + 32 / 60) }],
  });
});

test('the warnings of the Norwegian page are parsed', () => {
  const table = (number: string, text: string) => `<table><tr><td>Number:</td><td>${number}</td></tr>
    <tr><td>Date:</td><td>081200 UTC Dec 26</td></tr><tr><td>Warning:</td><td>${text}</td></tr></table>`;
  // Both tables are within a cell of an outer table, so the names and values have to be found in
  // the inner cells.
  const page = `<table><tr><td>${table('88/26', 'Mine<br>71-20N 028-10E')}${table('87/26', 'No place')}</td></tr></table>`;
  expect(parseKystverketHtml(page)).toMatchObject([
    { title: '88/26', description: 'Mine\n71-20N 028-10E', severity: 'danger' },
    { title: '87/26', places: [], areas: [] },
  ]);
});

// "Password:" looks like a name on the Norwegian page, but is none of the three that its parser
// knows. The parsers only return an empty list here; it is the schema that makes this a failure.
test.each(['<html>Welcome to the marina</html>', '<table><tr><td>Password:</td><td></td></tr></table>', ''])(
  'a page without warnings gives none: %s',
  (page) => expect([...parseAdmiraltyHtml(page), ...parseKystverketHtml(page)]).toEqual([]),
);

test('an incomplete page is rejected, instead of returning a shorter list', () => {
  const page = `<html><table><tr><td>NAVAREA 1 230/26</td><td>081200 UTC Dec 26</td></tr>
    <tr><td><pre class="warning-description">Wreck</pre></td></tr></table></html>`;
  const schema = WARNING_SOURCES.find(({ id }) => id === 'admiralty')?.requests[0]?.schema;
  const isAccepted = (text: string) => schema && v.is(schema, text);
  // The cut removes only the closing tags and leaves the warning whole, so the missing end of the
  // page alone decides the second result.
  expect([isAccepted(page), isAccepted(page.replace('</table></html>', ''))]).toEqual([true, false]);
});

test('features with the same Portuguese warning number become one warning with several places', () => {
  // GeoJSON has the longitude first. The features have no id, so their key comes from the `anav`
  // field, which is the same for both.
  const part = (lng: number) => ({
    type: 'Feature',
    geometry: { type: 'Point', coordinates: [lng, 38] },
    properties: { anav: 'ANAV NR 412/26', title: 'TIRO' },
  });
  const [warning, ...others] = v.parse(PortugueseWarnings, { features: [part(-9), part(-10)] });
  expect(others).toEqual([]);
  expect(warning?.places).toEqual([
    { lat: 38, lng: -9 },
    { lat: 38, lng: -10 },
  ]);
});

test('a warning of the French bulletin has only a year, and is sorted as of 1 July', () => {
  // "IN FORCE" becomes a piece of its own when the bulletin is split, and is dropped because it
  // has no header with a number and year.
  const [warning, ...others] = parseShomNavareaText('IN FORCE\nNAVAREA II 123/2024\nWRECK 45-10N 003-20W');
  expect(others).toEqual([]);
  expect(warning).toMatchObject({ title: 'NAVAREA II 123/2024', issuedAt: null, messageNumber: '123/2024' });
  expect(warning && navWarningIssueTime(warning)).toBe(Date.UTC(2024, 6, 1));
});

test('in the French coastal lists three or more corners are an area, and a single position is a place', () => {
  // The prefixes are cut off, so `b:title` counts like `a:title`. Six numbers are three corners,
  // with the latitude first, unlike in GeoJSON.
  const xml = `<a:Set><a:member><a:id>1</a:id><a:title>Tirs</a:title><a:posList>48 -5 48 -4 47 -4</a:posList></a:member>
    <a:member><a:id>2</a:id><b:title>Feu</b:title><a:pos>48.3 -4.7</a:pos></a:member></a:Set>`;
  expect(parseShomSecomXml(xml, 'brest')).toMatchObject([
    {
      title: 'Tirs',
      places: [],
      areas: [
        [
          { lat: 48, lng: -5 },
          { lat: 48, lng: -4 },
          { lat: 47, lng: -4 },
        ],
      ],
    },
    { title: 'Feu', places: [{ lat: 48.3, lng: -4.7 }], areas: [] },
  ]);
});

// None of these lists contains a warning, so each must be rejected, and quickly. The nested
// elements fail at the depth limit, the text and the pages because no warning is found.
test.each([
  ['nested elements', 'shom-secom', '<member>'],
  ['many elements', 'shom-secom', '<member/>'],
  ['an endless cell', 'admiralty', '<td><'],
  ['unfinished scripts', 'admiralty', '<script>'],
  ['an endless cell', 'kystverket', '<'],
  ['unfinished warnings', 'shom-text', 'NAVAREA '],
])('a list with %s doesn’t freeze the window: %s', (_, id, piece) => {
  // With an unknown id there would be no schema and nothing would be thrown, so the test would
  // fail rather than pass unnoticed.
  const schema = WARNING_SOURCES.find((source) => source.id === id)?.requests[0]?.schema;
  // The closing html tag lets the pages through the check for a whole page, so that their parsers
  // really run. In the XML it matches no open element, which makes the list of many elements fail.
  const list = `<a><td>${piece.repeat(200_000 / piece.length)}</td></a></html>`;
  // Before it fails by the time limit, a slow reader takes minutes.
  expect(() => schema && v.parse(schema, list)).toThrow();
});
