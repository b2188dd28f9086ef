import { create } from 'zustand';
import type { Place } from '../kit/freePlace';

interface ChartPanels {
  /** The one that is open below the row of heads. */
  open: string | null;
  /** Those pulled out of the row, by id: where each stands on the chart. */
  out: Readonly<Record<string, Place>>;
}

/** Which panels over the chart are open. The rest of them are heads. */
export const useChartPanels = create<ChartPanels>()(() => ({ open: null, out: {} }));

const set = useChartPanels.setState;

/** The chart's upper right, at the left of the large buttons: where a panel that begins pulled out of the row stands first. */
export const BESIDE_BUTTONS: Place = { x: Number.POSITIVE_INFINITY, y: 64 };

const isOpenIn = ({ open, out }: ChartPanels, id: string) => open === id || id in out;

export const useIsPanelOpen = (id: string) => useChartPanels((s) => isOpenIn(s, id));
export const isPanelOpen = (id: string) => isOpenIn(useChartPanels.getState(), id);

/** Opens a panel in the place of the one before. For presses only: what comes by itself comes as a head. */
export function openPanel(id: string) {
  if (!isPanelOpen(id)) set({ open: id });
}

/** Back to its head. The panel keeps what was typed. */
export function foldPanel(id: string) {
  set(({ open, out: { [id]: _, ...out } }) => ({ open: open === id ? null : open, out }));
}

export const foldOpenPanel = () => set({ open: null });
export const foldAllPanels = () => set({ open: null, out: {} });

/** Pulls a panel out of the row, or moves it: it stays there, open beside the others. */
export const putPanel = (id: string, place: Place) =>
  set(({ open, out }) => ({ open: open === id ? null : open, out: { ...out, [id]: place } }));

/**
 * For the button of a tool. Its panel opens with it; a press while that is open ends the tool, and one while it is
 * folded brings it back. Returns whether the tool is in use now.
 */
export function pressTool(id: string): boolean {
  const begins = !isPanelOpen(id);
  if (begins) openPanel(id);
  else foldPanel(id);
  return begins;
}
