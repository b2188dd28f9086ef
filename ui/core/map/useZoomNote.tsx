import { useEffect, useId } from 'react';
import { create } from 'zustand';

/** Names of what the chart doesn't show completely at this zoom, by layer. */
export const useZoomNotes = create<Readonly<Record<string, string>>>()(() => ({}));

/** Adds a name to the hint "Zoom in to see all" beside the zoom buttons while the layer is incomplete. */
export function useZoomNote(name: string, isIncomplete: boolean) {
  const layer = useId();
  useEffect(() => {
    if (!isIncomplete) return;
    useZoomNotes.setState({ [layer]: name });
    return () => useZoomNotes.setState(({ [layer]: _, ...others }) => others, true);
  }, [layer, name, isIncomplete]);
}
