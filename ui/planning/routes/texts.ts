import { defineTexts } from '../../core/i18n/texts';

/** Messages about routes and waypoints. They load at the start. */
export const planner = defineTexts({
  routeDeleted: ['{{name}} deleted', '{{name}} supprimée'],
  waypointRemoved: ['{{waypoint}} removed from {{route}}', '{{waypoint}} supprimé de {{route}}'],
  waypointsRemoved: ['All waypoints removed from {{route}}', 'Tous les waypoints supprimés de {{route}}'],
  unnamedRoute: ['Unnamed route', 'Route sans nom'],
  linkUnreadable: [
    'This link holds no readable route. Ask for a new one.',
    'Ce lien ne contient aucune route lisible. Demandez-en un nouveau.',
  ],
});

/** Why a waypoint's position may be wrong. `readDoubt` recognises these words: earlier ones must stay readable. */
export const positionDoubts = defineTexts({
  approximate: ['Approximate position', 'Position approximative'],
  unchecked: ['Unchecked position', 'Position non vérifiée'],
});

/** The places of a route with such positions. */
export const doubtfulPlaces = defineTexts({
  approximate: ['Approximate position: {{names}}', 'Position approximative : {{names}}'],
  unchecked: ['Unchecked position: {{names}}', 'Position non vérifiée : {{names}}'],
});

/** The import of GPX files. */
export const gpx = defineTexts({
  importGpx: ['Import GPX', 'Importer GPX'],
  importGpxFile: ['Import GPX file', 'Importer un fichier GPX'],
  nothingFound: [
    'No route, track or waypoint could be read in "{{file}}".',
    'Aucune route, trace ni waypoint lisible dans « {{file}} ».',
  ],
  pointsLeftOut: {
    one: [
      '{{count}} point of "{{file}}" has no position that can be read. It is missing from the route: check the route on the chart.',
      '{{count}} point de « {{file}} » n’a pas de position lisible. Il manque dans la route : vérifiez-la sur la carte.',
    ],
    other: [
      '{{count}} points of "{{file}}" have no position that can be read. They are missing from the route: check the route on the chart.',
      '{{count}} points de « {{file}} » n’ont pas de position lisible. Ils manquent dans la route : vérifiez-la sur la carte.',
    ],
  },
});
