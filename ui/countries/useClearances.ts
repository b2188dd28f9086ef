import * as v from 'valibot';
import { create } from 'zustand';
import { withoutKey } from '../../common/withoutKey';
import type { Text } from '../core/i18n/texts';
import { offerUndo } from '../core/kit/undo';
import { followOtherWindows } from '../core/store/smallStore';
import { storedValue } from '../core/store/storedValue';

const KEY = 'brivanta-clearance-checklists';

/** The ticked items of one country's checklist for clearing in with customs and immigration. */
const ClearanceChecklistRecord = v.object({
  ticked: v.array(v.string()),
  /** ISO 8601 time of the last change. While ticks of an earlier visit remain, it keeps the time of that visit. */
  lastModified: v.pipe(v.string(), v.isoTimestamp()),
});
export type ClearanceChecklistRecord = v.InferOutput<typeof ClearanceChecklistRecord>;

const ClearanceChecklistState = v.record(v.string(), ClearanceChecklistRecord);
const saved = storedValue(KEY, ClearanceChecklistState, {});

/** The ticked checklist items, by the country's id. */
export const useClearances = create<{ checklists: v.InferOutput<typeof ClearanceChecklistState> }>()(() => ({
  checklists: saved.read(),
}));

/** Keeps the ticks up to date with changes in other windows. Returns the unsubscribe function. */
export const followChecklists = () =>
  followOtherWindows(KEY, () => useClearances.setState({ checklists: saved.read() }));

function write(countryId: string, record: ClearanceChecklistRecord | undefined) {
  const checklistsBefore = useClearances.getState().checklists;
  const checklists = record
    ? { ...checklistsBefore, [countryId]: record }
    : withoutKey(checklistsBefore, countryId);
  useClearances.setState({ checklists });
  saved.write(checklists);
}

/** Maximum age of the ticks of the current visit. Older ones belong to an earlier visit. */
const ONE_VISIT_MS = 30 * 86_400_000;

export const isFromEarlierVisit = (lastModified: string, now: number) =>
  now - Date.parse(lastModified) > ONE_VISIT_MS;

export function toggleChecklistItem(countryId: string, itemId: string, now = Date.now()) {
  const record = useClearances.getState().checklists[countryId];
  const tickedBefore = record?.ticked ?? [];
  const others = tickedBefore.filter((id) => id !== itemId);
  const ticked = others.length < tickedBefore.length ? others : [...others, itemId];
  // A new tick must not refresh the date, or last year's ticks would count for this visit.
  const isEarlier =
    record && ticked.length > 0 && tickedBefore.length > 0 && isFromEarlierVisit(record.lastModified, now);
  write(countryId, { ticked, lastModified: isEarlier ? record.lastModified : new Date(now).toISOString() });
}

/** Clears a country's ticks and shows `notice` with an undo button. Undo keeps the ticks set in the meantime. */
export function resetChecklist(countryId: string, notice: Text, now = Date.now()) {
  const clearedRecord = useClearances.getState().checklists[countryId];
  if (!clearedRecord) return;
  write(countryId, undefined);
  offerUndo({ text: notice }, () => {
    const currentRecord = useClearances.getState().checklists[countryId];
    const ticked = [...new Set([...clearedRecord.ticked, ...(currentRecord?.ticked ?? [])])];
    // Restored ticks of an earlier visit must keep their date, or they would count for this one.
    const { lastModified } =
      currentRecord && !isFromEarlierVisit(clearedRecord.lastModified, now) ? currentRecord : clearedRecord;
    write(countryId, { ticked, lastModified });
  });
}
