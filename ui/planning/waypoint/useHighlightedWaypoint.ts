import { create } from 'zustand';

/** Index of the active route's waypoint that a panel is about; null without one. */
export const useHighlightedWaypoint = create<{ index: number | null }>()(() => ({ index: null }));

export const highlightWaypoint = (index: number | null) => useHighlightedWaypoint.setState({ index });
