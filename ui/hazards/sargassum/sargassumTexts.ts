import { defineTexts } from '../../core/i18n/texts';

export const sargassum = defineTexts({
  satellite: ['Satellite', 'Satellite'],
  forecast: ['Forecast', 'Prévision'],
  ofDays: ['NOAA AFAI 7-day', 'NOAA AFAI 7 jours'],
  earlier: ['-7 days', '-7 jours'],
  later: ['+7 days', '+7 jours'],
  day: ['Day', 'Jour'],
  gaps: [
    'Gaps can be clouds: no colour doesn’t mean clean water.',
    'Les vides peuvent être des nuages : sans couleur ne veut pas dire eau libre.',
  ],
  notYet: [
    '{{month}} forecast not yet available — showing previous month',
    'Prévision de {{month}} pas encore disponible — mois précédent affiché',
  ],
  none: ['No forecast available for {{month}}.', 'Aucune prévision de {{month}} n’a pu être obtenue.'],
  loading: ['Loading the picture…', 'Chargement de l’image…'],
  issue: ['Issue', 'Émission'],
  lead: ['Lead', 'Échéance'],
  months: { one: ['{{count}} month', '{{count}} mois'], other: ['{{count}} months', '{{count}} mois'] },
  outside: ['only for the western tropical Atlantic', 'seulement pour l’Atlantique tropical ouest'],
  satelliteSource: ['USF AFAI / NOAA AOML', 'USF AFAI / NOAA AOML'],
  forecastSource: ['ForeSea, published in 2023 · CNRS', 'ForeSea, publié en 2023 · CNRS'],
});
