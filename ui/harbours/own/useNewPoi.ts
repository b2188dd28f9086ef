import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';

interface PoiDialogs {
  /** Position of the place that is being created; null while the dialog is closed. */
  position: LatLng | null;
  /** The sailor's own place whose notes are being edited; null while the dialog is closed. */
  poiToEdit: SeaSeekPoi | null;
}

/** State of the two dialogs for the sailor's own places. At most one of them is open. */
export const useNewPoi = create<PoiDialogs>()(() => ({ position: null, poiToEdit: null }));

/** Opens the dialog that adds a place here. */
export const beginPoi = (position: LatLng) => useNewPoi.setState({ position, poiToEdit: null });
/** Opens the dialog that edits a place's notes. */
export const editNotes = (poiToEdit: SeaSeekPoi) => useNewPoi.setState({ position: null, poiToEdit });
/** Closes the open dialog. */
export const endPoi = () => useNewPoi.setState({ position: null, poiToEdit: null });
