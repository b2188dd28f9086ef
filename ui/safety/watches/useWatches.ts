import { create } from 'zustand';
import { offerUndo } from '../../core/kit/undo';
import { followOtherWindows } from '../../core/store/smallStore';
import { watches as texts } from './texts';
import {
  CREW_STORAGE_KEY,
  type MadeFor,
  type SavedWatchSchedule,
  scheduleName,
  slotsFromSchedule,
  slotsToSave,
  storedCrew,
  storedSchedules,
  storedSystem,
  WATCH_SCHEDULES_STORAGE_KEY,
} from './watchSchedules';
import {
  doubleOnCallInHeavyWeather,
  generateWatchSlots,
  inPresentWeather,
  type WatchedPassage,
  type WatchSlot,
} from './watchSlots';
import { buildRotations, type WatchCrewMember, type WatchSystemType } from './watchSystem';

/** A schedule that isn't saved. It follows crew and system until it is edited. */
interface Draft {
  generatedAt: number;
  madeFor: MadeFor & { routeName: string };
  passage: WatchedPassage;
  /** After an edit; null while the system makes them. */
  edited: Edited | null;
}

type Edited = Pick<Schedule, 'slots' | 'crew' | 'systemType'>;

export interface Schedule extends MadeFor {
  /** Another one for each schedule. */
  key: string | number;
  /** Null while it isn't saved. */
  savedId: string | null;
  name: string;
  crew: readonly WatchCrewMember[];
  systemType: WatchSystemType;
  departureMs: number;
  arrivalMs: number;
  slots: readonly WatchSlot[];
  /** They are being edited: what is shown isn't kept yet. */
  isInEdit: boolean;
  /** Whoever is on call still joins its watches in heavy weather. */
  callsHelp: boolean;
}

interface Watches {
  crew: readonly WatchCrewMember[];
  systemType: WatchSystemType;
  /** Whoever is on call joins in heavy weather. */
  isDoubled: boolean;
  draft: Draft | null;
  saved: readonly SavedWatchSchedule[];
  /** The saved one that is shown. */
  openId: string | null;
  /** The edit of a schedule until its changes are kept or cancelled. It can be reviewed meanwhile. */
  inEdit: (Edited & Pick<Schedule, 'key'>) | null;
}

export const useWatches = create<Watches>()(() => ({
  crew: storedCrew.read(),
  systemType: storedSystem.read(),
  isDoubled: true,
  draft: null,
  saved: storedSchedules.read(),
  openId: null,
  inEdit: null,
}));

/** Follows crew and schedules that other windows save, so that this one doesn't write over them. */
export function followWatches() {
  followOtherWindows(CREW_STORAGE_KEY, () => useWatches.setState({ crew: storedCrew.read() }));
  followOtherWindows(WATCH_SCHEDULES_STORAGE_KEY, () =>
    useWatches.setState({ saved: storedSchedules.read() }),
  );
}

export function setCrew(crew: readonly WatchCrewMember[]) {
  storedCrew.write([...crew]);
  useWatches.setState({ crew });
}

export function chooseSystem(systemType: WatchSystemType) {
  storedSystem.write(systemType);
  useWatches.setState({ systemType });
}

export const generate = (madeFor: Draft['madeFor'], passage: WatchedPassage) =>
  useWatches.setState({ openId: null, draft: { generatedAt: Date.now(), madeFor, passage, edited: null } });

/** The schedule that is shown, as it is being edited; null before the first. */
export function shownSchedule(watches: Watches): Schedule | null {
  const schedule = keptSchedule(watches);
  const { inEdit } = watches;
  return schedule && inEdit?.key === schedule.key
    ? { ...schedule, ...inEdit, isInEdit: true, callsHelp: false }
    : schedule;
}

/** The same in the weather that is forecast by now; without `parts` by that of its making. */
export function scheduleInWeather(schedule: Schedule, parts: WatchedPassage['parts'] | null): Schedule {
  const { slots, crew, callsHelp } = schedule;
  const present = inPresentWeather(slots, parts);
  return { ...schedule, slots: callsHelp ? doubleOnCallInHeavyWeather(present, crew) : present };
}

function keptSchedule(watches: Watches): Schedule | null {
  const { crew, systemType, isDoubled, draft, saved, openId } = watches;
  const open = saved.find(({ id }) => id === openId);
  if (open)
    return {
      ...open,
      key: open.id,
      savedId: open.id,
      isInEdit: false,
      callsHelp: false,
      departureMs: Date.parse(open.departureTime),
      arrivalMs: Date.parse(open.arrivalTime),
      slots: slotsFromSchedule(open),
    };
  if (!draft) return null;
  const { generatedAt: key, madeFor, passage, edited } = draft;
  const { departureMs, arrivalMs } = passage;
  const slots = edited ? edited.slots : generateWatchSlots(buildRotations(systemType, crew), passage);
  return {
    ...madeFor,
    key,
    savedId: null,
    isInEdit: false,
    departureMs,
    arrivalMs,
    crew: edited?.crew ?? crew,
    systemType: edited?.systemType ?? systemType,
    name: scheduleName(madeFor.routeName, departureMs),
    callsHelp: isDoubled && !edited,
    slots,
  };
}

function keep(saved: readonly SavedWatchSchedule[]): boolean {
  const isWritten = storedSchedules.write([...saved]);
  if (isWritten) useWatches.setState({ saved });
  return isWritten;
}

/** Saves the schedule that isn't yet, and shows it. */
export function saveSchedule(shown: Schedule) {
  const state = useWatches.getState();
  if (shown.savedId || !state.draft) return;
  const id = crypto.randomUUID();
  const schedule: SavedWatchSchedule = {
    ...state.draft.madeFor,
    id,
    name: shown.name,
    createdAt: new Date().toISOString(),
    crew: [...shown.crew],
    systemType: shown.systemType,
    departureTime: new Date(shown.departureMs).toISOString(),
    arrivalTime: new Date(shown.arrivalMs).toISOString(),
    slots: slotsToSave(shown.slots),
  };
  if (keep([schedule, ...state.saved])) useWatches.setState({ openId: id, draft: null });
}

export const editSlots = ({ key, crew, systemType }: Schedule, slots: readonly WatchSlot[]) =>
  useWatches.setState({ inEdit: { key, crew, systemType, slots } });

export const cancelEdit = () => useWatches.setState({ inEdit: null });

/** Keeps the watches as they were edited. */
export function keepEdit() {
  const shown = shownSchedule(useWatches.getState());
  if (!shown?.isInEdit) return;
  const { savedId, slots, crew, systemType } = shown;
  const { saved, draft } = useWatches.getState();
  if (!savedId) useWatches.setState({ draft: draft && { ...draft, edited: { slots, crew, systemType } } });
  else if (!keep(saved.map((one) => (one.id === savedId ? { ...one, slots: slotsToSave(slots) } : one))))
    return;
  cancelEdit();
}

export const openSchedule = (openId: string | null) => useWatches.setState({ openId });

export function deleteWatchSchedule(id: string) {
  const { saved } = useWatches.getState();
  const at = saved.findIndex((one) => one.id === id);
  const schedule = saved[at];
  if (!schedule || !keep(saved.toSpliced(at, 1))) return;
  offerUndo({ text: texts.deleted, values: { name: schedule.name } }, () =>
    keep(useWatches.getState().saved.toSpliced(at, 0, schedule)),
  );
}
