import { maxBy } from '../../../common/maxBy';
import type { LatLng } from '../../../common/sphere';
import { hoursIn, type Moment } from '../../core/session/useShown';
import { oldestOf, type WeatherHere } from '../../weather/at/weatherAt';
import { comfortIndexOf } from '../../weather/comfort';
import { type Comfort, type SeaConditions, seaOf } from '../../weather/seaState';

/** The comfort of the sea at a place, with the values it is based on. */
export interface ComfortAtPlace {
  rating: Comfort & { index: number };
  sea: SeaConditions;
  windKn: number;
  /** Fetch time of the oldest forecast it is based on. */
  fetchedAt: number | null;
}

/** Comfort at a place in the hour shown, or in the worst that is left of the day. Null unless wind and waves are known for all of it. */
export function comfortAt(
  weatherAt: (place: LatLng, timeMs: number) => WeatherHere,
  place: LatLng,
  moment: Moment,
): ComfortAtPlace | null {
  const hours = hoursIn(moment).map((timeMs) => weatherAt(place, timeMs));
  const known = hours.flatMap(({ wind, sea }) => {
    const rating = comfortIndexOf({ wind, sea });
    return wind && sea && rating ? [{ rating, sea: seaOf(sea.value), windKn: wind.value.speed }] : [];
  });
  const worst = maxBy(known, ({ rating }) => -rating.index);
  if (!worst || known.length < hours.length) return null;
  return { ...worst, fetchedAt: oldestOf(hours.flatMap(({ wind, sea }) => [wind, sea])) };
}
