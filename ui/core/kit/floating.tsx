import {
  createContext,
  type PointerEvent,
  type RefObject,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { create } from 'zustand';
import {
  type Box,
  BUTTONS_WEIGH,
  bestPlace,
  freeBox,
  freePlace,
  GAP,
  heightAt,
  type Place,
  SIGHT_PX,
  type Taken,
  USEFUL_PX,
} from './freePlace';

/** The chart, over which panels float wherever they are drawn from. */
export const useChartRoom = create<{
  room: HTMLElement | null;
  /** Legends shrink to their icons there. */
  isLow: boolean;
  /** Counts what comes onto the chart and has its place there: the panels make way for it. */
  changes: number;
  /** Counts what panels do: the notes make way for them. */
  moves: number;
}>()(() => ({ room: null, isLow: false, changes: 0, moves: 0 }));

const makeWay = () => useChartRoom.setState(({ changes }) => ({ changes: changes + 1 }));
export const tellMove = () => useChartRoom.setState(({ moves }) => ({ moves: moves + 1 }));

/** Height below which a chart counts as low: that of a small window once an alarm or the instruments take of it. */
const LOW_PX = 600;

/** As the `ref` of the chart. */
export function chartRoom(room: HTMLElement | null) {
  useChartRoom.setState({ room });
  if (!room) return;
  const observer = new ResizeObserver(() => useChartRoom.setState({ isLow: room.clientHeight < LOW_PX }));
  observer.observe(room);
  return () => {
    observer.disconnect();
    useChartRoom.setState({ room: null });
  };
}

/** The chart button that opened a panel, which stands at its left. */
export const OpenedBy = createContext<RefObject<HTMLElement | null> | null>(null);

/** Marks whatever no panel may cover: the chart's own buttons, the forecast's time. */
export const keepFree = { 'data-keep-free': true };

/** For what comes onto the chart by itself and is to be kept free, or moves there: the panels make way for it. */
export function useMakeWay(...movedBy: readonly unknown[]) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever moves it
  useEffect(makeWay, movedBy);
}

/** Marks a legend's icon: panels may lie over it, notes don't. */
export const ICON = 'data-icon';

let stack: HTMLElement[] = [];

/** As the `ref` of what has its place on the chart and grows there: the panels make way for it, or fold. */
export function growsInPlace(element: HTMLElement | null) {
  if (!element) return;
  let height = 0;
  const observer = new ResizeObserver(() => {
    makeWay();
    const { room } = useChartRoom.getState();
    if (room && element.offsetHeight > height)
      for (const panel of element.querySelectorAll(`[${GIVES_WAY}]`))
        foldCovered(room, boxIn(room, panel), panel);
    height = element.offsetHeight;
  });
  observer.observe(element);
  return () => {
    observer.disconnect();
    makeWay();
  };
}

function raise(element: HTMLElement) {
  stack = [...stack.filter((other) => other !== element && other.isConnected), element];
  stack.forEach((each, rank) => {
    each.style.zIndex = `calc(var(--layer-panels) + ${rank})`;
  });
}

/** As a `ref`: what is opened or pressed comes to lie above the other panels. */
export function raisedByPress(element: HTMLElement | null) {
  if (!element) return;
  const onPress = () => raise(element);
  onPress();
  element.addEventListener('pointerdown', onPress, true);
  return () => element.removeEventListener('pointerdown', onPress, true);
}

/** Where the sailor has put panels, by their names, for as long as the window is open. */
const putPlaces = new Map<string, Place>();

/** Drag threshold: a press that moves less is a click. */
const CLICK_PX = 3;
const HEAD_PX = 36;
/** With its frame. */
const FOLDED_PX = HEAD_PX + 4;
/** Enough of a panel to take hold of it again. */
const HOLD_PX = 60;
/** From a chart button to the panel that it opens. */
const BESIDE_PX = 6;
const HEADS_WEIGH = 5;

function boxIn(room: HTMLElement, element: Element): Box {
  const { left, top } = room.getBoundingClientRect();
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x - left, y: y - top, width, height };
}

