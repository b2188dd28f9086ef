import { type ComponentType, createContext, useContext } from 'react';
import type { Place } from '../feature';

/** The shell's view of all panels in a place. Features get it from here, since they can't import the shell. */
export const PanelsAtPlace = createContext<ComponentType<{ place: Place }>>(() => null);

/** Panels that other features add to a view of this one. */
export function PanelsIn({ place }: { place: Place }) {
  const PanelsAt = useContext(PanelsAtPlace);
  return <PanelsAt place={place} />;
}
