import { create } from 'zustand';

export interface KindFilter {
  visible: ReadonlySet<string>;
  toggle(kind: string): void;
  showAll(): void;
  hideAll(): void;
}

/** Which kinds of a layer are shown. Every start shows all. */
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
