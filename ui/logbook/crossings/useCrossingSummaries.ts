import * as v from 'valibot';
import { create } from 'zustand';
import { followOtherWindows } from '../../core/store/smallStore';
import { storedList } from '../../core/store/storedValue';

const orNull = v.nullable(v.number());

const CrossingSummary = v.object({
  id: v.string(),
  /** Of its log entries. */
  sessionId: v.nullable(v.string()),
  stats: v.object({
    totalDistanceNm: v.number(),
    durationHours: v.number(),
    avgSpeedKts: v.number(),
    maxSpeedKts: v.number(),
    avgWindSpeed: orNull,
    maxWindSpeed: orNull,
    predominantWindDir: orNull,
    pressureRange: v.nullable(v.object({ min: v.number(), max: v.number() })),
    entryCount: v.number(),
    startTime: v.string(),
    endTime: v.string(),
  }),
  polarComparison: v.nullable(v.object({ avgEfficiency: v.number(), samplesUsed: v.number() })),
  /** Markdown. */
  narrative: v.string(),
  createdAt: v.string(),
});
export type CrossingSummary = v.InferOutput<typeof CrossingSummary>;

const KEY = 'brivanta-crossing-summaries';
const stored = storedList(KEY, CrossingSummary);

interface CrossingSummaries {
  /** The newest first. */
  summaries: readonly CrossingSummary[];
  /** One that is there already is replaced. */
  addSummary(summary: CrossingSummary): void;
  /** Does nothing when it has been deleted. */
  describe(id: string, narrative: string): void;
  deleteSummary(id: string): void;
  /** After a deletion: among the others by its date. */
  restoreSummary(summary: CrossingSummary): void;
}

/** The crossings that were recorded, until the sailor deletes them. */
export const useCrossingSummaries = create<CrossingSummaries>()((set) => {
  /** Another window may have kept one meanwhile. */
  function change(edit: (summaries: CrossingSummary[]) => CrossingSummary[]) {
    const summaries = edit(stored.read());
    set({ summaries });
    stored.write(summaries);
  }
  return {
    summaries: stored.read(),
    addSummary: (summary) => change((all) => [summary, ...all.filter(({ id }) => id !== summary.id)]),
    describe: (id, narrative) =>
      change((all) => all.map((summary) => (summary.id === id ? { ...summary, narrative } : summary))),
    deleteSummary: (id) => change((all) => all.filter((summary) => summary.id !== id)),
    restoreSummary: (summary) =>
      change((others) => {
        const older = others.findIndex(({ createdAt }) => createdAt < summary.createdAt);
        return others.toSpliced(older < 0 ? others.length : older, 0, summary);
      }),
  };
});

/** Follows the crossings that other windows keep. Returns the unsubscribe function. */
export const followCrossings = () =>
  followOtherWindows(KEY, () => useCrossingSummaries.setState({ summaries: stored.read() }));
