import { boxesWith, boxIn, POPUP, useChartRoom } from './chartRoom';
import { drawnElements } from './drawnElements';
import { type Box, BUTTON_WEIGHT, bestPlace, type Obstacle, overlaps, type Place } from './freePlace';

/** Moves the chart's notes and popups to where they cover nothing important. */

/** Weight of a panel's head, a popup or a mark: see `Obstacle`. */
const HEAD_WEIGHT = 5;
const HEAD_PX = 36;
/** Half the size of a mark on the chart. */
const MARK_RADIUS_PX = 8;

/** CSS variable of a panel: the height that notes cover at its lower end. */
const COVERED_END = '--covered-end';

const buttonsIn = (room: HTMLElement, except: HTMLElement): Obstacle[] =>
  boxesWith(room, 'data-keep-free', except).map((box) => ({ ...box, weight: BUTTON_WEIGHT }));

/** The panels on the chart. Covering a panel's head is worse than covering the rest of it. */
const panelsIn = (room: HTMLElement, except: HTMLElement): Obstacle[] =>
  boxesWith(room, 'data-floats', except).flatMap((box) => [
    { ...box, weight: 1 },
    { ...box, height: HEAD_PX, weight: HEAD_WEIGHT },
  ]);

const popupsIn = (room: HTMLElement): Obstacle[] =>
  boxesWith(room, POPUP).map((box) => ({ ...box, weight: HEAD_WEIGHT }));

/** Buttons and fields in panels, except those that are scrolled out of sight. */
const controlsIn = (room: HTMLElement): Obstacle[] =>
  [...room.querySelectorAll('[data-floats]')].flatMap((panel) => {
    const { y, height } = boxIn(room, panel);
    return drawnElements(panel, 'button, input')
      .map((control) => boxIn(room, control))
      .filter((box) => box.y < y + height && box.y + box.height > y)
      .map((box) => ({ ...box, weight: BUTTON_WEIGHT }));
  });

/**
 * Returns the offset by which a popup must move to cover neither buttons nor panels. `belowPx` is the room that it needs below
 * itself.
 */
export function offsetToFreePlace(room: HTMLElement, popup: HTMLElement, belowPx: number): Place {
  const box = boxIn(room, popup);
  const chart = { width: room.clientWidth, height: room.clientHeight };
  const obstacles = [...buttonsIn(room, popup), ...panelsIn(room, popup)];
  const free = bestPlace({ ...box, height: box.height + belowPx }, chart, obstacles);
  return { x: free.x - box.x, y: free.y - box.y };
}

/**
 * Like `offsetToFreePlace`, for a popup on one of two charts side by side: the popup stays within its chart and doesn't cover
 * the position that it belongs to.
 */
export function offsetBesidePlace(chart: HTMLElement, popup: HTMLElement, place: Place): Place {
  const room = useChartRoom.getState().room ?? chart;
  const chartBox = boxIn(room, chart);
  const box = boxIn(chart, popup);
  const obstacles = [...buttonsIn(room, popup), ...panelsIn(room, popup)].map((obstacle) => ({
    ...obstacle,
    x: obstacle.x - chartBox.x,
    y: obstacle.y - chartBox.y,
  }));
  const mark = {
    x: place.x - MARK_RADIUS_PX,
    y: place.y - MARK_RADIUS_PX,
    width: 2 * MARK_RADIUS_PX,
    height: 2 * MARK_RADIUS_PX,
    weight: HEAD_WEIGHT,
  };
  const free = bestPlace(box, chartBox, [...obstacles, mark]);
  return { x: free.x - box.x, y: free.y - box.y };
}

/** Lets panels scroll on by as much as important notes cover of their lower end: a small chart has no free place for these. */
function uncoverEnds(room: HTMLElement, notes: readonly Box[]) {
  for (const panel of room.querySelectorAll<HTMLElement>('[data-floats]')) {
    const box = boxIn(room, panel);
    const endY = box.y + box.height;
    const covered = notes.filter((note) => overlaps(note, box) && note.y > box.y + box.height / 2);
    panel.style.setProperty(COVERED_END, `${Math.max(0, ...covered.map(({ y }) => endY - y))}px`);
  }
}

/** Moves each note to where it covers neither buttons, panels, popups nor earlier notes. Notes with `keepFree` aren't moved. */
function placeNotes(notes: HTMLElement) {
  const { room } = useChartRoom.getState();
  if (!room) return;
  const chart = { width: room.clientWidth, height: room.clientHeight };
  const obstacles = [...buttonsIn(room, notes), ...panelsIn(room, notes), ...popupsIn(room)];
  const controls = controlsIn(room);
  const firstNotes = notes.querySelectorAll(':scope > [data-first-note]');
  const aboveThePanels: Box[] = [];
  for (const note of new Set([...firstNotes, ...notes.children])) {
    if (!(note instanceof HTMLElement) || note.matches('[data-keep-free]')) continue;
    note.style.translate = '';
    const box = boxIn(room, note);
    if (box.height === 0) continue;
    const { x, y, covered } = bestPlace(box, chart, [...obstacles, ...controls]);
    const isShown = covered === 0 || !note.matches('[data-last-note]');
    note.style.visibility = isShown ? '' : 'hidden';
    note.toggleAttribute('data-note', isShown);
    if (!isShown) continue;
    note.style.translate = `${x - box.x}px ${y - box.y}px`;
    obstacles.push({ ...box, x, y, weight: 1 });
    if (note.matches('[data-first-note]')) aboveThePanels.push({ ...box, x, y });
  }
  uncoverEnds(room, aboveThePanels);
}

/**
 * Ref callback of the element that holds the chart's notes. Places them now and whenever something on the chart moves.
 */
export function chartNotesRef(notes: HTMLElement | null) {
  if (!notes) return;
  const update = () => placeNotes(notes);
  const observer = new ResizeObserver(update);
  observer.observe(notes);
  const unsubscribe = useChartRoom.subscribe(update);
  return () => {
    observer.disconnect();
    unsubscribe();
  };
}
