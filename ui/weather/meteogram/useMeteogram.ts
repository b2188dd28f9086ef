import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';

/** The place whose meteogram is open; null without one. */
export const useMeteogram = create<{ place: LatLng | null }>()(() => ({ place: null }));

export const openMeteogram = (place: LatLng) => useMeteogram.setState({ place });
export const closeMeteogram = () => useMeteogram.setState({ place: null });
