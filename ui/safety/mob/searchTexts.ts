/*
 * Holds the labels and warnings for the drift estimate and the search pattern, each as a pair with
 * English first and French second.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * The order within a pair decides the language, so swapped strings would show up in the wrong one.
 * `{{doubt}}` and `{{knots}}` are placeholders for values and have to be spelled the same in both
 * strings. The two warnings about unknown inputs differ on purpose: without wind the area is a
 * circle around the mark, whereas an unknown current widens an area that may still be an ellipse.
 */
export const mobSearch = defineTexts({
  sarCategory: ['Target type', 'Type de cible'],
  sarPiwUnknown: ['PIW — unknown orientation', 'Personne à l’eau — posture inconnue'],
  sarPiwVerticalPfd: ['PIW vertical (PFD on)', 'Personne verticale (gilet porté)'],
  sarPiwHorizontalNoPfd: ['PIW horizontal (no PFD)', 'Personne à l’horizontale (sans gilet)'],
  sarLiferaftEmpty: ['Liferaft — empty, no drogue', 'Radeau — vide, sans ancre flottante'],
  sarLiferaftLoaded: ['Liferaft — loaded', 'Radeau — chargé'],
  sarSkiff: ['Skiff / small open boat', 'Annexe / petit bateau ouvert'],
  driftDatum: ['Predicted drift datum', 'Position estimée maintenant'],
  goToDatum: ['Fly to datum', 'Aller à la position estimée'],
  driftDistance: ['Drift', 'Dérive'],
  driftByCurrent: ['Drift by current', 'Dérive due au courant'],
  driftHeading: ['True heading', 'Direction vraie'],
  searchEllipse: ['Search ellipse', 'Ellipse de recherche'],
  markDoubtful: [
    'The mark is uncertain: the search area is {{doubt}} wider on every side.',
    'La marque est incertaine : la zone est élargie de {{doubt}} de chaque côté.',
  ],
  windUnknown: [
    'Wind unknown: the circle covers drift in any direction, in winds up to a gale.',
    'Vent inconnu : le cercle couvre une dérive dans toutes les directions, jusqu’au coup de vent.',
  ],
  currentUnknown: [
    'Current unknown: the search area covers up to {{knots}} kts in any direction.',
    'Courant inconnu : la zone couvre jusqu’à {{knots}} kts dans toutes les directions.',
  ],
  searchPattern: ['Search pattern', 'Schéma de recherche'],
  patternExpandingSquare: ['Square', 'Carré'],
  patternSectorSearch: ['Sector', 'Secteurs'],
  patternParallelTrack: ['Parallel', 'Parallèle'],
  trackSpacingM: ['Spacing (m)', 'Espacement (m)'],
  legs: ['Legs', 'Branches'],
  clearPattern: ['Clear pattern', 'Effacer le schéma'],
});
