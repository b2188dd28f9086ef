import { defineTexts } from '../../core/i18n/texts';

/** Names of the waypoints of the simulated route. */
export const demonstrationRoute = defineTexts({
  departure: ['Departure', 'Départ'],
  first: ['WP1', 'WP1'],
  offshore: ['Offshore', 'Au large'],
  danger: ['Danger zone', 'Zone danger'],
  halfway: ['Half-way', 'Mi-traversée'],
  destination: ['Destination', 'Destination'],
});
