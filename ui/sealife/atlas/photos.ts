import * as v from 'valibot';
import { type Box, foldLongitude } from '../../../common/sphere';

export interface SpeciesPhoto {
  url: string;
  /** Its author, and what it may be used for. */
  credit: string;
  page: string | null;
}

const webAddress = v.pipe(v.string(), v.regex(/^https?:\/\//));
const Observation = v.object({
  uri: v.fallback(v.nullable(webAddress), null),
  photos: v.array(
    v.object({
      url: v.fallback(v.nullable(webAddress), null),
      attribution: v.fallback(v.nullable(v.string()), null),
      license_code: v.fallback(v.nullable(v.string()), null),
    }),
  ),
});

/** Pictures without a licence may not be shown, and none without its author. */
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

const MOST = 12;

/** All round the Earth, and from one side of 180° to the other. */
function sidesOf({ west, east }: Box): { west: number; east: number } {
  if (east - west >= 360) return { west: -180, east: 180 };
  return { west: foldLongitude(west), east: -foldLongitude(-east) }; // an area may end at 180, and begin at -180
}

export function photosPath(scientificName: string, box: Box): string {
  const { west, east } = sidesOf(box);
  return (
    `/observations?taxon_name=${encodeURIComponent(scientificName)}&photos=true&photo_licensed=true&per_page=${MOST}` +
    '&order=desc&order_by=observed_on' +
    `&nelat=${box.north}&nelng=${east}&swlat=${box.south}&swlng=${west}`
  );
}