/** Everything so marked, but the element that looks for its place. */
const marked = (room: HTMLElement, mark: string, but?: HTMLElement) =>
  [...room.querySelectorAll(`[${mark}]`)].filter((other) => other !== but).map((other) => boxIn(room, other));

const buttonsIn = (room: HTMLElement, but: HTMLElement): Taken[] =>
  marked(room, 'data-keep-free', but).map((box) => ({ ...box, weight: BUTTONS_WEIGH }));

/** The head of a panel counts more than the rest of it: while that is seen, a press has the panel back. */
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
  const others = ['data-keep-free', 'data-note', ICON].flatMap((mark) => marked(room, mark));
  const all = [...panels, ...others];
  const isEmpty = !isAllSeen && panels.length === 0;
  for (let leastPx = USEFUL_PX; leastPx > 1 && !isEmpty; leastPx /= 2) {
    const free = freeBox(chart, all, leastPx);
    if (free) return free;
  }
  return { x: 0, y: 0, ...chart };
}

const GIVES_WAY = 'data-gives-way';
const COVERED = 'covered';

const CLEARED = 'chart-cleared';
let isCleared = false;

/** As a `ref`: folds when something else needs the room. */
export function useGivesWay(fold: () => void) {
  const latest = useRef(fold);
  latest.current = fold;
  return useCallback((element: HTMLElement | null) => {
    if (!element) return;
    const onCovered = () => latest.current();
    element.setAttribute(GIVES_WAY, '');
    element.addEventListener(COVERED, onCovered);
    // Nobody has pressed anything yet: the program opens by itself what was open before.
    if (isCleared && !navigator.userActivation.hasBeenActive) onCovered();
    return () => element.removeEventListener(COVERED, onCovered);
  }, []);
}

/** Folds all that can be folded, and closes dialogs and popups, so that the chart is seen. The sailor opens again what is wanted. */
export function clearChart() {
  isCleared = true;
  for (const part of document.querySelectorAll(`[${GIVES_WAY}]`)) part.dispatchEvent(new Event(COVERED));
  document.dispatchEvent(new Event(CLEARED));
}

/** For what lies over the chart and can't be folded. */
export function useWhenCleared(close: () => void) {
  const onCleared = useEffectEvent(close);
  useEffect(() => {
    document.addEventListener(CLEARED, onCleared);
    return () => document.removeEventListener(CLEARED, onCleared);
  }, []);
}

const touches = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

/** On a full chart what opens folds the panels that it covers. */
function foldCovered(room: HTMLElement, place: Box, panel: Element) {
  for (const other of room.querySelectorAll(`[${GIVES_WAY}]`))
    if (other !== panel && touches(boxIn(room, other), place)) other.dispatchEvent(new Event(COVERED));
}

/** Leaves the chart the room of what stands below it. */
function foldBelow(room: HTMLElement) {
  for (const part of document.querySelectorAll(`[${GIVES_WAY}]`))
    if (!room.contains(part)) part.dispatchEvent(new Event(COVERED));
}

/** How far away from something on the chart the next place is at which it covers neither buttons nor panels. */
export function wayToFreePlace(room: HTMLElement, element: HTMLElement, below: number): Place {
  const box = boxIn(room, element);
  const chart = { width: room.clientWidth, height: room.clientHeight };
  const taken = [...buttonsIn(room, element), ...panelsIn(room, element)];
  const free = bestPlace({ ...box, height: box.height + below }, chart, taken);
  return { x: free.x - box.x, y: free.y - box.y };
}

/**
 * Marks what belongs to a place on the chart: the notes make way for it, whenever `tellMove` says that it has moved.
 */
export const POPUP = 'data-popup';

const popupsIn = (room: HTMLElement): Taken[] =>
  [...marked(room, POPUP), ...marked(room, ICON)].map((box) => ({ ...box, weight: HEADS_WEIGH }));

/** Marks the notes that matter: they have the first choice of place, and lie above panels, but not on their buttons. */
export const firstNote = { 'data-first-note': true };

/** Marks a note that is shown only where there is room for it. */
export const lastNote = { 'data-last-note': true };

/** Buttons and fields in panels. */
const controlsIn = (room: HTMLElement): Taken[] =>
  [...room.querySelectorAll('[data-floats] :is(button, input)')].map((control) => ({
    ...boxIn(room, control),
    weight: BUTTONS_WEIGH,
  }));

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

