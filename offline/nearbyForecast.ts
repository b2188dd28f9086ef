import { longitudeDifference } from '../common/sphere';

/** Degrees of latitude and longitude together within which a forecast serves for a neighbour. */
const NEAR_DEG = 0.15;

/** A request for one position: where, and everything else that it asks for. */
function readRequest(address: string) {
  const url = new URL(address);
  const position = ['latitude', 'longitude'].map((name) => url.searchParams.get(name) ?? '');
  if (!position.every((number) => /^-?\d+(\.\d+)?$/.test(number))) return null; // none, or several
  url.searchParams.delete('latitude');
  url.searchParams.delete('longitude');
  const [lat = 0, lng = 0] = position.map(Number);
  return { lat, lng, rest: url.href };
}

/** Of the stored requests, the nearest that asks for the same of another position close by; else null. */
export function nearbyForecast(address: string, stored: readonly string[]): string | null {
  const wanted = readRequest(address);
  if (!wanted) return null;
  let nearest: string | null = null;
  let shortest = NEAR_DEG;
  for (const candidate of stored) {
    const other = readRequest(candidate);
    if (other?.rest !== wanted.rest) continue;
    const away = Math.abs(other.lat - wanted.lat) + Math.abs(longitudeDifference(wanted.lng, other.lng));
    // Exactly 0.15 away is too far, also where 0.1 + 0.05 makes a little less.
    if (away < shortest - 1e-9) [nearest, shortest] = [candidate, away];
  }
  return nearest;
}
