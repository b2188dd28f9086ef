import {
  type PointerEvent as ReactPointerEvent,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { create } from 'zustand';
import { foldOpenPanel } from '../session/chartPanels';
import { drawnElements } from './drawnElements';
import {
  type Box,
  BUTTONS_WEIGH,
  bestPlace,
  freeBox,
  GAP,
  type Place,
  placeInside,
  type Taken,
  USEFUL_PX,
} from './freePlace';

/** The chart, over which panels and notes stand. */
export const useChartRoom = create<{
  room: HTMLElement | null;
  /** Counts what panels and popups do: the notes make way for them. */
  moves: number;
}>()(() => ({ room: null, moves: 0 }));

export const tellMove = () => useChartRoom.setState(({ moves }) => ({ moves: moves + 1 }));

/** As the `ref` of the chart. */
export function chartRoom(room: HTMLElement | null) {
  useChartRoom.setState({ room });
  if (!room) return;
  const observer = new ResizeObserver(tellMove);
  observer.observe(room);
  return () => {
    observer.disconnect();
    useChartRoom.setState({ room: null });
  };
}

/** Marks the chart's own buttons and the forecast's time: popups and notes leave them free. */
export const keepFree = { 'data-keep-free': true };

/** Marks the column of large buttons: no panel stands under it. */
export const largeButtons = { 'data-large-buttons': true };

/** Marks a panel that hides some of the chart. */
export const covers = { 'data-floats': true };

/** As the `ref` of what hides some of the chart, and of what is kept free: the notes make way when it comes, grows or goes. */
export function tellsMoves(element: HTMLElement | null) {
  if (!element) return;
  const observer = new ResizeObserver(tellMove);
  observer.observe(element);
  return () => {
    observer.disconnect();
    tellMove();
  };
}

/** As the `ref` of the large buttons: on a low chart they stand in several columns, and what is beside them makes way. */
export function chartButtons(buttons: HTMLElement | null) {
  if (!buttons) return;
  const observer = new ResizeObserver(() => {
    const { room } = useChartRoom.getState();
    if (room)
      room.style.setProperty('--left-of-buttons', `${room.clientWidth - roomForPanels(room).width + GAP}px`);
    tellMove();
  });
  observer.observe(buttons);
  return () => observer.disconnect();
}

/** As the `ref` of what stands at the chart's lower edge: the open panel ends above it. */
export function chartFoot(foot: HTMLElement | null) {
  if (!foot) return;
  const observer = new ResizeObserver(() => {
    const { room } = useChartRoom.getState();
    room?.style.setProperty('--chart-foot', `${FOOT_PX + foot.offsetHeight + GAP}px`);
    tellMove();
  });
  observer.observe(foot);
  return () => observer.disconnect();
}

let stack: HTMLElement[] = [];

function raise(element: HTMLElement) {
  stack = [...stack.filter((other) => other !== element && other.isConnected), element];
  stack.forEach((each, rank) => {
    each.style.zIndex = `calc(var(--layer-panels) + ${rank})`;
  });
}

/** For what is pointed at while another panel lies over it. */
export function raisePanelAround(element: Element) {
  const panel = stack.find((each) => each.contains(element));
  if (panel) raise(panel);
}

/** Brings up a panel whose middle another one hides. False where it is to be seen. */
export function raiseHidden(contentId: string): boolean {
  const content = document.getElementById(contentId);
  const panel = content && stack.find((each) => each.contains(content));
  if (!panel) return false;
  const { x, y, width, height } = panel.getBoundingClientRect();
  const seen = document.elementFromPoint(x + width / 2, y + height / 2);
  const isHidden = stack.some((other) => other !== panel && other.contains(seen));
  if (isHidden) raise(panel);
  return isHidden;
}

/** As a `ref`: what is opened or pressed comes to lie above the other panels. */
export function raisedByPress(element: HTMLElement | null) {
  if (!element) return;
  const onPress = () => raise(element);
  onPress();
  element.addEventListener('pointerdown', onPress, true);
  return () => element.removeEventListener('pointerdown', onPress, true);
}

/** The names of the charts' makers below the chart's foot. */
const FOOT_PX = 28;
/** Drag threshold: a press that moves less is a click. */
const CLICK_PX = 3;
const HEADS_WEIGH = 5;
const HEAD_PX = 36;
/** So much round a place is still part of its mark. */
const MARK_PX = 8;

export function boxIn(room: HTMLElement, element: Element): Box {
  const { left, top } = room.getBoundingClientRect();
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x - left, y: y - top, width, height };
}

/** What panels may stand on: at the left of the large buttons, and above the chart's foot. */
function roomForPanels(room: HTMLElement): Pick<Box, 'width' | 'height'> {
  const edges = [...room.querySelectorAll('[data-large-buttons] > *')].map((button) => boxIn(room, button).x);
  const footPx = Number.parseFloat(room.style.getPropertyValue('--chart-foot')) || FOOT_PX;
  return { width: Math.min(room.clientWidth, ...edges), height: room.clientHeight - footPx + GAP };
}

