import { haversineNm, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import type { TextLookup } from '../../core/i18n/texts';
import type { Order } from '../../core/kit/browsing';
import { browser as texts } from '../harbourTexts';

/** "150 m", "3.4 NM" */
export const distanceText = (nm: number, format: (value: number, decimals: number) => string) =>
  nm < 0.1 ? `${Math.round(nm * METRES_PER_NM)} m` : `${format(nm, 1)} NM`;

/** The nearest first, in miles. */
export function byDistance<T extends LatLng & object>(from: LatLng): Order<T>['compare'] {
  const milesTo = new Map<T, number>();
  const miles = (to: T) => {
    const known = milesTo.get(to) ?? haversineNm(from.lat, from.lng, to.lat, to.lng);
    milesTo.set(to, known);
    return known;
  };
  return (a, b) => miles(a) - miles(b);
}

/** What a language model has added something to comes first; none without any. */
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
const MOST_NEARBY = 8;

/** The nearest other places within half a day's sail. */
export const neighboursOf = <T extends LatLng & { id: string }>(place: T, places: readonly T[]): T[] =>
  places
    .filter(
      (other) =>
        other.id !== place.id && haversineNm(place.lat, place.lng, other.lat, other.lng) <= NEARBY_NM,
    )
    .sort(byDistance(place))
    .slice(0, MOST_NEARBY);
