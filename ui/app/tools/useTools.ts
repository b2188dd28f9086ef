import { create } from 'zustand';
import { type LatLng, pathLengthNm } from '../../../common/sphere';
import type { HeadFigure } from '../../core/feature';
import { formatNumber, hemisphereTexts } from '../../core/i18n/format';
import { openPanel, pressTool } from '../../core/session/chartPanels';
import { showPlace } from '../../core/session/useFlyTo';

interface Tools {
  isMeasuring: boolean;
  /** The points of the measured line. */
  measured: readonly LatLng[];
  goToIsOpen: boolean;
  /** The name that "Go to" opens with, to search online for it. */
  wantedName: string;
  /** Whether the next click on the chart is taken as a position. */
  isPicking: boolean;
}

/** The chart's own tools. Measuring and picking exclude each other: both use the next click. */
export const useTools = create<Tools>()(() => ({
  isMeasuring: false,
  measured: [],
  goToIsOpen: false,
  wantedName: '',
  isPicking: false,
}));

const set = useTools.setState;

export function pressMeasure() {
  if (pressTool('measure')) set({ isMeasuring: true, isPicking: false });
  else endMeasuring();
}

export const endMeasuring = () => set({ isMeasuring: false, measured: [] });

/** The measured length, for the panel's head. */
export function useMeasuredLength(): HeadFigure | null {
  const measured = useTools((s) => s.measured);
  return measured.length > 1 ? { text: `${formatNumber(pathLengthNm(measured), 2)} NM` } : null;
}

export const measure = (point: LatLng) => set(({ measured }) => ({ measured: [...measured, point] }));
export const undoMeasured = () => set(({ measured }) => ({ measured: measured.slice(0, -1) }));
export const clearMeasured = () => set({ measured: [] });

export const pressGoTo = () => set({ goToIsOpen: pressTool('goTo'), isPicking: false, wantedName: '' });
export const closeGoTo = () => set({ goToIsOpen: false, isPicking: false, wantedName: '' });

/** Opens "Go to" with a name that isn't on board, which it searches online. */
export function searchOnline(wantedName: string) {
  openPanel('goTo');
  set({ goToIsOpen: true, isPicking: false, wantedName });
}

export const startPicking = () => {
  endMeasuring();
  set({ isPicking: true });
};
export const cancelPicking = () => set({ isPicking: false });

/** Shows the clicked position and dispatches it as text, which the go-to panel puts into its field. */
export function pickCoordinates({ lat, lng }: LatLng) {
  showPlace(lat, lng);
  cancelPicking();
  window.dispatchEvent(new CustomEvent('coordinate-picked', { detail: hemisphereTexts({ lat, lng }) }));
}
