import { type ComponentType, createContext, useContext } from 'react';
import type { Place } from '../feature';

/**
 * The shell's component that shows all panels registered for a place. A context, because features can't import the
 * shell.
 */
export const PanelsAtPlace = createContext<ComponentType<{ place: Place }>>(() => null);

/** Shows the panels that other features have registered for a place within a feature's own view. */
export function PanelsIn({ place }: { place: Place }) {
  const PanelsAt = useContext(PanelsAtPlace);
  return <PanelsAt place={place} />;
}
