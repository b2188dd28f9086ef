import { type ComponentType, createContext, useContext } from 'react';
import type { CardPlace } from '../../feature';
import { Boundary } from '../../kit/Boundary';

/** The views that features have registered for the cards of places. */
export const CardViews = createContext<readonly { id: string; View: ComponentType<{ place: CardPlace }> }[]>(
  [],
);

/** What the features have to say of a place. Whoever draws a harbour's card puts it in there. */
export function AboutPlace({ place }: { place: CardPlace }) {
  return useContext(CardViews).map(({ id, View }) => (
    <Boundary key={id}>
      <View place={place} />
    </Boundary>
  ));
}
