/*
 * Tests the assembled catalogue and the functions that search, filter and sort it, along with the
 * parser of NOAA's index. Most tests run on the real entries, so adding or renaming a chart can
 * change the expected ids and counts. The expected order matters too: search results keep the
 * order of the catalogue.
 */
import * as v from 'valibot';
import { expect, test } from 'vitest';
import { NoaaPacks } from './noaaPacks';
import {
  CHART_CATALOGUE,
  chartsInBbox,
  chartsOf,
  searchChartCatalogue,
  sortCatalogCharts,
} from './searchChartCatalogue';

const ids = (charts: readonly { id: string }[]) => charts.map(({ id }) => id);

test('every chart has a unique id and, except for community charts, an address', () => {
  expect(new Set(ids(CHART_CATALOGUE)).size).toBe(CHART_CATALOGUE.length);
  const published = CHART_CATALOGUE.filter(({ source }) => source !== 'community');
  expect(published.filter(({ url }) => !/^https:/.test(url))).toEqual([]);
  expect([chartsOf('chartlocker').length, chartsOf('community').length]).toEqual([55, 31]);
});

test.each([
  ['Cape   COD', ['noaa-region-01', 'noaa-region-02', 'noaa-enc-ma']],
  ['rügen', ['bsh-baltic-east']],
  ['hamburg', ['bsh-elbe-weser', 'elwis-elbe']],
  // French for the Rhine.
  ['rhin', ['elwis-rhein', 'elwis-main', 'elwis-main-donau-kanal', 'elwis-mosel']],
])('the search for "%s" returns %j', (query, chartIds) => {
  expect(ids(searchChartCatalogue(query))).toEqual(chartIds);
});

test.each([
  [
    'only touches the charts of Maine at a corner',
    { west: -66.5, south: 45.5, east: -60, north: 50 },
    ['noaa-region-01', 'noaa-enc-all', 'noaa-enc-me'],
  ],
  [
    'crosses 180 degrees',
    { west: 174, south: -45, east: 184, north: -43 },
    ['linz-nz-south', 'linz-chatham'],
  ],
])('charts are found in a box that %s', (_, box, chartIds) => {
  // The second box ends at 184°, which is the same meridian as -176°. The Chatham Islands, at
  // -177.5 to -175.5, are therefore within it, although their numbers are far from 174.
  expect(ids(chartsInBbox(box))).toEqual(chartIds);
});

test('sorted by size, charts of unknown size come first', () => {
  const sizes = sortCatalogCharts(CHART_CATALOGUE, 'size').map(({ sizeMb = 0 }) => sizeMb);
  expect(sizes).toEqual([...sizes].sort((a, b) => a - b));
});

test('each region in NOAA’s index becomes one chart, whichever field names it; other values are ignored', () => {
  // The first record names the region twice, "03B" and "ncds_03b", which must give one chart. The
  // numbers have no letter after the digits, so they don't count as regions.
  const records = [
    { OBJECTID: 12, REGION: '03B', NAME: 'ncds_03b' },
    { TILE: 'ncds_10a.mbtiles', N: 21 },
    {},
  ];
  const charts = v.parse(NoaaPacks, { features: records.map((attributes) => ({ attributes })) });
  expect(charts.map(({ url }) => url.split('/').at(-1))).toEqual(['ncds_03b.mbtiles', 'ncds_10a.mbtiles']);
});
