import { HOUR_MS } from '../../common/utcTime';
import type { Text, Values } from '../core/i18n/texts';
import { formatUpdatedAgo } from '../weather/times';
import type { RoutedRoute } from './isochroneResult';
import type { PassageWeather } from './passageWeather';
import { isochrone as texts } from './texts';

/** Something to know about a result; the view puts it into words. */
export interface RoutingNotice {
  text: Text;
  values?: Values;
}

/** What the service couldn't renew is told with its age. */
const OLD_MS = HOUR_MS;

/** What the weather lacks that a passage is routed in. */
export function weatherNotices({
  gribLeftOut,
  source,
  gaps,
  grid,
  fetchedAt,
}: PassageWeather): RoutingNotice[] {
  const notices: RoutingNotice[] = [];
  if (fetchedAt !== null && Date.now() - fetchedAt > OLD_MS)
    notices.push({ text: texts.oldForecast, values: { age: formatUpdatedAgo(fetchedAt) } });
  if (gribLeftOut) notices.push({ text: source === 'api' ? texts.gribLeftOut : texts.gribLeftOutClim });
  if (gaps > 0) notices.push({ text: texts.gaps, values: { count: gaps } });
  if (!grid.getWavesAt) notices.push({ text: texts.noWaves });
  return notices;
}

/** Tells when the forecast of the sea ends under way, before that of the wind. */
export function seaNotices({ grid }: PassageWeather, { points }: RoutedRoute): RoutingNotice[] {
  const { seaEndMs = Number.POSITIVE_INFINITY, timeRange, getWavesAt } = grid;
  const [departure, arrival] = [points[0]?.time ?? 0, points.at(-1)?.time ?? 0];
  if (!getWavesAt || seaEndMs >= Math.min(arrival, timeRange?.endMs ?? 0)) return [];
  const hours = Math.max(0, Math.floor((seaEndMs - departure) / HOUR_MS));
  return [{ text: texts.seaEnds, values: { hours } }];
}
