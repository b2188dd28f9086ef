import { create } from 'zustand';

/** Which kinds of places a layer shows, with the actions of its `FilterLegend`. */
export interface KindFilter {
  visible: ReadonlySet<string>;
  toggle(kind: string): void;
  showAll(): void;
  hideAll(): void;
}

/** Creates the store of a layer's filter. It isn't saved: after each start all kinds are visible. */
export const createKindFilter = (kinds: readonly string[]) =>
  create<KindFilter>()((set, get) => ({
    visible: new Set(kinds),
    toggle(kind) {
      const visible = new Set(get().visible);
      if (!visible.delete(kind)) visible.add(kind);
      set({ visible });
    },
    showAll: () => set({ visible: new Set(kinds) }),
    hideAll: () => set({ visible: new Set() }),
  }));
