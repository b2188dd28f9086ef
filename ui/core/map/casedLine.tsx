import { FeatureGroup, type LatLngExpression, type PolylineOptions, polyline } from 'leaflet';

const CASING = '#0a1628';

/** A Leaflet line on top of a dark one twice as wide, so that it stands out on every chart. */
export function casedLine(
  path: LatLngExpression[],
  { weight = 4, opacity = 1, interactive = true, ...options }: PolylineOptions,
) {
  const casing = polyline(path, { color: CASING, weight: 2 * weight, opacity, interactive });
  const line = polyline(path, { weight, opacity, interactive, ...options });
  return new FeatureGroup([casing, line]);
}
