import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { meanDirection } from '../../core/net/forecastPoint';
import type { Shown } from '../../core/session/useShown';
import { oldestOf, type WeatherHere } from '../../weather/at/weatherAt';
import { type Comfort, comfortIndex, type SeaOfDay } from '../../weather/seaState';

export interface ComfortHere {
  comfort: Comfort & { index: number };
  sea: SeaOfDay;
  windKn: number;
  /** When the oldest of the forecasts behind it came. */
  fetchedAt: number | null;
}

const mean = (values: readonly (number | null | undefined)[]) => {
  const known = values.filter((value) => value != null);
  return known.length > 0 ? known.reduce((sum, value) => sum + value, 0) / known.length : null;
};
const meanOfDirections = (values: readonly (number | undefined)[]) =>
  meanDirection(values.filter((value) => value !== undefined));

/** How the sea will feel at a place in the hour or on the day shown. Null unless wind and waves are both known. */
export function comfortAt(
  weatherAt: (at: LatLng, timeMs: number) => WeatherHere,
  place: LatLng,
  { at, span }: Pick<Shown, 'at' | 'span'>,
): ComfortHere | null {
  const hours = Array.from({ length: span === 'day' ? 24 : 1 }, (_, i) => weatherAt(place, at + i * HOUR_MS));
  const winds = hours.flatMap(({ wind }) => wind?.value.speed ?? []);
  const seas = hours.flatMap(({ sea }) => sea?.value ?? []);
  if (winds.length < hours.length || seas.length < hours.length) return null;
  const sea: SeaOfDay = {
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
  return { comfort: comfortIndex(sea, windKn), sea, windKn, fetchedAt };
}
