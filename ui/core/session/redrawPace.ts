import { create } from 'zustand';

/** What decides how often the boat's readings are redrawn. Fewer redraws save battery. */
export const useRedrawPace = create<{ anchor: boolean; night: boolean; instruments: boolean }>()(() => ({
  anchor: false,
  night: false,
  instruments: false,
}));

/** The shortest time between two redraws. Only the figures of the instruments change visibly within a second. */
export function redrawIntervalMs(): number {
  const { anchor, night, instruments } = useRedrawPace.getState();
  return instruments && !anchor && !night ? 200 : 1000;
}
