import { type Box, boxContains, shiftsIntoView } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { AnswerState } from '../../core/net/answer';
import type { WarningSource } from '../sources/navWarningSources';
import type { NavWarning } from './navWarning';
import type { SourceList } from './useNavWarnings';

/** A source's waters and the list that was loaded from it. */
export interface SourceInView extends Pick<WarningSource, 'boxes'> {
  list: SourceList;
}

const overlaps = (view: Box, { south, west, north, east }: Box) =>
  south <= view.north && north >= view.south && shiftsIntoView(view, west, east).length > 0;

/** Texts that say why an empty chart doesn't mean a clear sea. */
export interface CoverageReasons {
  /** No source covers the waters in view. */
  none: string;
  /** The lists cover only a part of these waters. */
  partly: string;
}

/** The view without a quarter on each side: waters that reach only into this margin don't count as in view. */
function withoutMargin({ south, west, north, east }: Box): Box {
  const marginLat = (north - south) / 4;
  const marginLng = (east - west) / 4;
  return {
    south: south + marginLat,
    west: west + marginLng,
    north: north - marginLat,
    east: east - marginLng,
  };
}

/**
 * The load state of the warnings for the waters in view. An empty chart means that no warning is in force only if this is
 * "ready" and not old: then a source covers the view's centre, and the lists of all sources in view are loaded. A failure
 * or the age of a list is reported only for the sources that cover the centre.
 */
export function coverageOf(
  view: Box,
  sources: readonly SourceInView[],
  reasons: CoverageReasons,
): AnswerState {
  const lat = (view.south + view.north) / 2;
  const lng = (view.west + view.east) / 2;
  const inner = withoutMargin(view);
  const visibleSources = sources.filter(({ boxes }) => boxes.some((box) => overlaps(inner, box)));
  const centreSources = visibleSources.filter(({ boxes }) => boxes.some((box) => boxContains(box, lat, lng)));
  if (visibleSources.length === 0) return { phase: 'nothing', reason: reasons.none };
  const ready = centreSources.flatMap(({ list }) => (list.phase === 'ready' ? [list] : []));
  const failed = centreSources.flatMap(({ list }) => (list.phase === 'failed' ? [list] : []))[0];
  if (failed && ready.length === 0) return { phase: 'failed', reason: failed.reason };
  if (visibleSources.some(({ list }) => list.phase === 'loading')) return { phase: 'loading' };
  const fetchedAt = Math.min(...ready.map((list) => list.fetchedAt));
  if (ready.some(({ isOld }) => isOld)) return { phase: 'ready', fetchedAt, isOld: true };
  const isFullyCovered =
    centreSources.length > 0 && visibleSources.every(({ list }) => list.phase === 'ready');
  return isFullyCovered
    ? { phase: 'ready', fetchedAt, isOld: false }
    : { phase: 'nothing', reason: reasons.partly };
}

const STALE_DAYS = 7;

/** Days since a source's newest warning if that is over a week, because the source may have stopped; else null. */
export function daysWithoutNew(warnings: readonly NavWarning[], now: number): number | null {
  const times = warnings.flatMap(({ issuedAt }) => issuedAt ?? []);
  const days = Math.floor((now - Math.max(...times)) / DAY_MS);
  return times.length > 0 && days > STALE_DAYS ? days : null;
}
