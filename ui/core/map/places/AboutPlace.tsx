import { type ComponentType, createContext, useContext } from 'react';
import type { CardPlace, CardView } from '../../feature';
import { Boundary } from '../../kit/Boundary';

interface ViewInCard extends Omit<CardView, 'view'> {
  View: ComponentType<{ place: CardPlace }>;
}

/** The views that features add to a place's card. The shell provides them, from the features' `cardViews`. */
export const CardViews = createContext<readonly ViewInCard[]>([]);

const viewsOf = (views: readonly ViewInCard[], place: CardPlace) =>
  views.map(({ id, View }) => (
    <Boundary key={id}>
      <View place={place} />
    </Boundary>
  ));

/** What the sailor wants to know first about a place: its wind, its tide, the way there. Put it at the top of every card. */
export const FirstAboutPlace = ({ place }: { place: CardPlace }) =>
  viewsOf(
    useContext(CardViews).filter(({ isOnTop }) => isOnTop),
    place,
  );

/** The features' other views for a place. Put it into every card of a harbour, an anchorage or a place of the user's own. */
export const AboutPlace = ({ place }: { place: CardPlace }) =>
  viewsOf(
    useContext(CardViews).filter(({ isOnTop }) => !isOnTop),
    place,
  );
