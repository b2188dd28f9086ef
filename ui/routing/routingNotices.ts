import { HOUR_MS } from '../../common/utcTime';
import { formatNumber } from '../core/i18n/format';
import { inBothLanguages, type Text, type Values } from '../core/i18n/texts';
import { formatUpdatedAgo } from '../core/i18n/times';
import { FORECAST_FRESH_MS } from '../core/net/forecastAge';
import { hasWindGaps } from '../weather/passage/lattice';
import { hasField } from '../weather/passage/weatherGrid';
import type { SafetyLimits } from './isochroneConfig';
import type { RoutedRoute, RoutingNotice } from './isochroneResult';
import type { PassageWeather } from './passageWeather';
import { conditionsIn, isTooRough } from './router/sailing';
import { weatherToCome } from './router/weatherAfterEnd';
import { isochrone as texts } from './texts';

/** Age from which the run of a GRIB file is reported as old: models run every six hours. */
const OLD_FILE_MS = 12 * HOUR_MS;

/** Notices about missing or old data in the weather of a routing run. */
export function weatherNotices(weather: PassageWeather): RoutingNotice[] {
  const { fileLeftOut, source, grid, fileAt, forecastAt } = weather;
  const notices: RoutingNotice[] = [];
  const tellIfOlder = (text: RoutingNotice['text'], madeAt: number | undefined, ageMs: number) => {
    if (madeAt !== undefined && Date.now() - madeAt > ageMs)
      notices.push({ text, values: { age: formatUpdatedAgo(madeAt) } });
  };
  if (source === 'climatology' && !fileLeftOut) notices.push({ text: 'climate' });
  tellIfOlder('oldFile', fileAt, OLD_FILE_MS);
  tellIfOlder('oldForecast', forecastAt, FORECAST_FRESH_MS); // the service would have delivered a newer one
  if (fileLeftOut) notices.push({ text: source === 'climatology' ? 'gribLeftOutClim' : fileLeftOut });
  if (hasWindGaps(grid)) notices.push({ text: 'gaps' });
  if (grid.isBridged) notices.push({ text: 'bridged' });
  if (!hasField(grid, 'windGust') && source !== 'climatology') notices.push({ text: 'noGusts' });
  if (!hasField(grid, 'waveHeight')) notices.push({ text: 'noWaves' });
  return notices;
}

/** A notice if the waves are unknown on a part of the way, because their forecast ends earlier or has gaps. */
export function seaNotices(
  { grid }: PassageWeather,
  { points, seaUnknownHours = 0 }: RoutedRoute,
): RoutingNotice[] {
  const { seaEndMs = Number.POSITIVE_INFINITY } = grid;
  if (!hasField(grid, 'waveHeight') || seaUnknownHours === 0) return [];
  const [departure, arrival] = [points[0]?.time ?? 0, points.at(-1)?.time ?? 0];
  const hours = Math.max(0, Math.floor((seaEndMs - departure) / HOUR_MS));
  return seaEndMs < arrival
    ? [{ text: 'seaEnds', values: { hours } }]
    : [{ text: 'seaGaps', values: { hours: Math.ceil(seaUnknownHours) } }];
}

/** A notice on bad weather soon after the arrival. */
export const arrivalNotices = ({ roughAfterHours: hours }: RoutedRoute): RoutingNotice[] =>
  hours === undefined ? [] : [{ text: 'roughAfter', values: { hours } }];

/** A notice on a tidal race. */
export const raceNotices = ({ dangers }: RoutedRoute): RoutingNotice[] =>
  dangers?.race ? [{ text: 'race', values: dangers.race }] : [];

/** For a route that ends at sea: a notice on the bad weather that will reach the boat there. */
export function endNotices(
  { grid }: PassageWeather,
  { points }: RoutedRoute,
  limits: SafetyLimits,
): RoutingNotice[] {
  const end = points.at(-1);
  if (!end) return [];
  const conditionsToCome = weatherToCome(
    end,
    grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY,
    conditionsIn(grid),
  );
  const first = conditionsToCome.find(({ conditions }) => isTooRough(conditions, limits));
  if (!first) return [];
  const windKn = Math.max(...conditionsToCome.map(({ conditions }) => conditions.wind.speed));
  return [{ text: 'roughEnd', values: { hours: first.hour, wind: Math.round(windKn) } }];
}

/** Explains why the boat can't leave: the first bad weather at or after the departure, or an unknown wind. */
export function whyNoStart(
  { grid }: PassageWeather,
  { points }: RoutedRoute,
  limits: SafetyLimits,
): [Text, Values?] {
  const [start] = points;
  if (!start) return [texts.noWindAtStart];
  const conditionsAt = conditionsIn(grid);
  const conditionsAtDeparture = [0, 0.5].flatMap((hour) => {
    const conditions = conditionsAt(start.lat, start.lng, start.time + hour * HOUR_MS);
    return conditions ? [{ hour, conditions }] : [];
  });
  const conditionsToCome = weatherToCome(
    start,
    grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY,
    conditionsAt,
  );
  const first = [...conditionsAtDeparture, ...conditionsToCome].find(({ conditions }) =>
    isTooRough(conditions, limits),
  );
  if (!first) return [texts.noWindAtStart];
  const {
    waves,
    wind: { speed, gust },
  } = first.conditions;
  const values = {
    hours: Math.ceil(first.hour),
    wind: Math.round(speed),
    gust: Math.round(gust ?? speed),
    wave: waves ? inBothLanguages((language) => formatNumber(waves.height, 1, language)) : '--',
  };
  if (first.hour === 0) return [values.gust > values.wind ? texts.noStartGusts : texts.noStart, values];
  return [values.gust > values.wind ? texts.roughSoonGusts : texts.roughSoon, values];
}
