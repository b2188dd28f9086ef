import { defineTexts } from '../i18n/texts';

export const map = defineTexts({
  zoomIn: ['Zoom in', 'Agrandir'],
  zoomOut: ['Zoom out', 'Réduire'],
  measure: ['Measure', 'Mesurer'],
  measureEmpty: ['Click on the map to add points', 'Cliquez sur la carte pour ajouter des points'],
  total: ['Total', 'Total'],
  segments: ['Segments', 'Segments'],
  undoPoint: ['Undo last point', 'Annuler le dernier point'],
  clearPoints: ['Clear', 'Effacer'],
  goToCoordinates: ['Go to coordinates', 'Aller aux coordonnées'],
  go: ['Go', 'Aller'],
  coordinates: ['Coordinates', 'Coordonnées'],
  coordinatePlaceholder: ['41°30.05′N / 09°16.36′E', '41°30.05′N / 09°16.36′E'],
  unreadable: ['Not a latitude and a longitude', 'Ni latitude ni longitude lisibles'],
  pickFromMap: ['Pick from map', 'Pointer sur la carte'],
  pickingFromMap: ['Click on the map…', 'Cliquez sur la carte…'],
  place: ['Place', 'Lieu'],
  placePlaceholder: ['Search a place…', 'Rechercher un lieu…'],
  enterSearches: ['Enter starts the search', 'Entrée lance la recherche'],
  noPlace: ['No place of that name', 'Aucun lieu de ce nom'],
  searchFailed: ['The place search does not answer', 'La recherche de lieux ne répond pas'],
});
