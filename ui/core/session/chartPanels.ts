import { create } from 'zustand';
import type { Place } from '../kit/freePlace';

interface ChartPanels {
  /** Id of the panel that is open below the row of panel heads (icons with titles); null if none is. */
  open: string | null;
  /** Positions of the panels that were dragged out of the row, by id. */
  out: Readonly<Record<string, Place>>;
}

/** Which panels over the chart are open. All others are folded: only their heads (icon and title) are shown in the row. */
export const useChartPanels = create<ChartPanels>()(() => ({ open: null, out: {} }));

const set = useChartPanels.setState;

/** First position of a panel that starts outside the row: the chart's upper right, to the left of the large buttons. */
export const BESIDE_BUTTONS: Place = { x: Number.POSITIVE_INFINITY, y: 64 };

const isOpenIn = ({ open, out }: ChartPanels, id: string) => open === id || id in out;

export const useIsPanelOpen = (id: string) => useChartPanels((s) => isOpenIn(s, id));
export const isPanelOpen = (id: string) => isOpenIn(useChartPanels.getState(), id);

/**
 * Opens a panel in place of the one that is open. Call it only when the user has pressed something: a panel that opens by itself
 * would cover the chart.
 */
export function openPanel(id: string) {
  if (!isPanelOpen(id)) set({ open: id });
}

/** Folds a panel. Text typed into it is kept. */
export function foldPanel(id: string) {
  set(({ open, out: { [id]: _, ...out } }) => ({ open: open === id ? null : open, out }));
}

export const foldOpenPanel = () => set({ open: null });
export const foldAllPanels = () => set({ open: null, out: {} });

/** Places a panel on the chart, outside the row, where it stays open beside the others. */
export const putPanel = (id: string, place: Place) =>
  set(({ open, out }) => ({ open: open === id ? null : open, out: { ...out, [id]: place } }));

/** For the button of a tool with a panel: opens or folds the panel. Returns whether the tool is active now. */
export function pressTool(id: string): boolean {
  const isActive = !isPanelOpen(id);
  if (isActive) openPanel(id);
  else foldPanel(id);
  return isActive;
}
