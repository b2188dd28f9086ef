import { defineTexts } from '../core/i18n/texts';

/** Switches of the chart layers. */
export const layers = defineTexts({
  pilotGuide: ['Pilot guide', 'Guide des ports'],
  pilotGuideTooltip: [
    'Harbours, marinas and anchorages of the world, and your own places. The list isn’t complete.',
    'Ports, marinas et mouillages du monde, et vos propres lieux. La liste n’est pas complète.',
  ],
  pilotGuideNone: [
    'no harbour known here, but there may be one',
    'aucun port connu ici, mais il peut y en avoir',
  ],
  pilotGuideHint: ['Zoom in (level 7+) to see them all', 'Zoomez (niveau 7+) pour les voir tous'],
  community: ['Community points', 'Points communautaires'],
  communityTooltip: [
    'Marinas, anchorages and hazards that sailors have collected',
    'Marinas, mouillages et dangers recensés par des navigateurs',
  ],
  communityNone: [
    'nothing recorded here, but there may be hazards',
    'rien de recensé ici, mais il peut y avoir des dangers',
  ],
  communityHint: ['Zoom in (level 8+) to see the points', 'Zoomez (niveau 8+) pour voir les points'],
  harbours: ['Harbours', 'Ports'],
  harboursTooltip: ['Ports & anchorages (OpenStreetMap)', 'Ports & mouillages (OpenStreetMap)'],
  noHarbours: ['None in OpenStreetMap', 'Aucun dans OpenStreetMap'],
  harboursHint: ['Zoom in (level 11+) to load ports', 'Zoomez (niveau 11+) pour charger les ports'],
});

/** The sailor's own places, and the dialogs that add and edit them. */
export const ownPlaces = defineTexts({
  own: ['Your own place', 'Votre propre lieu'],
  add: ['Add a POI', 'Ajouter un POI'],
  title: ['Create a POI', 'Créer un lieu'],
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
  changeNotes: ['Change the notes', 'Modifier les notes'],
  save: ['Save', 'Enregistrer'],
  delete: ['Delete place', 'Supprimer le lieu'],
  deleted: ['{{name}} deleted', '{{name}} supprimé'],
});
