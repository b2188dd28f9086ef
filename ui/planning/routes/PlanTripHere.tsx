/*
 * Begins a route at the card's place and then hands over to `findNextHarbour`. The store is read
 * at the moment of the click.
 */
import { Button } from '@mantine/core';
import { Route } from 'lucide-react';
import type { CardPlace } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { findNextHarbour } from './findNextHarbour';
import { nextStep as texts } from './nextStepTexts';
import { activeRoute, useUserRoutes } from './useUserRoutes';

/** In the card of a harbour or town: begins a new route there, and asks for the next harbour. */
export function PlanTripHere({ place: { name, lat, lng } }: { place: CardPlace }) {
  const t = useText();
  const begin = () => {
    const routes = useUserRoutes.getState();
    const [first, ...others] = activeRoute(routes)?.waypoints ?? [];
    // False without waypoints, as `first` is then undefined. True on a second click on the same
    // card, which would otherwise begin the trip twice.
    const hasBegunHere = first?.lat === lat && first.lng === lng && others.length === 0;
    if (!hasBegunHere) {
      if (first) routes.createRoute();
      routes.addNamedWaypoint(name, lat, lng, true);
    }
    findNextHarbour();
  };
  return (
    <Button variant="filled" leftSection={<Route size={16} aria-hidden />} onClick={begin}>
      {t(texts.planTrip)}
    </Button>
  );
}
