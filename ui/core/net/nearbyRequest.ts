import { longitudeDifference } from '../../../common/sphere';

/** Splits the URL of a forecast request into its position and the rest. Null unless it is for exactly one position. */
function readRequest(address: string) {
  const url = new URL(address);
  const position = ['latitude', 'longitude'].map((name) => url.searchParams.get(name) ?? '');
  if (!position.every((number) => /^-?\d+(\.\d+)?$/.test(number))) return null;
  url.searchParams.delete('latitude');
  url.searchParams.delete('longitude');
  const [lat = 0, lng = 0] = position.map(Number);
  return { lat, lng, urlWithoutPosition: url.href };
}

/**
 * Finds the stored request that differs from `address` only in its position, and is nearest to it. Null if none is
 * near enough: the differences in latitude and longitude must add up to less than `aroundDeg`.
 */
export function nearbyRequest(address: string, stored: readonly string[], aroundDeg: number): string | null {
  const wanted = readRequest(address);
  if (!wanted) return null;
  let nearest: string | null = null;
  let shortest = aroundDeg;
  for (const candidate of stored) {
    const request = readRequest(candidate);
    if (request?.urlWithoutPosition !== wanted.urlWithoutPosition) continue;
    const latDeg = Math.abs(request.lat - wanted.lat);
    const distanceDeg = latDeg + Math.abs(longitudeDifference(wanted.lng, request.lng));
    // The limit itself is excluded, also where a rounding error makes the distance a little shorter.
    if (distanceDeg < shortest - 1e-9) {
      nearest = candidate;
      shortest = distanceDeg;
    }
  }
  return nearest;
}
