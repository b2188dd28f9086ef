import * as v from 'valibot';
import { create } from 'zustand';
import type { Text } from '../core/i18n/texts';
import { offerUndo } from '../core/kit/undo';
import { followOtherWindows } from '../core/store/smallStore';
import { storedValue } from '../core/store/storedValue';

const KEY = 'brivanta-clearance-checklists';

/** One country's ticks. */
const ClearanceChecklistRecord = v.object({
  ticked: v.array(v.string()),
  /** ISO 8601, of the last tick set or taken away. Ticks of an earlier visit keep theirs until none is left. */
  lastModified: v.pipe(v.string(), v.isoTimestamp()),
});
export type ClearanceChecklistRecord = v.InferOutput<typeof ClearanceChecklistRecord>;

const ClearanceChecklistState = v.record(v.string(), ClearanceChecklistRecord);
const saved = storedValue(KEY, ClearanceChecklistState, {});

/** By the country's id; without a record for one whose list wasn't touched. */
export const useClearances = create<{ checklists: v.InferOutput<typeof ClearanceChecklistState> }>()(() => ({
  checklists: saved.read(),
}));

/** Follows the ticks that other windows set. Returns the unsubscribe function. */
export const followChecklists = () =>
  followOtherWindows(KEY, () => useClearances.setState({ checklists: saved.read() }));

function write(countryId: string, record: ClearanceChecklistRecord | undefined) {
  const { [countryId]: _, ...others } = useClearances.getState().checklists;
  const checklists = record ? { ...others, [countryId]: record } : others;
  useClearances.setState({ checklists });
  saved.write(checklists);
}

/** A list ticked longer ago belongs to an earlier visit. */
const ONE_VISIT_MS = 30 * 86_400_000;

export const isFromEarlierVisit = (lastModified: string, now: number) =>
  now - Date.parse(lastModified) > ONE_VISIT_MS;

export function toggleChecklistItem(countryId: string, itemId: string, now = Date.now()) {
  const record = useClearances.getState().checklists[countryId];
  const before = record?.ticked ?? [];
  const others = before.filter((id) => id !== itemId);
  const ticked = others.length < before.length ? others : [...others, itemId];
  // Or one more tick would make last year's list pass for today's.
  const isEarlier =
    record && ticked.length > 0 && before.length > 0 && isFromEarlierVisit(record.lastModified, now);
  write(countryId, { ticked, lastModified: isEarlier ? record.lastModified : new Date(now).toISOString() });
}

/** The sailor is offered to have the ticks back, beside those set since. */
export function resetChecklist(countryId: string, told: Text, now = Date.now()) {
  const before = useClearances.getState().checklists[countryId];
  if (!before) return;
  write(countryId, undefined);
  offerUndo({ text: told }, () => {
    const since = useClearances.getState().checklists[countryId];
    const ticked = [...new Set([...before.ticked, ...(since?.ticked ?? [])])];
    const { lastModified } = since && !isFromEarlierVisit(before.lastModified, now) ? since : before;
    write(countryId, { ticked, lastModified });
  });
}