/** Negative places are counted from the chart's right and lower edge. */
function startIn(
  room: HTMLElement,
  { width, height }: Box,
  wish: Place,
  openedBy: HTMLElement | null,
): Place {
  if (openedBy) {
    const button = boxIn(room, openedBy);
    return { x: button.x - width - BESIDE_PX, y: button.y };
  }
  return {
    x: wish.x < 0 ? room.clientWidth + wish.x - width : wish.x,
    y: wish.y < 0 ? room.clientHeight + wish.y - height : wish.y,
  };
}

/** Where a chart is too narrow to show anything beside a panel, its upper part stays free. */
const sightAbove = ({ width }: Pick<Box, 'width'>, panel: Box): Taken[] =>
  width - panel.width < 2 * SIGHT_PX ? [{ x: 0, y: 0, width, height: SIGHT_PX, weight: BUTTONS_WEIGH }] : [];

/** What belongs to another chart at the left. */
const leftPart = ({ width, height }: Pick<Box, 'width' | 'height'>, share: number): Taken[] =>
  share > 0 ? [{ x: 0, y: 0, width: share * width, height, weight: HEADS_WEIGH }] : [];

function stand(panel: HTMLElement, { x, y }: Place, height?: number) {
  panel.style.left = `${x}px`;
  panel.style.top = `${y}px`;
  panel.style.setProperty('--free-height', height ? `${height}px` : `calc(100% - ${y + GAP}px)`);
}

interface FloatingOptions {
  /** The sailor knows it there: it looks for no other place. */
  isExpectedThere?: boolean;
  leavesSight?: boolean;
  leavesLeft?: number;
  /** Called with the place that it was dragged to. */
  onPut?: (place: Place) => void;
}

/**
 * Gives an element its place over the chart: a free one near the wished one when it opens, and from then on the one to
 * which the sailor drags it. It stays within reach when the chart gets smaller. `ref` goes onto the element, `handle`
 * onto what it is dragged by, and `wasDragged` tells a click on that from the end of a drag. What the sailor expects at
 * its place doesn't look for another. What speaks of a place on the chart leaves some of a small chart in sight, and what
 * serves a second chart the share of the width where the first one stands.
 */
