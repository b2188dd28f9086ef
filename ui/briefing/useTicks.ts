import * as v from 'valibot';
import { create } from 'zustand';
import { withoutKey } from '../../common/withoutKey';
import { offerUndo } from '../core/kit/undo';
import { followOtherWindows } from '../core/store/smallStore';
import { storedValue } from '../core/store/storedValue';
import { checklistTexts } from './briefingTexts';

/** Times in ms when the sailor ticked an item, by the item's id. */
const Ticks = v.record(v.string(), v.number());
export type Ticks = v.InferOutput<typeof Ticks>;

const KEY = 'brivanta-checklist-ticks';
const stored = storedValue(KEY, v.record(v.string(), Ticks), {});

interface TicksStore {
  /** By the route's id. Stored, so that they survive a restart. */
  byRoute: Readonly<Record<string, Ticks>>;
  toggle(routeId: string, itemId: string): void;
  /** Removes all ticks of a route, and offers to undo it. The undo keeps ticks set since. */
  clear(routeId: string): void;
}

/** The ticks of the passage checklists. */
export const useTicks = create<TicksStore>()((set, get) => {
  const setTicks = (routeId: string, ticks: Ticks) => {
    const others = withoutKey(get().byRoute, routeId);
    const byRoute = Object.keys(ticks).length > 0 ? { ...others, [routeId]: ticks } : others;
    set({ byRoute });
    stored.write(byRoute);
  };
  return {
    byRoute: stored.read(),
    toggle(routeId, itemId) {
      const ticks = get().byRoute[routeId] ?? {};
      setTicks(routeId, itemId in ticks ? withoutKey(ticks, itemId) : { ...ticks, [itemId]: Date.now() });
    },
    clear(routeId) {
      const before = get().byRoute[routeId];
      if (!before) return;
      setTicks(routeId, {});
      offerUndo({ text: checklistTexts.cleared }, () =>
        setTicks(routeId, { ...before, ...get().byRoute[routeId] }),
      );
    },
  };
});

/** Keeps the ticks up to date with changes in other windows. Returns the unsubscribe function. */
export const followTicks = () => followOtherWindows(KEY, () => useTicks.setState({ byRoute: stored.read() }));