/** Everything so marked, but the element that looks for its place. */
const marked = (room: HTMLElement, mark: string, but?: HTMLElement) =>
  [...room.querySelectorAll(`[${mark}]`)]
    .filter((other) => other !== but && other.checkVisibility())
    .map((other) => boxIn(room, other));

const buttonsIn = (room: HTMLElement, but: HTMLElement): Taken[] =>
  marked(room, 'data-keep-free', but).map((box) => ({ ...box, weight: BUTTONS_WEIGH }));

/** The head of a panel counts more than the rest of it. */
const panelsIn = (room: HTMLElement, but: HTMLElement): Taken[] =>
  marked(room, 'data-floats', but).flatMap((box) => [
    { ...box, weight: 1 },
    { ...box, height: HEAD_PX, weight: HEADS_WEIGH },
  ]);

/**
 * The largest part of the chart that nothing covers now, a small one where there is no larger. Without a panel on it
 * that is all of the chart, unless all of something is to be seen.
 */
export function uncoveredChart(isAllSeen = false): Box | null {
  const { room } = useChartRoom.getState();
  if (!room) return null;
  const chart = { width: room.clientWidth, height: room.clientHeight };
  const panels = [...marked(room, 'data-floats'), ...marked(room, 'data-covers')];
  const others = ['data-keep-free', 'data-note'].flatMap((mark) => marked(room, mark));
  const all = [...panels, ...others];
  const isEmpty = !isAllSeen && panels.length === 0;
  for (let leastPx = USEFUL_PX; leastPx > 1 && !isEmpty; leastPx /= 2) {
    const free = freeBox(chart, all, leastPx);
    if (free) return free;
  }
  return { x: 0, y: 0, ...chart };
}

/** Folds the open panel where it leaves less of the chart free. For a press that shows something there. */
export function makeRoom({ width, height }: Pick<Box, 'width' | 'height'>) {
  const free = uncoveredChart();
  if (free && (free.width < width || free.height < height)) foldOpenPanel();
}

/** Folds the open panel where it hides some of what a press has just drawn on the chart. */
export function foldOver(drawn: string) {
  const { room } = useChartRoom.getState();
  if (!room) return;
  const panels = marked(room, 'data-floats');
  const hides = (box: Box) =>
    panels.some(
      ({ x, y, width, height }) =>
        x < box.x + box.width && box.x < x + width && y < box.y + box.height && box.y < y + height,
    );
  if ([...room.querySelectorAll(drawn)].some((element) => hides(boxIn(room, element)))) foldOpenPanel();
}

const CLEARED = 'chart-cleared';
let isCleared = false;

/** Folds all panels, closes dialogs and popups, so that the chart is seen. The sailor opens again what is wanted. */
export function clearChart() {
  isCleared = true;
  document.dispatchEvent(new Event(CLEARED));
}

/** Cleared, and nobody has pressed anything yet: what the program opens by itself at a start stays folded. */
export const staysClear = () => isCleared && !navigator.userActivation.hasBeenActive;

/** For what lies over the chart, or takes of its height. */
export function useWhenCleared(close: () => void) {
  const onCleared = useEffectEvent(close);
  useEffect(() => {
    if (staysClear()) onCleared();
    document.addEventListener(CLEARED, onCleared);
    return () => document.removeEventListener(CLEARED, onCleared);
  }, []);
}

/** How far away from something on the chart the next place is at which it covers neither buttons nor panels. */
export function wayToFreePlace(room: HTMLElement, element: HTMLElement, below: number): Place {
  const box = boxIn(room, element);
  const chart = { width: room.clientWidth, height: room.clientHeight };
  const taken = [...buttonsIn(room, element), ...panelsIn(room, element)];
  const free = bestPlace({ ...box, height: box.height + below }, chart, taken);
  return { x: free.x - box.x, y: free.y - box.y };
}

/** The same for what is told of a place on one of two charts: it leaves that chart as little as it hides the place. */
export function wayBeside(chart: HTMLElement, element: HTMLElement, place: Place): Place {
  const room = useChartRoom.getState().room ?? chart;
  const { x: left, y: top, width, height } = boxIn(room, chart);
  const box = boxIn(chart, element);
  const taken = [...buttonsIn(room, element), ...panelsIn(room, element)].map((other) => ({
    ...other,
    x: other.x - left,
    y: other.y - top,
  }));
  const mark = { x: place.x - MARK_PX, y: place.y - MARK_PX, width: 2 * MARK_PX, height: 2 * MARK_PX };
  const free = bestPlace(box, { width, height }, [...taken, { ...mark, weight: HEADS_WEIGH }]);
  return { x: free.x - box.x, y: free.y - box.y };
}

/**
 * Marks what belongs to a place on the chart: the notes make way for it, whenever `tellMove` says that it has moved.
 */
export const POPUP = 'data-popup';

const popupsIn = (room: HTMLElement): Taken[] =>
  marked(room, POPUP).map((box) => ({ ...box, weight: HEADS_WEIGH }));

