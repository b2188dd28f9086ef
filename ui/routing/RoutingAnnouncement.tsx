import { useState } from 'react';
import { formatDaysHours } from '../core/i18n/durations';
import { formatNumber } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { Announcement } from '../core/kit/Announcement';
import { isochrone as texts } from './texts';
import { useIsochroneRouting } from './useIsochroneRouting';

/** Announces to screen readers that a route was found, or why the search failed. A stored result isn't news. */
export function RoutingAnnouncement() {
  const t = useText();
  const { status, error, result } = useIsochroneRouting();
  const [hasSearched, setHasSearched] = useState(false);
  const isSearching = status === 'fetching_weather' || status === 'computing';
  if (isSearching && !hasSearched) setHasSearched(true);
  if (status === 'idle' && hasSearched) setHasSearched(false); // another route, whose result may be stored
  if (status === 'error' && error) return <Announcement>{t(error)}</Announcement>;
  if (status !== 'done' || !result || !hasSearched) return <Announcement>{''}</Announcement>;
  const { totalDistanceNm, totalTimeHours } = result.optimizedRoute;
  const values = { nm: formatNumber(totalDistanceNm, 0), time: formatDaysHours(totalTimeHours) };
  return <Announcement>{t(result.isPartialRoute ? texts.partialTitle : texts.found, values)}</Announcement>;
}
