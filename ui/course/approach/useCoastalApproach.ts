/*
 * Holds the chosen place and its radius in a zustand store and keeps a saved copy of it. The saved
 * value is read once, when the store is created. After that each change goes through `save`, which
 * updates state and storage together.
 */
import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../../core/store/storedValue';

const RADIUS_NM = 5;

/**
 * A saved radius such as 7.5 or 20 fails its check and becomes 5, while the rest of the target is
 * kept.
 */
const CoastalApproachTarget = v.object({
  lat: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  lng: v.number(),
  name: v.optional(v.string()),
  /** Marks are shown within this distance. */
  radiusNm: v.fallback(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(15)), RADIUS_NM),
});
export type CoastalApproachTarget = v.InferOutput<typeof CoastalApproachTarget>;

const storedTarget = storedValue<CoastalApproachTarget | null>(
  'brivanta-coastal-approach',
  v.nullable(CoastalApproachTarget),
  null,
);

interface CoastalApproach {
  target: CoastalApproachTarget | null;
  setTarget(lat: number, lng: number, name?: string): void;
  /** In whole miles from 1 to 15. */
  setRadius(radiusNm: number): void;
  clear(): void;
}

/** The place near a harbour for which the sailor wants the bearings of marks. It is saved. */
export const useCoastalApproach = create<CoastalApproach>()((set, get) => {
  const save = (target: CoastalApproachTarget | null) => {
    set({ target });
    if (target) storedTarget.write(target);
    else storedTarget.remove();
  };
  return {
    target: storedTarget.read(),
    // An empty or absent name is left out altogether, so the name of the previous place doesn't
    // linger.
    setTarget: (lat, lng, name) =>
      save({ lat, lng, ...(name && { name }), radiusNm: get().target?.radiusNm ?? RADIUS_NM }),
    setRadius(radiusNm) {
      const { target } = get();
      // Rounds first, then clamps: 7.5 becomes 8, and 0.2 becomes 1.
      if (target) save({ ...target, radiusNm: Math.max(1, Math.min(15, Math.round(radiusNm))) });
    },
    clear: () => save(null),
  };
});
