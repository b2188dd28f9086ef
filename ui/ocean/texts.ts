import { defineTexts } from '../core/i18n/texts';

export const layers = defineTexts({
  tideHeight: ['Tide Heights', 'Hauteurs de marée'],
  tideHeightTooltip: [
    'Height of tide near 5,800 harbours of the world, also without a network',
    'Hauteur de la marée près de 5 800 ports du monde, même sans réseau',
  ],
  tideHeightHint: ['Press the chart for the tide curve', 'Touchez la carte pour la courbe de marée'],
});

export const tides = defineTexts({
  offline: ['Tide server offline', 'Serveur de marées hors ligne'],
  offlineHint: [
    'The desktop program brings it along. The chart shows the tides as soon as it answers.',
    "L'application de bureau l'apporte. La carte affiche les marées dès qu'il répond.",
  ],
  connecting: ['Looking for the tide server…', 'Recherche du serveur de marées…'],
  previous: ['Previous hour', 'Heure précédente'],
  now: ['Current time', 'Heure actuelle'],
  next: ['Next hour', 'Heure suivante'],
  zoomHint: ['Zoom in (level 5+) to see tide grid', 'Zoomez (niveau 5+) pour la grille de marée'],
  loading: ['Working out the heights…', 'Calcul des hauteurs…'],
  none: [
    'No tide station within 25 km of this water',
    'Aucune station de marée à moins de 25 km de ces eaux',
  ],
  failed: ['The heights did not come', "Les hauteurs n'ont pas été reçues"],
  low: ['Low', 'BM'],
  high: ['High', 'PM'],
  curve: ['Tide curve (24h)', 'Courbe de marée (24h)'],
  noneHere: [
    'No tide station within 25 km of this place.',
    'Aucune station de marée à moins de 25 km de cet endroit.',
  ],
  waiting: ['Working out the tide…', 'Calcul de la marée…'],
  station: ['{{name}}, {{km}} km away', '{{name}}, à {{km}} km'],
  datum: [
    'Heights above {{datum}}, the chart datum there',
    'Hauteurs au-dessus de {{datum}}, le zéro des cartes là-bas',
  ],
});
