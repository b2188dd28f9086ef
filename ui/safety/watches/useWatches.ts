import { create } from 'zustand';
import { randomUuid } from '../../../common/randomUuid';
import { onChangeOf } from '../../core/kit/reportFaults';
import { offerUndo } from '../../core/kit/undo';
import { followOtherWindows } from '../../core/store/smallStore';
import { watches as texts } from './texts';
import {
  CREW_STORAGE_KEY,
  type MadeFor,
  runningSchedule,
  type SavedWatchSchedule,
  scheduleName,
  slotsFromSchedule,
  slotsToSave,
  storedCrew,
  storedDraft,
  storedSchedules,
  storedSystem,
  WATCH_SCHEDULES_STORAGE_KEY,
} from './watchSchedules';
import {
  doubleOnCallInHeavyWeather,
  generateWatchSlots,
  latestWatch,
  slotsInPresentWeather,
  type WatchedPassage,
  type WatchSlot,
} from './watchSlots';
import { buildRotations, type WatchCrewMember, type WatchSystemType } from './watchSystem';

/** The schedule that was generated and isn't saved yet. It follows changes of crew and system until it is edited. */
interface Draft {
  generatedAt: number;
  madeFor: MadeFor & { routeName: string };
  passage: WatchedPassage;
  /** The last watch that has begun, after which the rota goes on; null for a new rota. */
  latest: WatchSlot | null;
  /** The watches after an edit; null while they follow the system. */
  edited: Edited | null;
}

type Edited = Pick<Schedule, 'slots' | 'crew' | 'systemType'>;

/** A schedule as it is shown, whether saved or not. */
export interface Schedule extends MadeFor {
  /** Unique for each schedule. */
  key: string | number;
  /** Null while it isn't saved. */
  savedId: string | null;
  name: string;
  crew: readonly WatchCrewMember[];
  systemType: WatchSystemType;
  departureMs: number;
  arrivalMs: number;
  slots: readonly WatchSlot[];
  /** The watches are being edited, and the changes aren't kept yet. */
  isInEdit: boolean;
  /** The crew on call is added to watches in heavy weather. */
  addsOnCallCrew: boolean;
}

interface Watches {
  crew: readonly WatchCrewMember[];
  systemType: WatchSystemType;
  /** New schedules add the crew on call to watches in heavy weather. */
  addsOnCallCrew: boolean;
  draft: Draft | null;
  saved: readonly SavedWatchSchedule[];
  /** Id of the saved schedule that is shown; null for the draft. */
  openId: string | null;
  /** The edit in progress, until its changes are kept or cancelled. The schedule is shown with them meanwhile. */
  inEdit: (Edited & Pick<Schedule, 'key'>) | null;
}

/** The draft of the last session, as an edited one: it no longer follows crew and system. Null if its passage has ended. */
function restoredDraft(): Draft | null {
  const schedule = storedDraft.read();
  if (!schedule || Date.parse(schedule.arrivalTime) <= Date.now()) return null;
  const { routeId, routeName, way, plannedMs, createdAt, crew, systemType } = schedule;
  const departureMs = Date.parse(schedule.departureTime);
  const arrivalMs = Date.parse(schedule.arrivalTime);
  return {
    generatedAt: Date.parse(createdAt),
    madeFor: { routeId, routeName, way, plannedMs },
    passage: { departureMs, arrivalMs, moments: [], parts: [] },
    latest: null,
    edited: { slots: slotsFromSchedule(schedule), crew, systemType },
  };
}

/** The crew, its watch system, and the watch schedules. */
export const useWatches = create<Watches>()(() => ({
  crew: storedCrew.read(),
  systemType: storedSystem.read(),
  addsOnCallCrew: true,
  draft: restoredDraft(),
  saved: storedSchedules.read(),
  openId: null,
  inEdit: null,
}));

/**
 * Keeps the draft for the next start, and adopts crew and schedules that other windows store, so that this one doesn't overwrite
 * them.
 */
export function followWatches() {
  onChangeOf(useWatches, storeDraft);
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

/** Generates a schedule for a passage, as the draft that is shown. Under way it continues the rota of the one before. */
export function generate(madeFor: Draft['madeFor'], passage: WatchedPassage, isUnderWay = false) {
  const generatedAt = Date.now();
  const state = useWatches.getState();
  const schedules = [shownSchedule(state)?.slots ?? [], ...state.saved.map(slotsFromSchedule)];
  const latest = isUnderWay
    ? (schedules.map((slots) => latestWatch(slots, generatedAt)).find((slot) => slot !== null) ?? null)
    : null;
  useWatches.setState({ openId: null, draft: { generatedAt, madeFor, passage, latest, edited: null } });
}

/** The schedule to show, with the edit in progress; null if there is none. */
export function shownSchedule(watches: Watches): Schedule | null {
  const schedule = uneditedSchedule(watches);
  const { inEdit } = watches;
  return schedule && inEdit?.key === schedule.key
    ? { ...schedule, ...inEdit, isInEdit: true, addsOnCallCrew: false }
    : schedule;
}

/** A schedule with the present weather of its watches: see `slotsInPresentWeather`. */
export function scheduleInWeather(
  schedule: Schedule,
  parts: WatchedPassage['parts'],
  fits: boolean,
): Schedule {
  const { slots, crew, addsOnCallCrew } = schedule;
  const updatedSlots = slotsInPresentWeather(slots, parts, fits);
  return {
    ...schedule,
    slots: addsOnCallCrew ? doubleOnCallInHeavyWeather(updatedSlots, crew) : updatedSlots,
  };
}

/** The schedule to show, without the edit in progress. */
function uneditedSchedule(watches: Watches): Schedule | null {
  const { crew, systemType, addsOnCallCrew, draft, saved, openId } = watches;
  const open = saved.find(({ id }) => id === openId);
  if (open)
    return {
      ...open,
      key: open.id,
      savedId: open.id,
      isInEdit: false,
      addsOnCallCrew: false,
      departureMs: Date.parse(open.departureTime),
      arrivalMs: Date.parse(open.arrivalTime),
      slots: slotsFromSchedule(open),
    };
  if (!draft) return null;
  const { generatedAt: key, madeFor, passage, latest, edited } = draft;
  const { departureMs, arrivalMs } = passage;
  const slots = edited ? edited.slots : generateWatchSlots(buildRotations(systemType, crew), passage, latest);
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
    addsOnCallCrew: addsOnCallCrew && !edited,
    slots,
  };
}

