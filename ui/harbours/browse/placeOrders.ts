import { haversineNm, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import type { TextLookup } from '../../core/i18n/texts';
import type { Order } from '../../core/kit/browsing';
import { browser as texts } from '../harbourTexts';

/** Formats a distance: "150 m", "3.4 NM". */
export const distanceText = (nm: number, format: (value: number, decimals: number) => string) =>
  nm < 0.1 ? `${Math.round(nm * METRES_PER_NM)} m` : `${format(nm, 1)} NM`;

/** Compares places by their distance from a position, the nearest first. */
export function byDistance<T extends LatLng & object>(from: LatLng): Order<T>['compare'] {
  const cachedNm = new Map<T, number>();
  const distanceNm = (place: T) => {
    const nm = cachedNm.get(place) ?? haversineNm(from.lat, from.lng, place.lat, place.lng);
    cachedNm.set(place, nm);
    return nm;
  };
  return (a, b) => distanceNm(a) - distanceNm(b);
}

/** Returns the sort order that puts places with an AI text first; an empty list if no place has such a text. */
export function enrichedOrder<T extends { id: string }>(
  augmentations: Readonly<Record<string, string>>,
  byName: Order<T>['compare'],
  t: TextLookup,
): Order<T>[] {
  if (Object.keys(augmentations).length === 0) return [];
  const isEnriched = ({ id }: T) => id in augmentations;
  return [
    {
      id: 'enriched',
      label: t(texts.ai),
      compare: (a, b) => Number(isEnriched(b)) - Number(isEnriched(a)) || byName(a, b),
      group: (place) => t(isEnriched(place) ? texts.enriched : texts.notEnriched),
    },
  ];
}

const NEARBY_NM = 30;
const MAX_NEARBY = 8;

/** The nearest other places within 30 miles, half a day's sail. */
export const neighboursOf = <T extends LatLng & { id: string }>(
  place: LatLng & { id: string },
  places: readonly T[],
): T[] =>
  places
    .filter(({ id, lat, lng }) => id !== place.id && haversineNm(place.lat, place.lng, lat, lng) <= NEARBY_NM)
    .sort(byDistance<T>(place))
    .slice(0, MAX_NEARBY);
