import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../../core/store/storedValue';

const CoastalApproachTarget = v.object({
  lat: v.pipe(v.number(), v.minValue(-90), v.maxValue(90)),
  lng: v.number(),
  name: v.optional(v.string()),
  /** Within it marks are sought. */
  radiusNm: v.fallback(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(15)), 5),
});
export type CoastalApproachTarget = v.InferOutput<typeof CoastalApproachTarget>;

const stored = storedValue<CoastalApproachTarget | null>(
  'brivanta-coastal-approach',
  v.nullable(CoastalApproachTarget),
  null,
);

const RADIUS_NM = 5;

interface CoastalApproach {
  target: CoastalApproachTarget | null;
  setTarget(lat: number, lng: number, name?: string): void;
  /** In whole miles from 1 to 15. */
  setRadius(radiusNm: number): void;
  clear(): void;
}

/** The place that the sailor wants to come in to. */
export const useCoastalApproach = create<CoastalApproach>()((set, get) => {
  const keep = (target: CoastalApproachTarget | null) => {
    set({ target });
    if (target) stored.write(target);
    else stored.remove();
  };
  return {
    target: stored.read(),
    setTarget: (lat, lng, name) =>
      keep({ lat, lng, ...(name && { name }), radiusNm: get().target?.radiusNm ?? RADIUS_NM }),
    setRadius(radiusNm) {
      const { target } = get();
      if (target) keep({ ...target, radiusNm: Math.max(1, Math.min(15, Math.round(radiusNm))) });
    },
    clear: () => keep(null),
  };
});
