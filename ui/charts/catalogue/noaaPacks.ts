import * as v from 'valibot';
import { type Box, foldLongitude } from '../../../common/sphere';
import { service } from '../../core/net/services';
import type { ChartCatalogEntry } from './chartEntry';

/** What follows the address of NOAA's index, for the packs that cover some of a box. */
export function packsQuestion({ west, south, east, north }: Box): string {
  const first = foldLongitude(west);
  const last = Math.min(180, first + east - west); // the index knows nothing beyond 180 degrees
  return `?${new URLSearchParams({
    f: 'json',
    where: '1=1',
    geometry: [first, south, last, north].map((degrees) => degrees.toFixed(2)).join(),
    geometryType: 'esriGeometryEnvelope',
    inSR: '4326',
    spatialRel: 'esriSpatialRelIntersects',
    outFields: '*',
    returnGeometry: 'false',
  })}`;
}

/** Regions are called 01a to 31b. In which field that stands isn't documented. */
const REGION = /^(?:ncds_)?(\d\d[a-z])(?:\.mbtiles)?$/i;

const chartOf = (region: string): ChartCatalogEntry => ({
  id: `noaa-ncds-${region}`,
  name: `NOAA ${region}`,
  nameEn: `NOAA ${region}`,
  nameFr: `NOAA ${region}`,
  source: 'noaa',
  regionEn: 'United States',
  regionFr: 'États-Unis',
  description: 'Official charts as pictures, edition of May 2024',
  descriptionFr: 'Cartes officielles en images, édition de mai 2024',
  url: `${service('noaaPacks').url}/ncds_${region}.mbtiles`,
  tags: [],
  downloadMode: 'direct',
  license: 'free',
});

/** The packs that the index names; what doesn't look like a region is left out. */
export const NoaaPacks = v.pipe(
  v.object({ features: v.array(v.object({ attributes: v.record(v.string(), v.unknown()) })) }),
  v.transform(({ features }) => {
    const texts = features.flatMap(({ attributes }) => Object.values(attributes).map(String));
    const regions = texts.flatMap((text) => REGION.exec(text.trim())?.[1]?.toLowerCase() ?? []);
    return [...new Set(regions)].sort().map(chartOf);
  }),
);
