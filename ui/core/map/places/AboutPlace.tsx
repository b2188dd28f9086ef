import { type ComponentType, createContext, useContext } from 'react';
import type { CardPlace } from '../../feature';
import { Boundary } from '../../kit/Boundary';

/** The views that features add to a place's card. The shell provides them, from the features' `cardViews`. */
export const CardViews = createContext<readonly { id: string; View: ComponentType<{ place: CardPlace }> }[]>(
  [],
);

/** Shows the features' views for a place. Put it into every card of a harbour, an anchorage or a place of the user's own. */
export function AboutPlace({ place }: { place: CardPlace }) {
  return useContext(CardViews).map(({ id, View }) => (
    <Boundary key={id}>
      <View place={place} />
    </Boundary>
  ));
}
