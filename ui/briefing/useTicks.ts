import * as v from 'valibot';
import { create } from 'zustand';
import { offerUndo } from '../core/kit/undo';
import { storedValue } from '../core/store/storedValue';
import { checklistTexts } from './briefingTexts';

/** When the sailor ticked an item, by its id. */
const Ticks = v.record(v.string(), v.number());
export type Ticks = v.InferOutput<typeof Ticks>;

const stored = storedValue('brivanta-checklist-ticks', v.record(v.string(), Ticks), {});

interface TicksStore {
  /** By route. They outlast a new forecast and a restart. */
  ofRoute: Readonly<Record<string, Ticks>>;
  toggle(routeId: string, itemId: string): void;
  /** The sailor is offered to have them back, beside those set since. */
  clear(routeId: string): void;
}

export const useTicks = create<TicksStore>()((set, get) => {
  const change = (routeId: string, ticks: Ticks) => {
    const { [routeId]: _, ...others } = get().ofRoute;
    const ofRoute = Object.keys(ticks).length > 0 ? { ...others, [routeId]: ticks } : others;
    set({ ofRoute });
    stored.write(ofRoute);
  };
  return {
    ofRoute: stored.read(),
    toggle(routeId, itemId) {
      const { [itemId]: tickedAt, ...others } = get().ofRoute[routeId] ?? {};
      change(routeId, tickedAt === undefined ? { ...others, [itemId]: Date.now() } : others);
    },
    clear(routeId) {
      const before = get().ofRoute[routeId];
      if (!before) return;
      change(routeId, {});
      offerUndo({ text: checklistTexts.cleared }, () =>
        change(routeId, { ...before, ...get().ofRoute[routeId] }),
      );
    },
  };
});
