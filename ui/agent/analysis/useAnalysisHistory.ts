import * as v from 'valibot';
import { create } from 'zustand';
import { offerUndo } from '../../core/kit/undo';
import { changeLogs, changesBetween, readableRecords, readLogs } from '../../core/store/logStore';
import { tellsToLeave, verdictInWords } from '../../routing/words/verdictInWords';
import { analysis as texts } from '../agentTexts';
import { moveOldRecords } from '../moveOldRecords';
import { parseProposedRoutes } from '../plan/proposals';

const ANALYSIS_HISTORY_MAX = 20;
const ANALYSIS_TEXT_MAX_CHARS = 10_000;

const StoredRoute = v.object({
  name: v.string(),
  waypoints: v.array(v.object({ name: v.string(), lat: v.number(), lng: v.number() })),
  unreadable: v.array(v.string()),
});

const AnalysisHistoryEntry = v.object({
  routeName: v.string(),
  waypointCount: v.number(),
  text: v.string(),
  proposedRoutes: v.array(StoredRoute),
  /** "analysis-1766582400000" */
  id: v.string(),
  /** ISO 8601. */
  timestamp: v.string(),
  routeId: v.string(),
  /** Key of the waypoints and planned departure that were analysed. */
  madeFor: v.string(),
  departureMs: v.number(),
  /** Time of the oldest forecast that it used; null if it used none. */
  forecastAtMs: v.nullable(v.number()),
});
export type AnalysisHistoryEntry = v.InferOutput<typeof AnalysisHistoryEntry>;

/** The saved analyses, newest first; null until they are loaded. */
export const useAnalysisHistory = create<{ entries: readonly AnalysisHistoryEntry[] | null }>()(() => ({
  entries: null,
}));

/** Loads the saved analyses once. Drops entries that don't match the schema. */
export async function loadAnalysisHistory() {
  if (useAnalysisHistory.getState().entries) return;
  await moveOldRecords();
  const [records] = await readLogs('analyses').catch(() => [[]]);
  const entries = readableRecords(AnalysisHistoryEntry, records).sort(newestFirst);
  useAnalysisHistory.setState((s) => ({ entries: s.entries ?? entries }));
}

const newestFirst = (a: AnalysisHistoryEntry, b: AnalysisHistoryEntry) =>
  a.timestamp < b.timestamp ? 1 : -1;

const currentEntries = () => useAnalysisHistory.getState().entries ?? [];

async function saveEntries(entries: readonly AnalysisHistoryEntry[]) {
  const changes = changesBetween('analyses', currentEntries(), entries);
  useAnalysisHistory.setState({ entries });
  await changeLogs(changes);
}

type NewAnalysis = Omit<AnalysisHistoryEntry, 'id' | 'timestamp' | 'proposedRoutes'>;

/** Saves an analysis. The oldest one is dropped when the history is full. */
export async function addAnalysisHistory(analysis: NewAnalysis, now = Date.now()) {
  await loadAnalysisHistory();
  const entry = {
    ...analysis,
    text: analysis.text.slice(0, ANALYSIS_TEXT_MAX_CHARS),
    proposedRoutes: parseProposedRoutes(analysis.text).map((route) => ({
      ...route,
      waypoints: [...route.waypoints],
      unreadable: [...route.unreadable],
    })),
    id: `analysis-${now}`,
    timestamp: new Date(now).toISOString(),
  };
  await saveEntries([entry, ...currentEntries()].slice(0, ANALYSIS_HISTORY_MAX));
}

/** Deletes entries and offers undo. */
function removeEntries(isRemoved: (entry: AnalysisHistoryEntry) => boolean) {
  const removed = currentEntries().filter(isRemoved);
  if (removed.length === 0) return;
  void saveEntries(currentEntries().filter((entry) => !isRemoved(entry)));
  offerUndo({ text: texts.deleted, values: { count: removed.length } }, () =>
    saveEntries([...currentEntries(), ...removed].sort(newestFirst)),
  );
}

export const deleteAnalysisHistory = (id: string) => removeEntries((entry) => entry.id === id);
export const clearAnalysisHistory = () => removeEntries(() => true);

/** Removes the sentences that recommend to leave or to wait: they were true only when they were written. */
export const withoutAdvice = (text: string): string =>
  text
    .split('\n')
    .map((line) => {
      const sentences = line.split(/(?<=[.!?])\s+/);
      return sentences
        .filter((sentence) => verdictInWords(sentence) === null && !tellsToLeave(sentence))
        .join(' ');
    })
    .join('\n');
