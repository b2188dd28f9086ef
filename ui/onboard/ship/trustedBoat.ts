import { create } from 'zustand';
import type { Boat } from '../../core/session/useBoat';

/** The boat without wrong fixes: as she was at the last right one. `followBoat` keeps it up to date. Null just after the start. */
export const useTrustedBoat = create<{ boat: Boat | null }>()(() => ({ boat: null }));
