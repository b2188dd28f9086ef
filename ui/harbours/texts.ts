import { defineTexts } from '../core/i18n/texts';

export const layers = defineTexts({
  pilotGuide: ['Pilot guide', 'Guide des ports'],
  pilotGuideTooltip: [
    'Ports, marinas and anchorages of the world, and places of your own',
    'Ports, marinas et mouillages du monde, et vos propres lieux',
  ],
  pilotGuideHint: [
    'Zoom in (level 7+) to see them all. There are more harbours than these.',
    "Zoomez (niveau 7+) pour les voir tous. Il existe d'autres ports que ceux-ci.",
  ],
});

export const poiTypes = defineTexts({
  port: ['Port', 'Port'],
  marina: ['Marina', 'Marina'],
  anchorage: ['Anchorage', 'Mouillage'],
  diving: ['Diving', 'Plongée'],
  danger: ['Danger', 'Danger'],
  poi: ['Point of Interest', "Point d'intérêt"],
});

export const place = defineTexts({
  approximate: ['Approximate position', 'Position approximative'],
  fromPortList: [
    'From an open list of ports: often the town, a mile or so from the harbour. Take the way in from your chart.',
    "D'une liste libre de ports : souvent la ville, à un mille environ du port. L'accès se lit sur votre carte.",
  ],
  byHand: [
    'Placed by hand, to about 0.3 miles. Take the way in from your chart.',
    "Placé à la main, à 0,3 mille près. L'accès se lit sur votre carte.",
  ],
  satellite: ['Satellite', 'Satellite'],
  satelliteView: ['Satellite view of {{name}}', 'Vue satellite : {{name}}'],
  satelliteLoading: ['Fetching the picture…', "Réception de l'image…"],
  satelliteFailed: [
    'The picture did not come, and none is on board.',
    "L'image n'a pas été reçue, et il n'y en a pas à bord.",
  ],
  globe: ['Google Earth', 'Google Earth'],
});

export const ownPlaces = defineTexts({
  own: ['Your own place', 'Votre propre lieu'],
  add: ['Add a POI', 'Ajouter un POI'],
  title: ['Create a POI', 'Créer un POI'],
  name: ['Name', 'Nom'],
  namePlaceholder: ['Port of…', 'Port de…'],
  type: ['Type', 'Type'],
  lat: ['Latitude', 'Latitude'],
  lng: ['Longitude', 'Longitude'],
  descriptionEn: ['Description (EN)', 'Description (EN)'],
  descriptionFr: ['Description (FR)', 'Description (FR)'],
  create: ['Create', 'Créer'],
  nameRequired: ['Name is required', 'Le nom est obligatoire'],
  invalidCoordinates: ['Invalid coordinates', 'Coordonnées invalides'],
  delete: ['Delete place', 'Supprimer le lieu'],
  deleted: ['{{name}} deleted', '{{name}} supprimé'],
});
