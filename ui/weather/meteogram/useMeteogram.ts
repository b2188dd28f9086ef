import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';

/** The place whose meteogram is open; null without one. */
export const useMeteogram = create<{ at: LatLng | null }>()(() => ({ at: null }));

export const openMeteogram = (at: LatLng) => useMeteogram.setState({ at });
export const closeMeteogram = () => useMeteogram.setState({ at: null });
