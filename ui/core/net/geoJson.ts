import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';

const Position = v.pipe(
  v.looseTuple([v.number(), v.number()]),
  v.transform(([lng, lat]): LatLng => ({ lat, lng })),
);
const Path = v.array(Position);
const Shape = v.variant('type', [
  v.object({ type: v.literal('Point'), coordinates: Position }),
  v.object({ type: v.picklist(['MultiPoint', 'LineString']), coordinates: Path }),
  v.object({ type: v.literal('MultiLineString'), coordinates: v.array(Path) }),
  v.object({ type: v.literal('Polygon'), coordinates: v.array(Path) }),
  v.object({ type: v.literal('MultiPolygon'), coordinates: v.array(v.array(Path)) }),
]);

/** What web services send of a place. One of an unknown shape stays, without it. */
export const GeoFeature = v.object({
  id: v.optional(v.union([v.string(), v.number()])),
  geometry: v.fallback(v.nullable(Shape), null),
  properties: v.record(v.string(), v.unknown()),
});
export type GeoFeature = v.InferOutput<typeof GeoFeature>;

export const pointOf = ({ geometry }: GeoFeature): LatLng | null =>
  geometry?.type === 'Point' ? geometry.coordinates : null;

export function linesOf({ geometry }: GeoFeature): LatLng[][] {
  if (geometry?.type === 'LineString') return [geometry.coordinates];
  return geometry?.type === 'MultiLineString' ? geometry.coordinates : [];
}

/** Each with its outline first, then the holes in it. */
export function polygonsOf({ geometry }: GeoFeature): LatLng[][][] {
  if (geometry?.type === 'Polygon') return [geometry.coordinates];
  return geometry?.type === 'MultiPolygon' ? geometry.coordinates : [];
}
