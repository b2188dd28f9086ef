import { type Box, boxContains, shiftsIntoView } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { AnswerState } from '../../core/net/answer';
import type { WarningSource } from '../sources/navWarningSources';
import type { NavWarning } from './navWarning';
import type { SourceNews } from './useNavWarnings';

export interface KnownSource extends Pick<WarningSource, 'boxes'> {
  news: SourceNews;
}

const touches = (view: Box, { south, west, north, east }: Box) =>
  south <= view.north && north >= view.south && shiftsIntoView(view, west, east).length > 0;

export interface CoverageWords {
  /** Nobody tells of these waters. */
  none: string;
  /** There are lists for some of them only. */
  partly: string;
}

/** The view without its rim: waters that only touch that are not what the sailor looks at. */
function withoutRim({ south, west, north, east }: Box): Box {
  const [high, wide] = [(north - south) / 4, (east - west) / 4];
  return { south: south + high, west: west + wide, north: north - high, east: east - wide };
}

/** Whether an empty chart means that no warning is in force there. What stands in its middle counts most. */
export function coverageOf(view: Box, sources: readonly KnownSource[], words: CoverageWords): AnswerState {
  const [lat, lng] = [(view.south + view.north) / 2, (view.west + view.east) / 2];
  const seen = withoutRim(view);
  const near = sources.filter(({ boxes }) => boxes.some((box) => touches(seen, box)));
  const middle = near.filter(({ boxes }) => boxes.some((box) => boxContains(box, lat, lng)));
  if (near.length === 0) return { phase: 'nothing', reason: words.none };
  const ready = middle.flatMap(({ news }) => (news.phase === 'ready' ? [news] : []));
  const failed = middle.flatMap(({ news }) => (news.phase === 'failed' ? [news] : []))[0];
  if (failed && ready.length === 0) return { phase: 'failed', reason: failed.reason };
  if (near.some(({ news }) => news.phase === 'loading')) return { phase: 'loading' };
  const fetchedAt = Math.min(...ready.map((news) => news.fetchedAt));
  if (ready.some(({ isOld }) => isOld)) return { phase: 'ready', fetchedAt, isOld: true };
  const isWhole = middle.length > 0 && near.every(({ news }) => news.phase === 'ready');
  return isWhole ? { phase: 'ready', fetchedAt, isOld: false } : { phase: 'nothing', reason: words.partly };
}

const STALE_DAYS = 7;

/** Days since a source's newest warning, once that is more than a week: it may have stopped. */
export function silentDays(warnings: readonly NavWarning[], now: number): number | null {
  const times = warnings.flatMap(({ issuedAt }) => issuedAt ?? []);
  const days = Math.floor((now - Math.max(...times)) / DAY_MS);
  return times.length > 0 && days > STALE_DAYS ? days : null;
}
