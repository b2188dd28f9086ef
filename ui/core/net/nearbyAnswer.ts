import { longitudeDifference } from '../../../common/sphere';

/** A request for one position: where, and its other parameters. */
function readRequest(address: string) {
  const url = new URL(address);
  const position = ['latitude', 'longitude'].map((name) => url.searchParams.get(name) ?? '');
  if (!position.every((number) => /^-?\d+(\.\d+)?$/.test(number))) return null; // none, or several
  url.searchParams.delete('latitude');
  url.searchParams.delete('longitude');
  const [lat = 0, lng = 0] = position.map(Number);
  return { lat, lng, rest: url.href };
}

/**
 * The nearest of the stored requests that asks for the same of another position close by; else null. The distance is
 * in degrees of latitude and longitude together.
 */
export function nearbyAnswer(address: string, stored: readonly string[], aroundDeg: number): string | null {
  const wanted = readRequest(address);
  if (!wanted) return null;
  let nearest: string | null = null;
  let shortest = aroundDeg;
  for (const candidate of stored) {
    const other = readRequest(candidate);
    if (other?.rest !== wanted.rest) continue;
    const away = Math.abs(other.lat - wanted.lat) + Math.abs(longitudeDifference(wanted.lng, other.lng));
    // Exactly as far away is too far, also where 0.1 + 0.05 makes a little less than 0.15.
    if (away < shortest - 1e-9) [nearest, shortest] = [candidate, away];
  }
  return nearest;
}
