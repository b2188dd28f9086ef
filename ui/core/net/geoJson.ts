import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';

const degrees = (limit: number) => v.pipe(v.number(), v.minValue(-limit), v.maxValue(limit));
/** Some services count longitudes from 0 to 360. */
const Position = v.pipe(
  v.looseTuple([degrees(360), degrees(90)]),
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

/** Schema of a GeoJSON feature. An unknown or invalid geometry becomes null; the feature's properties stay. */
export const GeoFeature = v.object({
  id: v.optional(v.union([v.string(), v.number()])),
  geometry: v.fallback(v.nullable(Shape), null),
  properties: v.record(v.string(), v.unknown()),
});
export type GeoFeature = v.InferOutput<typeof GeoFeature>;

/** Null if the feature isn't a single point. */
export const pointOf = ({ geometry }: GeoFeature): LatLng | null =>
  geometry?.type === 'Point' ? geometry.coordinates : null;

/** Empty if the feature isn't a line. */
export function linesOf({ geometry }: GeoFeature): LatLng[][] {
  if (geometry?.type === 'LineString') return [geometry.coordinates];
  return geometry?.type === 'MultiLineString' ? geometry.coordinates : [];
}

/** The rings of each polygon: its outline first, then its holes. */
export function polygonsOf({ geometry }: GeoFeature): LatLng[][][] {
  if (geometry?.type === 'Polygon') return [geometry.coordinates];
  return geometry?.type === 'MultiPolygon' ? geometry.coordinates : [];
}
