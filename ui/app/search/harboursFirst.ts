import { normalisedName } from '../../../common/normalisedName';
import { haversineNm } from '../../../common/sphere';
import type { SearchEntry } from '../../core/feature';
import { namesOf } from '../../core/searchByName';

/** A harbour within this distance of a port of entry with the same name is the same port. */
const SAME_PORT_NM = 10;

const isSamePlace = (a: SearchEntry, b: SearchEntry) =>
  haversineNm(a.lat, a.lng, b.lat, b.lng) <= SAME_PORT_NM &&
  namesOf(a).some((name) => namesOf(b).includes(name));

/**
 * Sorts search results for a sailor who was asked for a harbour: "Gibraltar" is then the port, not the country. First come the ports
 * of entry of a country with the typed name, then all places that a route can lead to. Countries, capes and
 * islands come last.
 */
export function harboursFirst(found: readonly SearchEntry[], text: string): SearchEntry[] {
  const typed = normalisedName(text);
  const isNamedSo = (entry: SearchEntry) => namesOf(entry).includes(typed);
  const harbours = found.filter(({ addToRoute }) => addToRoute);
  const ports = found
    .filter(isNamedSo)
    .flatMap((country) => country.ports ?? [])
    .sort((a, b) => Number(isNamedSo(b)) - Number(isNamedSo(a)))
    .map((port) => harbours.find((harbour) => isSamePlace(harbour, port)) ?? port);
  return [...new Set([...ports, ...harbours, ...found])];
}
