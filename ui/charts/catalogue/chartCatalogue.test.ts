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

test('every chart has an id of its own and an address', () => {
  expect(new Set(ids(CHART_CATALOGUE)).size).toBe(CHART_CATALOGUE.length);
  const isShared = ({ source }: { source: string }) => source === 'community'; // nobody says where
  expect(CHART_CATALOGUE.filter((chart) => !isShared(chart) && !/^https:/.test(chart.url))).toEqual([]);
  expect([chartsOf('chartlocker').length, chartsOf('community').length]).toEqual([55, 31]);
});

test.each([
  ['Cape   COD', ['noaa-region-01', 'noaa-region-02', 'noaa-enc-ma']],
  ['rügen', ['bsh-baltic-east']],
  ['hamburg', ['bsh-elbe-weser', 'elwis-elbe']],
  ['rhin', ['elwis-rhein', 'elwis-main', 'elwis-main-donau-kanal', 'elwis-mosel']],
])('"%s" finds %j', (query, found) => {
  expect(ids(searchChartCatalogue(query))).toEqual(found);
});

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
])('a box that %s meets what lies there', (_, box, found) => {
  expect(ids(chartsInBbox(box))).toEqual(found);
});

test('charts of unknown size stand first by size', () => {
  const sizes = sortCatalogCharts(CHART_CATALOGUE, 'size').map(({ sizeMb = 0 }) => sizeMb);
  expect(sizes).toEqual([...sizes].sort((a, b) => a - b));
});

test('of NOAA’s index only what looks like a region becomes a chart', () => {
  const attributes = [
    { OBJECTID: 12, REGION: '03B', NAME: 'ncds_03b' },
    { TILE: 'ncds_10a.mbtiles', N: 21 },
    {},
  ];
  const charts = v.parse(NoaaPacks, { features: attributes.map((one) => ({ attributes: one })) });
  expect(charts.map(({ url }) => url.split('/').at(-1))).toEqual(['ncds_03b.mbtiles', 'ncds_10a.mbtiles']);
});
