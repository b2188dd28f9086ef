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

/**
 * Whether an empty chart means that no warning is in force there. `noSource` says that nobody tells of the waters in its
 * middle.
 */
export function coverageOf(view: Box, sources: readonly KnownSource[], noSource: string): AnswerState {
  const [lat, lng] = [(view.south + view.north) / 2, (view.west + view.east) / 2];
  const near = sources.filter(({ boxes }) => boxes.some((box) => touches(view, box)));
  const isCovered = near.some(({ boxes }) => boxes.some((box) => boxContains(box, lat, lng)));
  if (!isCovered) return { phase: 'nothing', reason: noSource };
  const news = near.map((source) => source.news);
  const failed = news.find(({ phase }) => phase === 'failed');
  if (failed?.phase === 'failed') return { phase: 'failed', reason: failed.reason };
  if (news.some(({ phase }) => phase === 'loading')) return { phase: 'loading' };
  const ready = news.flatMap((one) => (one.phase === 'ready' ? [one] : []));
  return {
    phase: 'ready',
    fetchedAt: Math.min(...ready.map(({ fetchedAt }) => fetchedAt)),
    isOld: ready.some(({ isOld }) => isOld),
  };
}

const STALE_DAYS = 7;

/** Days since a source's newest warning, once that is more than a week: it may have stopped. */
export function silentDays(warnings: readonly NavWarning[], now: number): number | null {
  const times = warnings.flatMap(({ issuedAt }) => issuedAt ?? []);
  const days = Math.floor((now - Math.max(...times)) / DAY_MS);
  return times.length > 0 && days > STALE_DAYS ? days : null;
}
