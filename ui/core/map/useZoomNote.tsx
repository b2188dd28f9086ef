import { useEffect, useId } from 'react';
import { create } from 'zustand';

/** The names of what the chart doesn't show in full at this zoom, by the layer that says so. */
export const useZoomNotes = create<Readonly<Record<string, string>>>()(() => ({}));

/** Says beside the zoom buttons that there is more of something than the chart shows. */
export function useZoomNote(name: string, isMissing: boolean) {
  const layer = useId();
  useEffect(() => {
    if (!isMissing) return;
    useZoomNotes.setState({ [layer]: name });
    return () => useZoomNotes.setState(({ [layer]: _, ...others }) => others, true);
  }, [layer, name, isMissing]);
}
