import { HOUR_MS } from '../../common/utcTime';
import { formatUpdatedAgo } from '../weather/times';
import type { RoutedRoute, RoutingNotice } from './isochroneResult';
import type { PassageWeather } from './passageWeather';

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
  if (source === 'climatology' && !gribLeftOut) notices.push({ text: 'climate' });
  if (fetchedAt !== null && Date.now() - fetchedAt > OLD_MS)
    notices.push({ text: 'oldForecast', values: { age: formatUpdatedAgo(fetchedAt) } });
  if (gribLeftOut) notices.push({ text: source === 'api' ? 'gribLeftOut' : 'gribLeftOutClim' });
  if (gaps > 0) notices.push({ text: 'gaps', values: { count: gaps } });
  if (!grid.series.waveHeight) notices.push({ text: 'noWaves' });
  return notices;
}

/** Tells when the forecast of the sea ends under way, before that of the wind. */
export function seaNotices({ grid }: PassageWeather, { points }: RoutedRoute): RoutingNotice[] {
  const { seaEndMs = Number.POSITIVE_INFINITY, timeRange, series } = grid;
  const [departure, arrival] = [points[0]?.time ?? 0, points.at(-1)?.time ?? 0];
  if (!series.waveHeight || seaEndMs >= Math.min(arrival, timeRange?.endMs ?? 0)) return [];
  const hours = Math.max(0, Math.floor((seaEndMs - departure) / HOUR_MS));
  return [{ text: 'seaEnds', values: { hours } }];
}