/** Stores the saved schedules. Returns false, and changes nothing, if that fails. */
function storeSchedules(saved: readonly SavedWatchSchedule[]): boolean {
  const isWritten = storedSchedules.write([...saved]);
  if (isWritten) useWatches.setState({ saved });
  return isWritten;
}

/** The draft in the form in which schedules are stored. */
const draftToSave = (
  { name, crew, systemType, departureMs, arrivalMs, slots }: Schedule,
  { madeFor }: Draft,
  id: string,
  createdMs: number,
): SavedWatchSchedule => ({
  ...madeFor,
  id,
  name,
  createdAt: new Date(createdMs).toISOString(),
  crew: [...crew],
  systemType,
  departureTime: new Date(departureMs).toISOString(),
  arrivalTime: new Date(arrivalMs).toISOString(),
  slots: slotsToSave(slots),
});

function storeDraft({ draft, ...watches }: Watches) {
  const schedule = uneditedSchedule({ ...watches, draft, openId: null });
  if (!draft || !schedule) return storedDraft.remove();
  // Later the plan has no forecast of its own by which to add the crew on call.
  const slots = schedule.addsOnCallCrew
    ? doubleOnCallInHeavyWeather(schedule.slots, schedule.crew)
    : schedule.slots;
  storedDraft.write(draftToSave({ ...schedule, slots }, draft, '', draft.generatedAt));
}

/** Saves the draft, and shows the saved schedule in its place. */
export function saveSchedule(schedule: Schedule) {
  const { draft, saved } = useWatches.getState();
  if (schedule.savedId || !draft) return;
  const id = randomUuid();
  const savedDraft = draftToSave(schedule, draft, id, Date.now());
  if (storeSchedules([savedDraft, ...saved])) useWatches.setState({ openId: id, draft: null });
}

/** Begins an edit, or continues it, with the changed watches. */
export const editSlots = ({ key, crew, systemType }: Schedule, slots: readonly WatchSlot[]) =>
  useWatches.setState({ inEdit: { key, crew, systemType, slots } });

export const cancelEdit = () => useWatches.setState({ inEdit: null });

/** Keeps the changes of the edit. */
export function applyEdit() {
  const editedSchedule = shownSchedule(useWatches.getState());
  if (!editedSchedule?.isInEdit) return;
  const { savedId, slots, crew, systemType } = editedSchedule;
  const { saved, draft } = useWatches.getState();
  const withEdit = (schedule: SavedWatchSchedule) =>
    schedule.id === savedId ? { ...schedule, slots: slotsToSave(slots) } : schedule;
  if (savedId) {
    if (!storeSchedules(saved.map(withEdit))) return;
  } else useWatches.setState({ draft: draft && { ...draft, edited: { slots, crew, systemType } } });
  useWatches.setState({ inEdit: null });
}

/** Shows a saved schedule; null shows the draft again. */
export const openSchedule = (openId: string | null) => useWatches.setState({ openId });

/** Shows the schedule that the crew follows now, unless another one is shown. Returns whether it is shown. */
export function openRunningSchedule(routeId: string): boolean {
  const now = Date.now();
  const { saved, draft, openId } = useWatches.getState();
  const isDraftRunning = draft?.madeFor.routeId === routeId && draft.passage.departureMs <= now;
  const running = isDraftRunning ? undefined : runningSchedule(saved, routeId, now);
  if (running && !openId) openSchedule(running.id);
  const shownId = useWatches.getState().openId;
  return running ? shownId === running.id : isDraftRunning && !shownId;
}

export function deleteWatchSchedule(id: string) {
  const { saved } = useWatches.getState();
  const index = saved.findIndex((schedule) => schedule.id === id);
  const schedule = saved[index];
  if (!schedule || !storeSchedules(saved.toSpliced(index, 1))) return;
  offerUndo({ text: texts.deleted, values: { name: schedule.name } }, () =>
    storeSchedules(useWatches.getState().saved.toSpliced(index, 0, schedule)),
  );
}
