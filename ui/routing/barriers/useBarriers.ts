import { create } from 'zustand';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { offerUndo, putBack } from '../../core/kit/undo';
import { followOtherWindows } from '../../core/store/smallStore';
import { BARRIERS_KEY, type RoutingBarrier, storedBarriers } from './barriers';
import { barriers as texts } from './texts';

interface BarriersStore {
  barriers: readonly RoutingBarrier[];
  /** The corners of the zone that is being drawn; null if none is. */
  drawn: readonly LatLng[] | null;
  startDrawing(): void;
  addCorner(corner: LatLng): void;
  /** Stores the zone if it has at least three corners. */
  finishDrawing(): void;
  cancelDrawing(): void;
  toggleBarrier(index: number): void;
  deleteBarrier(index: number): void;
}

/** Subscribes to changes of the zones in other windows. Returns the unsubscribe function. */
export const followBarriers = () =>
  followOtherWindows(BARRIERS_KEY, () => useBarriers.setState({ barriers: storedBarriers.read() }));

/** The forbidden zones, and the one that is being drawn. */
export const useBarriers = create<BarriersStore>()((set, get) => {
  function change(barriers: readonly RoutingBarrier[]) {
    set({ barriers });
    storedBarriers.write([...barriers]);
  }
  return {
    barriers: storedBarriers.read(),
    drawn: null,
    startDrawing: () => set({ drawn: [] }),
    addCorner({ lat, lng }) {
      const { drawn } = get();
      const last = drawn?.at(-1);
      const corner = { lat, lng: foldLongitude(lng) };
      // A double click sends two clicks at the same position, of which the second is ignored.
      if (!drawn || (last && last.lat === corner.lat && last.lng === corner.lng)) return;
      set({ drawn: [...drawn, corner] });
    },
    finishDrawing() {
      const { drawn, barriers } = get();
      if (!drawn || drawn.length < 3) return;
      change([...barriers, { enabled: true, points: [...drawn] }]);
      set({ drawn: null });
    },
    cancelDrawing: () => set({ drawn: null }),
    toggleBarrier: (index) =>
      change(get().barriers.map((zone, i) => (i === index ? { ...zone, enabled: !zone.enabled } : zone))),
    deleteBarrier(index) {
      const zone = get().barriers[index];
      if (!zone) return;
      change(get().barriers.filter((_, i) => i !== index));
      offerUndo({ text: texts.deleted, values: { number: index + 1 } }, () =>
        change(putBack(get().barriers, [[index, zone]])),
      );
    },
  };
});