/** Marks the notes that matter: they have the first choice of place, and lie above panels, but not on their buttons. */
export const firstNote = { 'data-first-note': true };

/** Marks a note that is shown only where there is room for it. */
export const lastNote = { 'data-last-note': true };

/** Buttons and fields in panels. Those of a long list that are scrolled out of sight are in nobody's way. */
const controlsIn = (room: HTMLElement): Taken[] =>
  [...room.querySelectorAll('[data-floats]')].flatMap((panel) => {
    const { y, height } = boxIn(room, panel);
    return drawnElements(panel, 'button, input')
      .map((control) => boxIn(room, control))
      .filter((box) => box.y < y + height && box.y + box.height > y)
      .map((box) => ({ ...box, weight: BUTTONS_WEIGH }));
  });

/** As the `ref` of the chart's notes: each moves to where it covers neither buttons, panels nor popups. Buttons stay. */
export function besideAll(notes: HTMLElement | null) {
  if (!notes) return;
  const settle = () => {
    const { room } = useChartRoom.getState();
    if (!room) return;
    const chart = { width: room.clientWidth, height: room.clientHeight };
    const taken = [...buttonsIn(room, notes), ...panelsIn(room, notes), ...popupsIn(room)];
    const controls = controlsIn(room);
    const first = notes.querySelectorAll(':scope > [data-first-note]');
    for (const note of new Set([...first, ...notes.children])) {
      if (!(note instanceof HTMLElement) || note.matches('[data-keep-free]')) continue;
      note.style.translate = '';
      const box = boxIn(room, note);
      if (box.height === 0) continue;
      const { x, y, covered } = bestPlace(box, chart, [...taken, ...controls]);
      const isShown = covered === 0 || !note.matches('[data-last-note]');
      note.style.visibility = isShown ? '' : 'hidden';
      note.toggleAttribute('data-note', isShown);
      if (!isShown) continue;
      note.style.translate = `${x - box.x}px ${y - box.y}px`;
      taken.push({ ...box, x, y, weight: 1 });
    }
  };
  const observer = new ResizeObserver(settle);
  observer.observe(notes);
  const stop = useChartRoom.subscribe(settle);
  return () => {
    observer.disconnect();
    stop();
  };
}

/**
 * Follows the pointer until it is let go: `onMove` gets the new place of what is dragged, `onEnd` whether it moved at all.
 * The listeners are the window's, so that the drag goes on when what was pressed is drawn anew.
 */
export function dragFrom(
  { clientX, clientY, pointerId }: ReactPointerEvent,
  start: Place,
  onMove: (place: Place) => void,
  onEnd?: (moved: boolean) => void,
) {
  let moved = false;
  const move = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    const [dx, dy] = [event.clientX - clientX, event.clientY - clientY];
    moved ||= Math.hypot(dx, dy) > CLICK_PX;
    if (moved) onMove({ x: start.x + dx, y: start.y + dy });
  };
  const end = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    window.removeEventListener('pointermove', move);
    window.removeEventListener('pointerup', end);
    window.removeEventListener('pointercancel', end);
    onEnd?.(moved);
    tellMove();
  };
  window.addEventListener('pointermove', move);
  window.addEventListener('pointerup', end);
  window.addEventListener('pointercancel', end);
}

/**
 * Keeps an element at its place over the chart, and within it when either changes its size. `ref` goes onto the element,
 * `handle` onto what it is dragged by. Without a place it stands where the style sheet says. `leastPx` of its height are always seen.
 */
export function useFloating<Floats extends HTMLElement>(
  place: Place | null,
  onPut: (place: Place) => void,
  leastPx = USEFUL_PX,
) {
  const room = useChartRoom((s) => s.room);
  const ref = useRef<Floats>(null);
  const { x, y } = place ?? {};
  useLayoutEffect(() => {
    const element = ref.current;
    if (!room || !element || x === undefined || y === undefined) return;
    const settle = () => {
      element.style.removeProperty('--free-height');
      const { width, height } = boxIn(room, element);
      const free = roomForPanels(room);
      const inside = placeInside({ x, y, width, height }, free, leastPx);
      element.style.left = `${inside.x}px`;
      element.style.top = `${inside.y}px`;
      const heightPx = Math.max(
        free.height - GAP - inside.y,
        Math.min(USEFUL_PX, room.clientHeight - GAP - inside.y),
      );
      element.style.setProperty('--free-height', `${heightPx}px`);
      tellMove();
    };
    settle();
    const observer = new ResizeObserver(settle);
    observer.observe(room);
    observer.observe(element);
    return () => {
      observer.disconnect();
      element.style.left = '';
      element.style.top = '';
      element.style.removeProperty('--free-height');
      tellMove();
    };
  }, [room, x, y, leastPx]);
  const onPointerDown = useCallback(
    (event: ReactPointerEvent) => {
      const isControl = (event.target as Element).closest('button, input, a');
      if (event.button !== 0 || isControl || !room || !ref.current) return;
      dragFrom(event, boxIn(room, ref.current), onPut);
    },
    [room, onPut],
  );
  return { ref, handle: { onPointerDown } };
}
