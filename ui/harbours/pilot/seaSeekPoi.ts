import * as v from 'valibot';

/** The types of built-in places and of the sailor's own. */
export const POI_TYPES = ['port', 'marina', 'anchorage', 'diving', 'danger', 'poi'] as const;
export type PoiType = (typeof POI_TYPES)[number];

/** A place of the built-in pilot guide ("SeaSeek" in the code). The sailor's own places are stored in this form. */
export const SeaSeekPoi = v.object({
  id: v.string(),
  name: v.string(),
  lat: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  lng: v.pipe(v.number(), v.minValue(-180), v.maxValue(180)),
  /** The same position as "44°40.50′N" and "12°14.03′E". */
  latStr: v.string(),
  lngStr: v.string(),
  type: v.fallback(v.picklist(POI_TYPES), 'poi'),
  /** The name of its sea in French and in English, then that of its coast. For the sailor's own places "User" and "Custom POI". */
  breadcrumb: v.array(v.string()),
  /** Slug of the coast that the place is assigned to, one of `GUIDE_AREAS`. */
  sourceGuide: v.string(),
  sourceGuideName: v.string(),
  /** Name of the coast; "User" for the sailor's own places. */
  parentRegion: v.string(),
  descriptionFr: v.string(),
  descriptionEn: v.string(),
  /** Number in a guide's outline. Unused: always empty. */
  number: v.string(),
  /** Unused: always false. */
  isParentRegion: v.boolean(),
  /** Paths of pictures in the installation's own files. */
  images: v.array(v.string()),
  isUserCreated: v.optional(v.boolean()),
});
export type SeaSeekPoi = v.InferOutput<typeof SeaSeekPoi>;
