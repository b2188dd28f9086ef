import { create } from 'zustand';

/** The waypoint of the active route that a panel speaks of, counted from 0. */
export const useHighlightedWaypoint = create<{ index: number | null }>()(() => ({ index: null }));

export const highlightWaypoint = (index: number | null) => useHighlightedWaypoint.setState({ index });
