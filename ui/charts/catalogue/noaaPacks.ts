import * as v from 'valibot';
import { type Box, foldLongitude } from '../../../common/sphere';
import { service } from '../../core/net/services';
import type { ChartCatalogEntry } from './chartEntry';

/** Returns the query that asks NOAA's index for the chart packs that overlap a box. */
export function packsQuery({ west, south, east, north }: Box): string {
  const queryWest = foldLongitude(west);
  const queryEast = Math.min(180, queryWest + east - west); // the index has no longitudes beyond 180°
  return `?${new URLSearchParams({
    f: 'json',
    where: '1=1',
    geometry: [queryWest, south, queryEast, north].map((degrees) => degrees.toFixed(2)).join(),
    geometryType: 'esriGeometryEnvelope',
    inSR: '4326',
    spatialRel: 'esriSpatialRelIntersects',
    outFields: '*',
    returnGeometry: 'false',
  })}`;
}

/** The name of a region, from 01a to 31b. It isn't documented which field of the index has it, so all are searched. */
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

/** Validates the response of NOAA's index, and turns the regions in it into catalogue entries. */
export const NoaaPacks = v.pipe(
  v.object({ features: v.array(v.object({ attributes: v.record(v.string(), v.unknown()) })) }),
  v.transform(({ features }) => {
    const texts = features.flatMap(({ attributes }) => Object.values(attributes).map(String));
    const regions = texts.flatMap((text) => REGION.exec(text.trim())?.[1]?.toLowerCase() ?? []);
    return [...new Set(regions)].sort().map(chartOf);
  }),
);
