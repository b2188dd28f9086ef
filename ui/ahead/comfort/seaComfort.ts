import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { meanDirection } from '../../core/net/forecastPoint';
import type { Shown } from '../../core/session/useShown';
import { oldestOf, type WeatherHere } from '../../weather/at/weatherAt';
import { type Comfort, comfortIndex, type SeaConditions } from '../../weather/seaState';

/** The comfort of the sea at a place, with the values it is based on. */
export interface ComfortAtPlace {
  rating: Comfort & { index: number };
  sea: SeaConditions;
  windKn: number;
  /** Fetch time of the oldest forecast it is based on. */
  fetchedAt: number | null;
}

const mean = (values: readonly (number | null | undefined)[]) => {
  const numbers = values.filter((value) => value != null);
  return numbers.length > 0 ? numbers.reduce((sum, value) => sum + value, 0) / numbers.length : null;
};
const meanOfDirections = (values: readonly (number | undefined)[]) =>
  meanDirection(values.filter((value) => value !== undefined));

/** Comfort at a place, averaged over the hour or the day shown. Null unless wind and waves are known for all of it. */
export function comfortAt(
  weatherAt: (place: LatLng, timeMs: number) => WeatherHere,
  place: LatLng,
  { at, span }: Pick<Shown, 'at' | 'span'>,
): ComfortAtPlace | null {
  const hours = Array.from({ length: span === 'day' ? 24 : 1 }, (_, i) => weatherAt(place, at + i * HOUR_MS));
  const winds = hours.flatMap(({ wind }) => wind?.value.speed ?? []);
  const seas = hours.flatMap(({ sea }) => sea?.value ?? []);
  if (winds.length < hours.length || seas.length < hours.length) return null;
  const sea: SeaConditions = {
    waveHeight: mean(seas.map(({ height }) => height)),
    wavePeriod: mean(seas.map(({ period }) => period)),
    swellHeight: mean(seas.map(({ swellHeight }) => swellHeight)),
    swellPeriod: mean(seas.map(({ swellPeriod }) => swellPeriod)),
    swellDirection: meanOfDirections(seas.map(({ swellDirection }) => swellDirection)),
    windWaveHeight: mean(seas.map(({ windWaveHeight }) => windWaveHeight)),
    windWaveDirection: meanOfDirections(seas.map(({ windWaveDirection }) => windWaveDirection)),
  };
  const windKn = mean(winds) as number;
  const fetchedAt = oldestOf(hours.flatMap(({ wind, sea }) => [wind, sea]));
  return { rating: comfortIndex(sea, windKn), sea, windKn, fetchedAt };
}
