import { FeatureGroup, type LatLngExpression, type PolylineOptions, polyline } from 'leaflet';

const CASING = '#0a1628';

/** A line that stands out on every chart, because it lies on a dark one twice as wide. */
export function casedLine(
  path: LatLngExpression[],
  { weight = 4, opacity = 1, interactive = true, ...options }: PolylineOptions,
) {
  const both = { opacity, interactive };
  const casing = polyline(path, { color: CASING, weight: 2 * weight, ...both });
  return new FeatureGroup([casing, polyline(path, { weight, ...both, ...options })]);
}
