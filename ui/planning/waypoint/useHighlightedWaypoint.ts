import { create } from 'zustand';

/** Index of the active route's waypoint that the sailor points at or chooses in a panel, such as the timeline; else null. */
export const useHighlightedWaypoint = create<{ index: number | null }>()(() => ({ index: null }));

export const highlightWaypoint = (index: number | null) => useHighlightedWaypoint.setState({ index });
