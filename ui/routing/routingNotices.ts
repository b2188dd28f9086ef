import { HOUR_MS } from '../../common/utcTime';
import { formatNumber } from '../core/i18n/format';
import { inBothLanguages, type Text, type Values } from '../core/i18n/texts';
import { formatUpdatedAgo } from '../core/i18n/times';
import { hasWindGaps } from '../weather/passage/lattice';
import { raceOn } from './departures/race';
import type { SafetyLimits } from './isochroneConfig';
import type { RoutedRoute, RoutingNotice } from './isochroneResult';
import type { PassageWeather } from './passageWeather';
import { weatherToCome } from './router/afterEnd';
import { conditionsIn, isTooRough } from './router/sailing';
import { isochrone as texts } from './texts';

/** What the service couldn't renew is told with its age. */
const OLD_MS = HOUR_MS;
/** Models run every six hours and take some: by then there is a newer file. */
const OLD_FILE_MS = 12 * HOUR_MS;

/** What the weather lacks that a passage is routed in. */
export function weatherNotices({ gribLeftOut, source, grid, fetchedAt }: PassageWeather): RoutingNotice[] {
  const notices: RoutingNotice[] = [];
  if (source === 'climatology' && !gribLeftOut) notices.push({ text: 'climate' });
  const isFile = source === 'grib';
  if (fetchedAt !== null && Date.now() - fetchedAt > (isFile ? OLD_FILE_MS : OLD_MS))
    notices.push({
      text: isFile ? 'oldFile' : 'oldForecast',
      values: { age: formatUpdatedAgo(fetchedAt) },
    });
  if (gribLeftOut) notices.push({ text: source === 'api' ? 'gribLeftOut' : 'gribLeftOutClim' });
  if (hasWindGaps(grid)) notices.push({ text: 'gaps' });
  if (grid.isBridged) notices.push({ text: 'bridged' });
  if (!grid.series.windGust && source !== 'climatology') notices.push({ text: 'noGusts' });
  if (!grid.series.waveHeight) notices.push({ text: 'noWaves' });
  return notices;
}

/** Tells where the sea is unknown though the weather knows it elsewhere: when its forecast ends under way, or in gaps. */
export function seaNotices(
  { grid }: PassageWeather,
  { points, seaUnknownHours = 0 }: RoutedRoute,
): RoutingNotice[] {
  const { seaEndMs = Number.POSITIVE_INFINITY, series } = grid;
  if (!series.waveHeight || seaUnknownHours === 0) return [];
  const [departure, arrival] = [points[0]?.time ?? 0, points.at(-1)?.time ?? 0];
  const hours = Math.max(0, Math.floor((seaEndMs - departure) / HOUR_MS));
  return seaEndMs < arrival
    ? [{ text: 'seaEnds', values: { hours } }]
    : [{ text: 'seaGaps', values: { hours: Math.ceil(seaUnknownHours) } }];
}

/** Tells of the bad weather that follows an arrival. */
export const arrivalNotices = ({ roughAfterHours: hours }: RoutedRoute): RoutingNotice[] =>
  hours === undefined ? [] : [{ text: 'roughAfter', values: { hours } }];

/** Tells of a strong stream with a sea running. */
export function raceNotices(route: RoutedRoute): RoutingNotice[] {
  const race = raceOn(route);
  return race ? [{ text: 'race', values: { ...race } }] : [];
}

/** Tells of the bad weather that comes over the end of a route that stops at sea. */
export function endNotices(
  { grid }: PassageWeather,
  { points }: RoutedRoute,
  limits: SafetyLimits,
): RoutingNotice[] {
  const end = points.at(-1);
  if (!end) return [];
  const toCome = weatherToCome(end, grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY, conditionsIn(grid));
  const first = toCome.find(({ at }) => isTooRough(at, limits));
  if (!first) return [];
  const windKn = Math.max(...toCome.map(({ at }) => at.wind.speed));
  return [{ text: 'roughEnd', values: { hours: first.hour, wind: Math.round(windKn) } }];
}

/** Why nobody gets away from the start: the weather at the departure itself, or what comes over it first. */
export function noStart(
  { grid }: PassageWeather,
  { points }: RoutedRoute,
  limits: SafetyLimits,
): [Text, Values?] {
  const [start] = points;
  if (!start) return [texts.noWindAtStart];
  const conditionsAt = conditionsIn(grid);
  const atOnce = [0, 0.5].flatMap((hour) => {
    const at = conditionsAt(start.lat, start.lng, start.time + hour * HOUR_MS);
    return at ? [{ hour, at }] : [];
  });
  const toCome = weatherToCome(start, grid.timeRange?.endMs ?? Number.POSITIVE_INFINITY, conditionsAt);
  const first = [...atOnce, ...toCome].find(({ at }) => isTooRough(at, limits));
  if (!first) return [texts.noWindAtStart];
  const {
    waves,
    wind: { speed, gust },
  } = first.at;
  const values = {
    hours: Math.ceil(first.hour),
    wind: Math.round(speed),
    gust: Math.round(gust ?? speed),
    wave: waves ? inBothLanguages((language) => formatNumber(waves.height, 1, language)) : '--',
  };
  if (first.hour === 0) return [values.gust > values.wind ? texts.noStartGusts : texts.noStart, values];
  return [values.gust > values.wind ? texts.roughSoonGusts : texts.roughSoon, values];
}
