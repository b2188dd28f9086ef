import { maxBy } from '../../../common/maxBy';
import { haversineNm, type LatLng, offLegNm, pathLengthNm } from '../../../common/sphere';
import { guideFor } from '../../countries/destinations';
import { coastOf } from '../../harbours/browse/coasts';
import { SEASEEK_POIS } from '../../harbours/pilot/seaSeekPois';
import { harboursOf } from '../knowledge/findHarbours';
import type { Mention } from '../knowledge/mentionsIn';
import { areasNear, foldedWords, isAlsoWord, type NamedPlace } from '../knowledge/namedPlaces';
import { leadsThrough, milesOff, turnsPast } from '../knowledge/waters';
import type { AgentAppContext } from './agentContext';

/** A harbour within this share of a way's length from a waypoint is the one that is meant there, but not the next one on a short way. */
const NEAR_SHARE = 0.15;
const [MIN_NEAR_NM, MAX_NEAR_NM] = [5, 60];

/** The boat stops at a waypoint on the way only if it lies in the harbour. */
const STOP_NM = 2;

/** A way of this length crosses an ocean. */
const OCEAN_CROSSING_NM = 500;

/** Whether the boat is so far from a route that it can't be the one that she sails now. */
const isFarFrom = (way: readonly LatLng[], boat: LatLng) => milesOff(boat, way) > OCEAN_CROSSING_NM;

/** A way through a water passes within this distance of a harbour on it. */
const WATER_NM = { sea: MAX_NEAR_NM, strait: 25, bay: 25 };

const milesTo = (place: LatLng) => (end: LatLng) => haversineNm(place.lat, place.lng, end.lat, end.lng);

/** Whether an area, coast or country has a waypoint in it. */
function hasWaypoint({ areas, countries, coast }: NamedPlace, waypoint: LatLng): boolean {
  const harbour = maxBy(SEASEEK_POIS, (poi) => -milesTo(waypoint)(poi));
  if (!harbour) return false;
  if (coast)
    return (
      coastOf(harbour, harbour.country) === coast || areasNear([harbour]).some((area) => areas.includes(area))
    );
  return countries.includes(guideFor(harbour.country, harbour)?.country.id ?? '');
}

/** The ports that share the name of their region: who leaves for Cape Town doesn't mean any harbour around it. */
const portsNamed = ({ name, areas, coast }: NamedPlace): readonly LatLng[] =>
  coast || areas.length > 0
    ? SEASEEK_POIS.filter((poi) => foldedWords(poi.name).join(' ') === foldedWords(name).join(' '))
    : [];

type Route = AgentAppContext['activeRoute'];

/** Whether a waypoint or route has a name in it. */
const isNamed = (own: { name?: string | undefined } | null | undefined, name: string) =>
  foldedWords(own?.name ?? '')
    .join(' ')
    .includes(foldedWords(name).join(' '));

const isUnplaced = ({ isUnknown, position, course }: NamedPlace) => isUnknown && !position && !course;

/**
 * Whether a question names a place that may lie on the way or elsewhere: one that the program doesn't know, or a strait beside the way.
 * "The Bay" and "the Channel" are those on the way, unless the boat is far from it.
 */
export function mayBeElsewhere(mentions: readonly Mention[], route: Route, boat: LatLng | null): boolean {
  const way = route?.waypoints ?? [];
  const isFar = boat !== null && isFarFrom(way, boat);
  return mentions.some(({ place }) => {
    const isWord = isAlsoWord(foldedWords(place.name).join(' '));
    const isOurs = [route, ...way].some((own) => isNamed(own, place.name));
    return (
      (isUnplaced(place) && (isFar || !(isWord || isOurs))) ||
      (place.course !== undefined && turnsPast(way, place.course))
    );
  });
}

/**
 * Whether a way is the passage that a question means: it begins and ends at the places that the question names. The boat may have left
 * already, and leaves from where she is.
 */
export function isOnWay(mentions: readonly Mention[], route: Route, boat: LatLng | null): boolean {
  const way = route?.waypoints ?? [];
  const lengthNm = pathLengthNm(way);
  const nearNm = Math.min(MAX_NEAR_NM, Math.max(MIN_NEAR_NM, NEAR_SHARE * lengthNm));
  const [first, ...later] = way;
  const last = later.at(-1);
  const starts = [first, boat && !isFarFrom(way, boat) ? boat : null].flatMap((place) => place ?? []);
  const namesNoRole = mentions.length > 1 && mentions.every(({ role }) => role === null);
  return mentions.every((mention, i) => {
    const { place, role } = mention;
    const { name, position, isUnsure, isUnknown, oceans, isWide, water, course } = place;
    if (course?.reachNm && role === 'end') return last !== undefined && leadsThrough([last], course);
    if (course) return leadsThrough(way, course);
    if (water && !isUnknown)
      return (position ? [position] : harboursOf(place)).some((harbour) =>
        way.some((to, end) => Math.abs(offLegNm(harbour, way[end - 1] ?? to, to)) <= WATER_NM[water]),
      );
    if (oceans.length > 0 || isWide)
      return (
        lengthNm >= OCEAN_CROSSING_NM && (oceans.length > 0 || way.some((end) => hasWaypoint(place, end)))
      );
    if (isUnknown || isUnsure) {
      // Many harbours have a "Vieux-Port".
      const isWord = isAlsoWord(foldedWords(name).join(' ')) && role !== 'end';
      if (isWord) return true;
      const stops = way.flatMap((waypoint, stop) => (isNamed(waypoint, name) ? stop : []));
      // "Can we leave Sark?" isn't about the way there.
      if (stops.length > 0)
        return stops.some((stop) => (role === 'start' ? stop < way.length - 1 : role !== 'end' || stop > 0));
      if (isNamed(route, name) || isUnplaced(place)) return true;
    }
    // "Cowes Cherbourg tomorrow?"
    const meant = namesNoRole ? (i === 0 ? 'start' : i === mentions.length - 1 ? 'end' : null) : role;
    const ends = meant === 'start' ? starts : meant === 'end' ? later : [...starts, ...later];
    const ports = position ? [position] : role ? portsNamed(place) : [];
    if (!meant && ports.some((port) => milesOff(port, way) <= nearNm)) return true; // "Is Portland Bill rough tomorrow?"
    return ends.some((end) => {
      if (ports.length === 0) return hasWaypoint(place, end);
      const withinNm = starts.includes(end) || end === last ? nearNm : STOP_NM;
      return ports.some((port) => milesTo(port)(end) <= withinNm);
    });
  });
}
