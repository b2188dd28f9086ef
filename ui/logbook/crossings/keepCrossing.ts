/*
 * Turns the log entries of a session into a summary and adds it to the history, then returns both.
 */
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { type LogEntry, logEntriesForSession } from '../automatic/logbook';
import { formatCrossingSummary } from './crossingReport';
import { computeCrossingStats, computePolarEfficiency } from './crossingStats';
import { type CrossingSummary, useCrossingSummaries } from './useCrossingSummaries';

export interface KeptCrossing {
  summary: CrossingSummary;
  /** The oldest first. */
  entries: readonly LogEntry[];
}

/** Puts a crossing that has ended into the history; null when there is nothing to sum up. */
export async function keepCrossing(sessionId: string): Promise<KeptCrossing | null> {
  const entries = await logEntriesForSession(sessionId);
  // Distance and duration are both measured between entries, so it takes two.
  if (entries.length < 2) return null;
  const stats = computeCrossingStats(entries);
  const polar = activePolar(usePolarSelection.getState());
  const polarComparison = polar && computePolarEfficiency(entries, polar);
  // The id derives from the session, so keeping the same session again replaces its summary
  // instead of adding a second. `createdAt` is the time of the last entry, not of saving.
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
