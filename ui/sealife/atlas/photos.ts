import * as v from 'valibot';
import { type Box, foldLongitude } from '../../../common/sphere';
import { isPictureAddress } from '../../core/net/isPublicAddress';

export interface SpeciesPhoto {
  url: string;
  /** Author and licence. */
  credit: string;
  page: string | null;
}

/** A longer credit isn't one, and would take the page a second to draw. */
const MAX_CREDIT_LENGTH = 1000;

const webAddress = v.pipe(v.string(), v.regex(/^https?:\/\//));
const Observation = v.object({
  uri: v.fallback(v.nullable(webAddress), null),
  photos: v.array(
    v.object({
      url: v.fallback(v.nullable(v.pipe(v.string(), v.check(isPictureAddress))), null),
      attribution: v.fallback(v.nullable(v.pipe(v.string(), v.maxLength(MAX_CREDIT_LENGTH))), null),
      license_code: v.fallback(v.nullable(v.string()), null),
    }),
  ),
});

/** Reads a list of observations. Photos without a licence or an author are left out, as they may not be shown. */
export const Photos = v.pipe(
  v.object({ results: v.array(Observation) }),
  v.transform(({ results }) => ({
    photos: results.flatMap(({ uri, photos }) =>
      photos.flatMap(({ url, attribution, license_code }): SpeciesPhoto[] =>
        url && attribution && license_code
          ? [{ url: url.replace('/square.', '/large.'), credit: attribution, page: uri }]
          : [],
      ),
    ),
  })),
);

const PAGE_SIZE = 12;

/** The longitudes of a box from -180 to 180. Across 180° the east one is the smaller. */
function longitudesOf({ west, east }: Box): { west: number; east: number } {
  if (east - west >= 360) return { west: -180, east: 180 };
  return { west: foldLongitude(west), east: -foldLongitude(-east) }; // folds 180 to 180 and not to -180
}

/** Path of the request for photos of a species in an area. `Photos` is the schema of the response. */
export function photosPath(scientificName: string, box: Box): string {
  const { west, east } = longitudesOf(box);
  return (
    `/observations?taxon_name=${encodeURIComponent(scientificName)}&photos=true&photo_licensed=true&per_page=${PAGE_SIZE}` +
    '&order=desc&order_by=observed_on' +
    `&nelat=${box.north}&nelng=${east}&swlat=${box.south}&swlng=${west}`
  );
}
