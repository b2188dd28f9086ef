import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';

interface PoiDialogs {
  /** Position of the place that is being created; null while the dialog is closed. */
  at: LatLng | null;
  /** The place whose notes are being edited; null while the dialog is closed. */
  poiToEdit: SeaSeekPoi | null;
}

/** Which dialog for the sailor's own places is open. At most one is. */
export const useNewPoi = create<PoiDialogs>()(() => ({ at: null, poiToEdit: null }));

export const beginPoi = (at: LatLng) => useNewPoi.setState({ at, poiToEdit: null });
export const changeNotes = (poiToEdit: SeaSeekPoi) => useNewPoi.setState({ at: null, poiToEdit });
/** Closes the open dialog. */
export const endPoi = () => useNewPoi.setState({ at: null, poiToEdit: null });
