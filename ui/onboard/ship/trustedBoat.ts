import { create } from 'zustand';
import type { Boat } from '../../core/session/useBoat';

interface TrustedBoat {
  /** The boat as she was at the last right fix. Null just after the start. */
  boat: Boat | null;
  /** When she was first seen at a place that no earlier fix confirms, in milliseconds of the monotonic clock. */
  jumpedMs: number;
}

/** The boat without wrong fixes. `followBoat` keeps it up to date. */
export const useTrustedBoat = create<TrustedBoat>()(() => ({ boat: null, jumpedMs: 0 }));