export function useFloating<Floats extends HTMLElement>(
  name: string,
  wish: Place,
  { isExpectedThere = false, leavesSight = false, leavesLeft = 0, onPut }: FloatingOptions = {},
) {
  const room = useChartRoom((s) => s.room);
  const openedBy = useContext(OpenedBy);
  const ref = useRef<Floats>(null);
  const drag = useRef<{ pointer: Place; panel: Place; moved: boolean }>(null);
  const wasDragged = useRef(false);
  /** Position after a drag; null until then, and the panel finds its own. */
  const home = useRef<Place>(putPlaces.get(name) ?? (isExpectedThere ? wish : null));
  const { x: wishX, y: wishY } = wish;

  useLayoutEffect(() => {
    const panel = ref.current;
    if (!panel || !room) return;
    let width = Number.POSITIVE_INFINITY;
    let wishedHeight = 0;
    const settle = (why: 'opened' | 'new room' | 'new content') => {
      panel.style.removeProperty('--free-height');
      const box = boxIn(room, panel);
      const isWider = box.width > width;
      width = box.width;
      wishedHeight = Math.min(box.height, USEFUL_PX);
      const chart = { width: room.clientWidth, height: room.clientHeight };
      const sight = [...(leavesSight ? sightAbove(chart, box) : []), ...leftPart(chart, leavesLeft)];
      if (!home.current) {
        const start = startIn(room, box, { x: wishX, y: wishY }, openedBy?.current ?? null);
        const taken = [...sight, ...buttonsIn(room, panel), ...panelsIn(room, panel)];
        const free = freePlace({ ...box, ...start }, chart, taken);
        return stand(panel, free, free.height);
      }
      const height = why === 'opened' ? box.height : Math.min(box.height, USEFUL_PX);
      const stays = why === 'new content' && !isWider && home.current.x + box.width <= chart.width;
      const taken = [...sight, ...(stays ? [] : buttonsIn(room, panel))];
      const { x, y } = freePlace({ ...box, height, ...home.current }, chart, taken);
      const place = stays ? { x: home.current.x, y } : { x, y };
      const useful = { ...box, ...place, height: Math.min(box.height, USEFUL_PX) };
      // The others make way for what is kept free.
      const isFirst = panel.hasAttribute('data-keep-free');
      const neighbours = [...buttonsIn(room, panel), ...(isFirst ? [] : panelsIn(room, panel))];
      stand(panel, place, heightAt(useful, chart, neighbours));
    };
    let isOpen = false;
    let isFolded = true;
    let gaveWay = false;
    const observer = new ResizeObserver((changes) => {
      if (drag.current) return;
      const isRoom = changes.some(({ target }) => target === room);
      settle(isOpen ? (isRoom ? 'new room' : 'new content') : 'opened');
      const isLastInNewRoom = isRoom && isOpen && stack.at(-1) === panel;
      isOpen = true;
      if (gaveWay || panel.hasAttribute('data-keep-free')) makeWay();
      else tellMove();
      gaveWay = false;
      const opens = isFolded && panel.offsetHeight > FOLDED_PX;
      isFolded = panel.offsetHeight <= FOLDED_PX;
      const place = boxIn(room, panel);
      if (panel.hasAttribute(GIVES_WAY) && buttonsIn(room, panel).some((button) => touches(button, place))) {
        const isWanted = leavesSight || navigator.userActivation.isActive; // somebody has just pressed for it
        if (opens && isWanted) foldBelow(room);
        else if (isRoom && !isFolded) panel.dispatchEvent(new Event(COVERED));
      }
      if (!(opens && !putPlaces.has(name)) && !isLastInNewRoom) return;
      foldCovered(room, { ...place, height: Math.max(place.height, wishedHeight) }, panel);
    });
    const onPress = () => {
      const { x, y } = boxIn(room, panel);
      home.current ??= { x, y };
    };
    const release = raisedByPress(panel);
    const stopMakingWay = useChartRoom.subscribe(({ changes }, before) => {
      if (changes === before.changes || !isOpen || drag.current) return;
      settle('new room');
      tellMove();
    });
    // Its head looks for a place of its own.
    const onCovered = () => {
      home.current = null;
      gaveWay = true;
    };
    panel.addEventListener(COVERED, onCovered);
    observer.observe(room);
    observer.observe(panel);
    panel.addEventListener('pointerdown', onPress, true);
    return () => {
      observer.disconnect();
      panel.removeEventListener('pointerdown', onPress, true);
      panel.removeEventListener(COVERED, onCovered);
      release?.();
      stopMakingWay();
      tellMove();
    };
  }, [room, openedBy, name, wishX, wishY, leavesSight, leavesLeft]);

  const handle = {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      if (event.button !== 0 || !home.current) return;
      const onControl = (event.target as Element).closest('button, input, a');
      if (onControl && onControl !== event.currentTarget) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      const { offsetLeft: x = 0, offsetTop: y = 0 } = ref.current ?? {};
      drag.current = { pointer: { x: event.clientX, y: event.clientY }, panel: { x, y }, moved: false };
      wasDragged.current = false;
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      const from = drag.current;
      if (!from || !room || !ref.current) return;
      const dx = event.clientX - from.pointer.x;
      const dy = event.clientY - from.pointer.y;
      from.moved ||= Math.abs(dx) > CLICK_PX || Math.abs(dy) > CLICK_PX;
      if (!from.moved) return;
      home.current = {
        x: Math.max(GAP, Math.min(from.panel.x + dx, room.clientWidth - HOLD_PX)),
        y: Math.max(GAP, Math.min(from.panel.y + dy, room.clientHeight - HEAD_PX)),
      };
      putPlaces.set(name, home.current);
      stand(ref.current, home.current);
    },
    onPointerUp() {
      wasDragged.current = drag.current?.moved ?? false;
      if (wasDragged.current && home.current) onPut?.(home.current);
      drag.current = null;
      tellMove();
    },
    onPointerCancel() {
      drag.current = null;
    },
  };
  return { ref, handle, wasDragged: () => wasDragged.current };
}
