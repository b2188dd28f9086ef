import { create } from 'zustand';
import { foldOpenPanel } from '../session/chartPanels';
import { type Box, freeBox, GAP_PX, overlaps, USEFUL_PX } from './freePlace';

/** The element that contains the chart, with the panels and notes over it. Null while there is no chart. */
export const useChartRoom = create<{
  room: HTMLElement | null;
  /** Counts moves of panels and popups. The chart's notes are repositioned at each. */
  moves: number;
}>()(() => ({ room: null, moves: 0 }));

/** Has the chart's notes repositioned. Call it after moving a panel or a popup. */
export const notifyMove = () => useChartRoom.setState(({ moves }) => ({ moves: moves + 1 }));

/** Calls `onResize` now and whenever the element changes its size. Returns the clean-up. */
function observeSize(element: Element, onResize: () => void): () => void {
  const observer = new ResizeObserver(onResize);
  observer.observe(element);
  return () => observer.disconnect();
}

/** Height below which the chart has only room for the large buttons and the panels' heads. Then it has the attribute `data-low`. */
const LOW_PX = 150;

/** Ref callback of the chart's element. */
export function chartRoomRef(room: HTMLElement | null) {
  useChartRoom.setState({ room });
  if (!room) return;
  const stopObserving = observeSize(room, () => {
    room.toggleAttribute('data-low', room.clientHeight < LOW_PX);
    notifyMove();
  });
  return () => {
    stopObserving();
    useChartRoom.setState({ room: null });
  };
}

/** Attributes of the chart's own buttons and of the forecast's time: popups and notes don't cover them. */
export const keepFree = { 'data-keep-free': true };

/** Attributes of the column of large buttons. Panels stay to the left of it. */
export const largeButtons = { 'data-large-buttons': true };

/** Attributes of a panel that hides a part of the chart. */
export const floats = { 'data-floats': true };

/** Attributes of the second chart of a split view, which hides a part of the first. */
export const secondChart = { 'data-second-chart': true };

/** Attribute of a popup: notes don't cover it. The popup must call `notifyMove` when it moves. */
export const POPUP = 'data-popup';

/** Attributes of an important note: it is placed first, and may cover panels, but not their buttons. */
export const firstNote = { 'data-first-note': true };

/** Attributes of a note that is only shown where there is room for it. */
export const lastNote = { 'data-last-note': true };

/**
 * Ref callback of an element that notes must not cover: they are repositioned when it appears, changes its size or disappears.
 */
export function notifyMoveRef(element: HTMLElement | null) {
  if (!element) return;
  const stopObserving = observeSize(element, notifyMove);
  return () => {
    stopObserving();
    notifyMove();
  };
}

/** Ref callback of the large buttons. On a low chart they are in several columns. Panels stay to the left of them. */
export function chartButtonsRef(buttons: HTMLElement | null) {
  if (!buttons) return;
  return observeSize(buttons, () => {
    const { room } = useChartRoom.getState();
    if (room) {
      const buttonsPx = room.clientWidth - roomForPanels(room).width;
      room.style.setProperty('--left-of-buttons', `${buttonsPx + GAP_PX}px`);
    }
    notifyMove();
  });
}

/** Ref callback of the element at the chart's lower edge, the chart's foot. Panels end above it. */
export function chartFootRef(foot: HTMLElement | null) {
  if (!foot) return;
  return observeSize(foot, () => {
    const { room } = useChartRoom.getState();
    room?.style.setProperty('--chart-foot', `${ATTRIBUTION_PX + foot.offsetHeight + GAP_PX}px`);
    notifyMove();
  });
}

/** Height of the line with the chart's sources, at its lower edge. */
const ATTRIBUTION_PX = 28;

/** An element's box, relative to the chart's upper left. */
export function boxIn(room: HTMLElement, element: Element): Box {
  const { left, top } = room.getBoundingClientRect();
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x - left, y: y - top, width, height };
}

/** The part of the chart that panels may cover: left of the large buttons and above the chart's foot. */
export function roomForPanels(room: HTMLElement): Pick<Box, 'width' | 'height'> {
  const edges = [...room.querySelectorAll('[data-large-buttons] > *')]
    .filter((button) => button.checkVisibility())
    .map((button) => boxIn(room, button).x);
  const footPx = Number.parseFloat(room.style.getPropertyValue('--chart-foot')) || ATTRIBUTION_PX;
  return { width: Math.min(room.clientWidth, ...edges), height: room.clientHeight - footPx + GAP_PX };
}

/** The boxes of all visible elements on the chart with that attribute, except one. */
export const boxesWith = (room: HTMLElement, attribute: string, except?: HTMLElement): Box[] =>
  [...room.querySelectorAll(`[${attribute}]`)]
    .filter((element) => element !== except && element.checkVisibility())
    .map((element) => boxIn(room, element));

/**
 * The largest part of the chart that nothing covers. While no panel is open, that is the whole chart: buttons and notes
 * alone don't count, unless `mustSeeAll`.
 */
export function uncoveredChart(mustSeeAll = false): Box | null {
  const { room } = useChartRoom.getState();
  if (!room) return null;
  const chart = { width: room.clientWidth, height: room.clientHeight };
  const panels = [...boxesWith(room, 'data-floats'), ...boxesWith(room, 'data-second-chart')];
  const buttonsAndNotes = [...boxesWith(room, 'data-keep-free'), ...boxesWith(room, 'data-note')];
  const isWholeFree = !mustSeeAll && panels.length === 0;
  // If no part of a useful size is free, accepts ever smaller ones.
  for (let minPx = USEFUL_PX; minPx > 1 && !isWholeFree; minPx /= 2) {
    const free = freeBox(chart, [...panels, ...buttonsAndNotes], minPx);
    if (free) return free;
  }
  return { x: 0, y: 0, ...chart };
}

/**
 * Folds the open panel if less than this size of the chart is free beside it. Called when a press shows something on the chart.
 */
export function makeRoom({ width, height }: Pick<Box, 'width' | 'height'>) {
  const free = uncoveredChart();
  if (free && (free.width < width || free.height < height)) foldOpenPanel();
}

/** Folds the open panel if it covers any of the elements that match the selector. */
export function foldPanelOver(selector: string) {
  const { room } = useChartRoom.getState();
  if (!room) return;
  const panels = boxesWith(room, 'data-floats');
  const isCovered = (element: Element) => panels.some((panel) => overlaps(panel, boxIn(room, element)));
  if ([...room.querySelectorAll(selector)].some(isCovered)) foldOpenPanel();
}
