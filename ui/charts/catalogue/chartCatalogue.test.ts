/*
 * Checks the real catalogue, not sample entries, so a change to the chart tables can break the
 * expected ids and counts here. Only the test of NOAA's index uses made-up records.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import {
  CHART_CATALOGUE,
  chartsInBbox,
  chartsOf,
  searchChartCatalogue,
  sortCatalogCharts,
} from './chartCatalogue';
import { NoaaPacks } from './noaaPacks';

const ids = (charts: readonly { id: string }[]) => charts.map(({ id }) => id);

test('every chart has a unique id and an address', () => {
  expect(new Set(ids(CHART_CATALOGUE)).size).toBe(CHART_CATALOGUE.length);
  const published = CHART_CATALOGUE.filter(({ source }) => source !== 'community'); // these have no known address
  expect(published.filter(({ url }) => !/^https:/.test(url))).toEqual([]);
  // Adding or dropping a chart of these publishers means changing its count.
  expect([chartsOf('chartlocker').length, chartsOf('community').length]).toEqual([55, 31]);
});

// The first query mixes case and repeats spaces. Words match inside others: `rhin` finds the Main
// through the French "Du Rhin à Bamberg".
test.each([
  ['Cape   COD', ['noaa-region-01', 'noaa-region-02', 'noaa-enc-ma']],
  ['rügen', ['bsh-baltic-east']],
  ['hamburg', ['bsh-elbe-weser', 'elwis-elbe']],
  ['rhin', ['elwis-rhein', 'elwis-main', 'elwis-main-donau-kanal', 'elwis-mosel']],
])('the search for "%s" returns %j', (query, chartIds) => {
  expect(ids(searchChartCatalogue(query))).toEqual(chartIds);
});

// Across 180 degrees, east goes on counting: 184, not -176.
test.each([
  [
    'touches',
    { west: -66.5, south: 45.5, east: -60, north: 50 },
    ['noaa-region-01', 'noaa-enc-all', 'noaa-enc-me'],
  ],
  [
    'crosses 180 degrees',
    { west: 174, south: -45, east: 184, north: -43 },
    ['linz-nz-south', 'linz-chatham'],
  ],
])('a box that %s returns the charts that overlap it', (_, box, chartIds) => {
  expect(ids(chartsInBbox(box))).toEqual(chartIds);
});

test('sorted by size, charts of unknown size come first', () => {
  const sizes = sortCatalogCharts(CHART_CATALOGUE, 'size').map(({ sizeMb = 0 }) => sizeMb);
  // Sorts a copy, because `sort` works in place and would otherwise compare the list with itself.
  expect(sizes).toEqual([...sizes].sort((a, b) => a - b));
});

test('only the regions in NOAA’s index become charts', () => {
  const records = [
    { OBJECTID: 12, REGION: '03B', NAME: 'ncds_03b' },
    { TILE: 'ncds_10a.mbtiles', N: 21 },
    {},
  ];
  // The empty record yields no chart, so three records give two.
  const charts = v.parse(NoaaPacks, { features: records.map((attributes) => ({ attributes })) });
  expect(charts.map(({ url }) => url.split('/').at(-1))).toEqual(['ncds_03b.mbtiles', 'ncds_10a.mbtiles']);
});
