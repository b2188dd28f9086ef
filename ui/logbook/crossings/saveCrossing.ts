import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { type LogEntry, logEntriesForSession } from '../automatic/logbook';
import { formatCrossingSummary } from './crossingReport';
import { computeCrossingStats, computePolarEfficiency } from './crossingStats';
import { type CrossingSummary, useCrossingSummaries } from './useCrossingSummaries';

/** A crossing's summary, with the log entries that it was made from. */
export interface SavedCrossing {
  summary: CrossingSummary;
  /** Oldest first. */
  entries: readonly LogEntry[];
}

/** Saves the summary of a crossing in the history and returns it. Null if it has fewer than two entries. */
export async function saveCrossing(sessionId: string): Promise<SavedCrossing | null> {
  const entries = await logEntriesForSession(sessionId);
  if (entries.length < 2) return null;
  const stats = computeCrossingStats(entries);
  const polar = activePolar(usePolarSelection.getState());
  const polarComparison = polar && computePolarEfficiency(entries, polar);
  const summary: CrossingSummary = {
    id: `crossing-${sessionId}`,
    sessionId,
    stats,
    polarComparison,
    narrative: formatCrossingSummary(stats, polarComparison),
    createdAt: stats.endTime,
  };
  useCrossingSummaries.getState().addSummary(summary);
  return { summary, entries };
}
